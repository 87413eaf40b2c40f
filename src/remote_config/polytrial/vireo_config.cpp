/*
 * Fills the static Config store from PolytrialService. New configurations reach the variable
 * tables through OnConfigChanged, segmentation reaches the identifiers and the refresh relay
 * through OnSegmentationChanged, and finished requests go to analytics. Initialize connects these
 * handlers, starts the service, waits for one fetch and then releases the OnInitialized listeners,
 * even if a step before that failed.
 */
#include "remote_config/polytrial/vireo_config.h"

#include "engine/scene/engine.h"
#include "remote_config/polytrial/polytrial_config_refresh_relay.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/startup/manifest.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_event_tracker.h"

namespace DaskoGames::Vireo {
namespace {

using Dasko::Sdk::AnalyticsEventTracker;
using Dasko::Sdk::Identifiers;

/// Reports how a configuration request went.
class EngineRequestEvent final : public Dasko::Sdk::AnalyticsEvent {
public:
    explicit EngineRequestEvent(CompletedRequestInfo request)
        : AnalyticsEvent(PolytrialConfigRefreshRelay::kRequestCategory), m_request(std::move(request)) {}

private:
    JsonMap Properties() const override {
        // Success is derived from the absence of an Error. The cast drops any fraction of a
        // millisecond, so 12.9 is sent as 12.
        return {{"RequestPath", m_request.RequestPath},
                {"Success", !m_request.Error},
                {"Error", m_request.Error},
                {"RequestTimeMilliseconds", static_cast<int64_t>(m_request.Duration.TotalMilliseconds())},
                {"LiveopsUserId", m_request.UserId}};
    }

    CompletedRequestInfo m_request;
};

struct RefreshRelayHolder final : EngineSystem {
    PolytrialConfigRefreshRelay relay;
};

PolytrialConfigRefreshRelay& ConfigRefreshRelay() {
    return Engine::System<RefreshRelayHolder>().relay;
}

// Call this only inside a catch block, since std::current_exception is null elsewhere.
void LogCurrentException() {
    Dasko::Sdk::LoggerFactory::Create(typeid(Config))->LogError(std::current_exception());
}

template <class Action>
void LogFailureOf(Action action) {
    try {
        action();
    } catch (const std::exception&) {
        LogCurrentException();
    }
}

// Applying comes first, so ConfigUpdated listeners already read the new tables. A failed apply is
// logged in ApplyPendingConfigUpdates and does not hold back the event.
void OnConfigChanged() {
    if (Config::AutomaticallyApplyConfigUpdates)
        Config::ApplyPendingConfigUpdates();
    Config::ConfigUpdated();
}

void OnSegmentationChanged() {
    LogFailureOf([] {
        const SegmentationInfo segmentation = PolytrialService::Instance().SegmentationInfo();
        Config::VariantIds.SetValue(segmentation.VariantIds);
        Config::POLYTRIAL_ID.SetValue(JsonToken(segmentation.VariantIds).Dump());
        Config::SegmentationIdentifiers.PlayerSegmentsId = segmentation.SegmentBitArray;
        Config::SegmentationIdentifiers.SegmentationNames = segmentation.SegmentNames;
        ConfigRefreshRelay().EventPredicatesForRefresh = segmentation.SegmentationEventPredicates;
        // Raised last, so its listeners find all parts of the new segmentation in place.
        // ConfigHash is not touched here, as it belongs to the tables.
        Config::SegmentationIdentifiers.IdentifiersChanged();
    });
}

void TrackRequest(const CompletedRequestInfo& request) {
    AnalyticsEventTracker::TrackEvent(std::make_shared<EngineRequestEvent>(request));
}

} // namespace

void InitializedNotification::Add(const Delegate<>& listener) {
    // A late listener is posted and not stored, so Remove cannot take it back.
    if (m_hasHappened)
        MainThread::Post(listener);
    else
        m_listeners.push_back(listener);
}

// The service's own hash can be ahead of SegmentationIdentifiers.ConfigHash while an update waits
// to be applied.
std::optional<std::string> Config::LastConfigHash() {
    return PolytrialService::Instance().Config().Hash;
}

const DebugOptions& Config::DebugOptions() {
    return PolytrialService::Instance().DebugOptions();
}

std::optional<PolytrialEnvironment> Config::PolytrialEnvironment() {
    return PolytrialService::Instance().Environment();
}

Task<> Config::Initialize() {
    try {
        PolytrialService& service = PolytrialService::Instance();
        // Connected before the service starts, so that what it publishes while starting already
        // reaches the store.
        service.ConfigUpdated.Add(&OnConfigChanged);
        service.SegmentationInfoUpdated.Add(&OnSegmentationChanged);
        service.RequestCompleted().Add(&TrackRequest);
        co_await service.Initialize(Dasko::Sdk::DaskoTolvaManifestConfiguration::TryGetString({"manifest", "token"}));
        co_await UpdateConfiguration();
    } catch (const std::exception&) {
        LogCurrentException();
    }
    // Connected only after the first request has ended, so the relay cannot start another fetch
    // through this handler during startup.
    ConfigRefreshRelay().ConfigRefreshRequested.Add([] { UpdateConfiguration(); });
    // The flag goes up before the calls, so a listener that adds another one gets it posted. The
    // exchange empties the list first, so each entry is called once, and each call is guarded so
    // that one failure does not silence the rest.
    OnInitialized.m_hasHappened = true;
    for (const Delegate<>& listener : std::exchange(OnInitialized.m_listeners, {}))
        LogFailureOf(listener);
}

Task<> Config::UpdateConfiguration() {
    return PolytrialService::Instance().FetchConfig(Identifiers::GetUserId());
}

Task<> Config::SendUserAttributes(JsonMap attributes) {
    return PolytrialService::Instance().PushAttributes(Identifiers::GetUserId(), std::move(attributes));
}

void Config::Reset() {
    OnInitialized = {};
    DvrDatabase = {};
    SegmentationIdentifiers = {};
    VariantIds = {};
    POLYTRIAL_ID = {};
    // Each value type has its own Clear, so a DynamicVariable of a further type needs its own line
    // here.
    DynamicVariable<bool>::Clear();
    DynamicVariable<int>::Clear();
    DynamicVariable<double>::Clear();
    DynamicVariable<std::string>::Clear();
}

void Config::ApplyPendingConfigUpdates() {
    LogFailureOf([] {
        const PolytrialConfig config = PolytrialService::Instance().Config();
        DvrDatabase.Update(config.Parameters);
        // Set after the tables, so the old hash stays if Update throws.
        SegmentationIdentifiers.ConfigHash = config.Hash;
        SegmentationIdentifiers.IdentifiersChanged();
    });
}

} // namespace DaskoGames::Vireo
