#include "services/analytics/pipeline/events_sink.h"

#include <fmt/format.h>

#include "engine/platform/http.h"
#include "engine/platform/network.h"
#include "engine/platform/store_source.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/identifiers.h"

namespace Dasko::Sdk {
namespace {

using RemoteVariables = DaskoGames::Vireo::Config;

constexpr size_t kMaxSendsInFlight = 5;
constexpr double kPlaytimeSaveSeconds = 10;

struct EngineNetworkInformation final : INetworkInformation {
    bool IsNetworkReachable() const override { return Network::IsReachable(); }
};

struct RemoteSegmentationInfo final : ISegmentationInfo {
    std::optional<std::string> VariantId() const override { return RemoteVariables::POLYTRIAL_ID.Value(); }
    std::optional<std::string> SegmentsId() const override {
        return RemoteVariables::SegmentationIdentifiers.PlayerSegmentsId;
    }
    std::optional<std::string> ConfigHash() const override {
        return RemoteVariables::SegmentationIdentifiers.ConfigHash;
    }
};

} // namespace

const INetworkInformation& INetworkInformation::Default() {
    static const EngineNetworkInformation information;
    return information;
}

const ISegmentationInfo& ISegmentationInfo::Default() {
    static const RemoteSegmentationInfo information;
    return information;
}

EventsSink::EventsSink(const ISessionIdProvider& sessionIdProvider, IFileSystem& fileSystem,
                       const INetworkInformation& networkInformation, const ISegmentationInfo& segmentationInfo,
                       PropertiesProviders propertiesProviders, size_t storageFileSize)
    : PlaytimeTool(kPlaytimeSaveSeconds), m_sessionIdProvider(sessionIdProvider), m_fileSystem(fileSystem),
      m_networkInformation(networkInformation), m_segmentationInfo(segmentationInfo),
      m_propertiesProviders(std::move(propertiesProviders)), m_httpDispatcher(HttpEventDispatcher::HostFromSettings()),
      m_eventStorage(std::make_shared<EventStorage>(
          fileSystem, ToPath(TargetDirectory::Persistent, "DaskoAnalytics/FailedEvents"), storageFileSize)),
      m_logger(LoggerFactory::Create(typeid(EventsSink))) {
    if (NeedsNetwork(m_httpDispatcher.Host()))
        Network::SetServerInUse(true);
}

void EventsSink::Initialize(bool runDispatch) {
    if (std::exchange(m_initialized, true))
        return;
    if (Identifiers::IsFreshInstall())
        TrackNewInstall();
    m_runDispatch = runDispatch && m_httpDispatcher.HasHost();
    RunDispatchLoop();
}

void EventsSink::TrackNewInstall() {
    JsonMap values;
    const auto ask = [&](std::string_view key, std::string_view operation, auto answer) {
        try {
            values.Set(key, answer());
        } catch (const std::exception& failure) {
            m_logger->LogWarning(fmt::format("Unable to get {} by calling {}:\n{}", key, operation, failure.what()));
        }
    };
    ask("installing_pckg", "GetInstallingPackageName", &StoreSource::GetInstallingPackageName);
    ask("initiating_pckg", "GetInitiatingPackageName", &StoreSource::GetInitiatingPackageName);
    ask("originating_pckg", "GetOriginatingPackageName", &StoreSource::GetOriginatingPackageName);
    ask("pckg_source", "GetPackageSource", &StoreSource::GetPackageSource);
    TrackEvent(SystemAnalyticsEvent("new_install", values));
}

void EventsSink::TrackEvent(RuntimeAnalyticsEvent record) {
    if (!m_httpDispatcher.HasHost())
        return;
    m_logger->LogTrace(record.ToString());
    FillSharedProperties(record);
    m_pending.push_back(std::move(record));
}

void EventsSink::FillSharedProperties(RuntimeAnalyticsEvent& record) const {
    record.UserProperties = {};
    for (const auto& provider : m_propertiesProviders)
        record.UserProperties.SetAll(provider->Properties());
    record.InstallId = Identifiers::InstallId();
    record.SessionId = m_sessionIdProvider.SessionId();
    record.PolytrialId = m_segmentationInfo.VariantId();
    record.SegmentationBitArray = m_segmentationInfo.SegmentsId();
    record.SegmentationConfigHash = m_segmentationInfo.ConfigHash();
    record.UserId = Identifiers::GetUserId();
    if (record.TotalPlayTime <= 0)
        record.TotalPlayTime = PlaytimeTool.TotalPlaytime();
}

Task<> EventsSink::RunDispatchLoop() {
    while (m_runDispatch) {
        if (m_active.size() < kMaxSendsInFlight && !m_pending.empty()) {
            m_active.push_back(std::move(m_pending.front()));
            m_pending.pop_front();
            SendFromQueue(m_active.back());
        }
        co_await NextFrame();
    }
}

Task<> EventsSink::SendFromQueue(RuntimeAnalyticsEvent record) {
    const bool isSettled = co_await Send(record);
    const auto active = std::ranges::find(m_active, record.EventId, &RuntimeAnalyticsEvent::EventId);
    // A pause has stored it already.
    if (active == m_active.end())
        co_return;
    m_active.erase(active);
    if (!isSettled)
        co_await m_eventStorage->Write(std::move(record));
}

Task<bool> EventsSink::Send(RuntimeAnalyticsEvent record) {
    m_logger->LogTrace(
        fmt::format("Tracking: {0} {1} from disk: {2}", record.EventName, record.EventCategory, record.FromDisk));
    FillSharedProperties(record);
    EventDispatchResult result = EventDispatchResult::NetworkFailure("Network not reachable");
    if (m_networkInformation.IsNetworkReachable())
        result = co_await m_httpDispatcher.DispatchEvent(record, m_exit.Token());

    if (result.IsSuccessful)
        RunFailedEventsDispatch();
    else if (result.IsNetworkFailure)
        m_logger->LogWarning(fmt::format("Unable to track event {0} because of a network failure. {1}",
                                         record.EventName, result.ToString()));
    else
        m_logger->LogError(fmt::format("Unable to track event {0}. {1}", record.EventName, result.ToString()));
    co_return !result.IsNetworkFailure;
}

Task<bool> EventsSink::SendFromDisk(RuntimeAnalyticsEvent record) {
    record.FromDisk = true;
    if (!m_failedEventsRunning)
        co_return false;
    co_return co_await Send(std::move(record));
}

Task<> EventsSink::RunFailedEventsDispatch() {
    if (m_reader || !m_runDispatch)
        co_return;
    m_failedEventsRunning = true;
    m_reader = std::make_shared<EventStorageFileReader>(m_fileSystem, m_eventStorage);
    try {
        co_await m_reader->ConsumeEvents(std::bind_front(&EventsSink::SendFromDisk, this));
    } catch (const std::exception&) {
        m_logger->LogError(std::current_exception());
    }
    m_reader = nullptr;
    m_failedEventsRunning = false;
}

void EventsSink::NotifyPause(bool paused, float) {
    if (!paused)
        return;
    m_failedEventsRunning = false;
    SaveQueue();
}

void EventsSink::NotifyQuit() {
    m_runDispatch = false;
    m_failedEventsRunning = false;
    m_exit.Cancel();
    if (m_reader)
        m_reader->Dispose();
    SaveQueue();
    m_eventStorage->Close();
}

void EventsSink::SaveQueue() {
    EventStorage::Records records = std::exchange(m_active, {});
    std::ranges::move(m_pending, std::back_inserter(records));
    m_pending.clear();
    m_eventStorage->WriteManySync(records);
}

} // namespace Dasko::Sdk
