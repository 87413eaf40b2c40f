#pragma once

#include "services/analytics/pipeline/event_storage.h"
#include "services/analytics/pipeline/http_event_dispatcher.h"
#include "services/analytics/pipeline/pipeline_tools.h"

namespace Dasko::Sdk {

/// Adds to the "user_props" of every record. Implementations are found in the type registry.
class IPropertiesProvider {
public:
    virtual ~IPropertiesProvider() = default;
    virtual JsonMap Properties() = 0;
};

using PropertiesProviders = std::vector<std::shared_ptr<IPropertiesProvider>>;

class INetworkInformation {
public:
    virtual ~INetworkInformation() = default;
    /// Asks the engine.
    static const INetworkInformation& Default();
    virtual bool IsNetworkReachable() const = 0;
};

class ISegmentationInfo {
public:
    virtual ~ISegmentationInfo() = default;
    /// Asks the remote variables.
    static const ISegmentationInfo& Default();
    virtual std::optional<std::string> VariantId() const = 0;
    virtual std::optional<std::string> SegmentsId() const = 0;
    virtual std::optional<std::string> ConfigHash() const = 0;
};

/// Queues records, sends a few at a time, and stores those that the network has failed; they go again after the next
/// success. With no collector it drops them all. It lives on the main thread, and as long as the engine: only posts and
/// files are left to workers.
class EventsSink final : public IApplicationEventsProxy {
public:
    Sdk::PlaytimeTool PlaytimeTool;

    EventsSink(const ISessionIdProvider& sessionIdProvider, IFileSystem& fileSystem,
               const INetworkInformation& networkInformation, const ISegmentationInfo& segmentationInfo,
               PropertiesProviders propertiesProviders, size_t storageFileSize);

    bool HasCollector() const { return m_httpDispatcher.HasHost(); }
    /// Records wait in the queue until this.
    void Initialize(bool runDispatch);
    void TrackEvent(RuntimeAnalyticsEvent record);

    void NotifyPause(bool paused, float timePaused) override;
    void NotifyQuit() override;

private:
    void FillSharedProperties(RuntimeAnalyticsEvent& record) const;
    void TrackNewInstall();
    Task<> RunDispatchLoop();
    Task<> SendFromQueue(RuntimeAnalyticsEvent record);
    /// False when the record is to be kept.
    Task<bool> Send(RuntimeAnalyticsEvent record);
    Task<bool> SendFromDisk(RuntimeAnalyticsEvent record);
    Task<> RunFailedEventsDispatch();
    void SaveQueue();

    const ISessionIdProvider& m_sessionIdProvider;
    IFileSystem& m_fileSystem;
    const INetworkInformation& m_networkInformation;
    const ISegmentationInfo& m_segmentationInfo;
    PropertiesProviders m_propertiesProviders;
    HttpEventDispatcher m_httpDispatcher;
    std::shared_ptr<EventStorage> m_eventStorage;
    std::shared_ptr<EventStorageFileReader> m_reader; ///< Until a pass over the stored records has quite ended.
    std::shared_ptr<ILogger> m_logger;
    CancellationSource m_exit;
    bool m_initialized = false;
    bool m_runDispatch = false;
    bool m_failedEventsRunning = false; ///< Cleared to stop a pass after its current record.
    EventStorage::Records m_active;
    std::deque<RuntimeAnalyticsEvent> m_pending;
};

} // namespace Dasko::Sdk
