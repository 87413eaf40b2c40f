/*
 * Holds the configuration and segmentation that the game sees, and decides when player attributes
 * are sent. Initialize publishes the device's answer; FetchConfig and PushAttributes both go
 * through Request, which publishes the reply with UpdateValues or logs the failure. Attributes
 * pushed before the first successful fetch gather in m_pendingAttributes. No member is locked, so
 * the tasks have to start and resume on the service's own thread.
 */
#include "remote_config/polytrial/polytrial_service.h"

#include <fmt/format.h>

#include "engine/platform/http.h"
#include "engine/platform/network.h"
#include "remote_config/polytrial/polytrial_client.h"
#include "remote_config/sdk_configuration/foundation/file_system.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace DaskoGames::Vireo {
namespace {

using Dasko::Sdk::HttpFailureCause;

std::unique_ptr<PolytrialService> s_instance;

} // namespace

PolytrialService::PolytrialService(LiveOpsClientConfig config)
    : m_logger(Dasko::Sdk::LoggerFactory::Create(typeid(PolytrialService))),
      m_polyTrialClient(std::make_shared<PolytrialClient>(std::move(config), Dasko::Sdk::IFileSystem::Default())) {
    if (NeedsNetwork(m_polyTrialClient->LiveOps().Host()))
        Network::SetServerInUse(true);
}

PolytrialService& PolytrialService::Instance() {
    if (!s_instance)
        ReplaceInstance();
    return *s_instance;
}

void PolytrialService::ReplaceInstance(LiveOpsClientConfig config) {
    // The new service is built before the old one is destroyed. References obtained from
    // Instance() end with the old one.
    s_instance = std::make_unique<PolytrialService>(std::move(config));
}

Event<const CompletedRequestInfo&>& PolytrialService::RequestCompleted() {
    return m_polyTrialClient->LiveOps().RequestCompleted;
}

const DebugOptions& PolytrialService::DebugOptions() const {
    return m_polyTrialClient->DebugOptions();
}

std::optional<PolytrialEnvironment> PolytrialService::Environment() const {
    const auto& active = m_polyTrialClient->EnvironmentProvider().ActiveEnvironment();
    return active ? std::optional(PolytrialEnvironment{active->Name}) : std::nullopt;
}

Task<> PolytrialService::Initialize(std::optional<std::string> daskoLabToken) {
    m_logger->LogTrace("Starting Poly-Trial service initialization");
    // Read before any request, because the client puts the environment's name into each request
    // body.
    m_polyTrialClient->EnvironmentProvider().ReadEnvironment();
    UpdateValues(co_await m_polyTrialClient->Initialize(std::move(daskoLabToken)));
    m_logger->LogTrace("Poly-Trial service initialized");
}

Task<> PolytrialService::FetchConfig(std::string userId) {
    // Without a server m_firstConfigFetched stays false, so pushed attributes just go on
    // gathering.
    if (!m_polyTrialClient->LiveOps().HasServer())
        co_return;
    m_logger->LogTrace("Starting fetching Poly-Trial config");
    // A copy, because PushAttributes can change the pending map during the request. The originals
    // stay there until the request succeeds, so a failed one loses nothing.
    const JsonMap sent = m_pendingAttributes;
    if (!co_await Request(std::move(userId), sent))
        co_return;
    // From here on PushAttributes sends at once. If level 3 was sent and level 4 was pushed
    // meanwhile, the values differ below and 4 stays for the next fetch.
    m_firstConfigFetched = true;
    // A value that changed while the request was under way has not been sent yet.
    for (const auto& [name, value] : sent)
        if (const JsonToken* pending = m_pendingAttributes.Find(name); pending && *pending == value)
            m_pendingAttributes.Remove(name);
}

Task<> PolytrialService::PushAttributes(std::string userId, JsonMap attributes) {
    m_logger->LogTrace("Starting pushing User Attributes");
    if (!m_firstConfigFetched) {
        m_pendingAttributes.SetAll(attributes);
        co_return;
    }
    // An older value that is still waiting must not follow, and so undo, this one.
    for (const auto& attribute : attributes)
        m_pendingAttributes.Remove(attribute.first);
    co_await Request(std::move(userId), std::move(attributes));
}

Task<bool> PolytrialService::Request(std::string userId, JsonMap attributes) {
    try {
        UpdateValues(co_await m_polyTrialClient->FetchConfig(std::move(userId), std::move(attributes)));
        m_isSynchronized = true;
    } catch (const std::exception& error) {
        LogFailure(error);
        m_isSynchronized = false;
    }
    // Nothing suspends between setting the flag and this return, so overlapping requests each
    // return their own outcome.
    co_return m_isSynchronized;
}

void PolytrialService::LogFailure(const std::exception& error) const {
    const auto* request = dynamic_cast<const LiveOpsRequestException*>(&error);
    const std::optional<HttpFailureCause> cause = request ? request->HttpCause : std::nullopt;
    // Timeouts and lost connections are only warnings. Failures without an HTTP cause, whatever
    // their type, reach the last branch.
    if (cause == HttpFailureCause::Timeout || cause == HttpFailureCause::ConnectionError)
        m_logger->LogWarning(fmt::format("Failed to fetch config due to network error: {}", error.what()));
    else if (cause)
        m_logger->LogError(fmt::format("Failed to fetch config. {}", error.what()), Dasko::Sdk::InnerException(error));
    else
        m_logger->LogError(fmt::format("Config error: {} {}", Dasko::Sdk::NameOf(typeid(error)), error.what()));
}

void PolytrialService::UpdateValues(const std::optional<PolytrialResponseData>& data) {
    if (!data)
        return;
    // The hash alone decides: other variables under the same hash are not taken over.
    if (data->ConfigHash != m_config.Hash) {
        m_config = {data->ConfigHash, data->Config.value_or(JsonMap())};
        // Listeners already see the new Config(), but SegmentationInfo() is still the previous one
        // until the step below.
        ConfigUpdated();
    }
    // Missing lists become empty ones, so a change between missing and empty raises no event.
    const Vireo::SegmentationInfo segmentation{
        data->VariantIds.value_or(std::vector<std::string>()), data->SegmentNames.value_or(std::vector<std::string>()),
        data->SegmentBitArray, data->SegmentationEventPredicates.value_or(std::vector<AnalyticsEventPredicate>())};
    if (segmentation != m_segmentationInfo) {
        m_segmentationInfo = segmentation;
        SegmentationInfoUpdated();
    }
}

} // namespace DaskoGames::Vireo
