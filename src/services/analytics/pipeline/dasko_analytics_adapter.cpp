/*
 * Connects the SDK's tracking calls to the sink that takes the records. Construction builds the
 * sink and the tools around it; Initialize then feeds them frames and pauses through a proxy
 * component, and starts the sink once the remote variables are there. The tracking methods turn
 * their arguments into a record, and Track counts it and hands it to the sink. The property
 * providers are found by reflection and go to the sink at construction.
 */
#include "services/analytics/pipeline/dasko_analytics_adapter.h"

#include "engine/platform/files.h"
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/metrics.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_database.h"

namespace Dasko::Sdk {
namespace {

using RemoteVariables = DaskoGames::Vireo::Config;

constexpr size_t kRecordsPerFile = 200;
constexpr float kFpsWarmUpSeconds = 15;
constexpr float kFpsReportSeconds = 30;
constexpr float kCriticalFps = 15;

// Reads the user properties and the play history anew at each call, so the values are those of the
// moment when they are asked for.
struct AnalyticsUserPropertiesProvider final : IPropertiesProvider {
    JsonMap Properties() override {
        JsonMap properties;
        for (const auto& [key, text] : Analytics::GetUserProperties())
            properties.Set(key, text);
        AnalyticsDatabase& database = Analytics::Database();
        const int levelId = database.LevelHistory.CurrentLevelId;
        const LevelHistory::Level& level = database.LevelHistory.Levels[levelId];
        properties.SetAll({{"dasko_current_level", levelId},
                           {"dasko_rv_watched_count", database.AdsHistory.RewardedAdsWatched},
                           {"dasko_is_watched_count", database.AdsHistory.InterstitialAdsWatched},
                           {"dasko_previous_wins", level.PreviousWins},
                           {"dasko_level_attempts", level.Attempts}});
        return properties;
    }
};

// Initialising this constant is what registers both types, and InstantiatePropertiesProviders
// finds the provider through it. The second is registered only if the first call returns true.
const bool kRegistered = ReflectionUtility::Register<DaskoAnalyticsAdapter, IDaskoService>() &&
                         ReflectionUtility::Register<AnalyticsUserPropertiesProvider, IPropertiesProvider>();

} // namespace

DaskoAnalyticsAdapter::DaskoAnalyticsAdapter()
    : DaskoAnalyticsAdapter(InstantiatePropertiesProviders(), IFileSystem::Default(), INetworkInformation::Default()) {}

// Members are built in the order of their declaration, whatever the order here. The sink takes
// m_appLifeCycleTool and m_sceneChangeTool takes the sink's PlaytimeTool, so the class has to
// declare them in that order.
DaskoAnalyticsAdapter::DaskoAnalyticsAdapter(PropertiesProviders providers, IFileSystem& fileSystem,
                                             const INetworkInformation& networkInformation)
    : m_eventCreatedMetricRecorder(
          IMetricRecorderFactory::Default().CreateCounter("sdk.analytics.event.created", "", {})),
      m_appLifeCycleTool(Tracker()), m_sink(m_appLifeCycleTool, fileSystem, networkInformation,
                                            ISegmentationInfo::Default(), std::move(providers), kRecordsPerFile),
      m_analyticsFpsTool(Tracker(), kFpsWarmUpSeconds, kFpsReportSeconds, kCriticalFps),
      m_sceneChangeTool(Tracker(), m_sink.PlaytimeTool) {}

// A provider whose constructor throws a std::exception is logged and left out, and the rest are
// still made.
PropertiesProviders DaskoAnalyticsAdapter::InstantiatePropertiesProviders() {
    const auto logger = LoggerFactory::Create(typeid(DaskoAnalyticsAdapter));
    PropertiesProviders providers;
    for (const ClassInfo* type : ReflectionUtility::GetImplementingTypes<IPropertiesProvider>()) {
        try {
            providers.push_back(ReflectionUtility::CreateInstance<IPropertiesProvider>(type));
            logger->LogTrace("PropertiesProvider Instantiated: " + type->FullName);
        } catch (const std::exception& failure) {
            logger->LogError("PropertiesProvider Failed to instantiate " + type->FullName + ": " + failure.what());
        }
    }
    return providers;
}

// `onInitialized` may be empty. It runs after the sink has started, which can be during this call
// or later, when the remote variables arrive.
void DaskoAnalyticsAdapter::Initialize(std::function<void()> onInitialized) {
    m_proxyObject = Object::Create("DaskoAnalyticsProxy");
    m_proxyObject->KeepAcrossScenes();
    const auto proxy = m_proxyObject->AddComponent<DaskoAnalyticsComponentProxy>();

    // Comes before the scene tool starts and before the storage event below, so that the new
    // session id is there for the first events.
    m_appLifeCycleTool.GenerateNewSessionId();
    m_sceneChangeTool.Initialize();
    proxy->Add(m_analyticsFpsTool);
    proxy->Add(m_appLifeCycleTool);
    // Without a collector the playtime tool gets no ticks or pauses.
    if (m_sink.HasCollector())
        proxy->Add(m_sink.PlaytimeTool);
    // Last, so that a pause stores the record of itself.
    proxy->Add(m_sink);

    // Owns the callback, because it may be called long after this method has returned.
    const auto startSending = [this, onInitialized = std::move(onInitialized)] {
        m_sink.Initialize(true);
        if (onInitialized)
            onInitialized();
    };
    if (RemoteVariables::Initialized())
        startSending();
    else
        RemoteVariables::OnInitialized.Add(this, startSending);
    // When the remote variables are late, this event can reach the sink before the sink's
    // Initialize, so the sink has to accept records by then.
    TrackLegacyStorageSize();
}

// Measures what lies directly in the folder, without going into subfolders. The error codes keep a
// missing folder from throwing: the iterator then equals the end, and the event reports a size of
// 0 and no files.
void DaskoAnalyticsAdapter::TrackLegacyStorageSize() {
    std::uintmax_t bytes = 0;
    int files = 0;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(Files::DataFolder() / "EventStorage", error), end; entry != end;
         entry.increment(error)) {
        // Only a file has a size.
        if (const std::uintmax_t size = entry->file_size(error); !error) {
            bytes += size;
            ++files;
        }
    }
    // The size is in units of 1024 bytes. The cast comes before the division to keep the fraction:
    // 1536 bytes give 1.5.
    Track(SystemAnalyticsEvent("legacy_storage_size_tracked",
                               {{"size", static_cast<double>(bytes) / 1024}, {"file_count", files}}));
}

void DaskoAnalyticsAdapter::TrackErrorEvent(ErrorSeverity severity, const std::string& message) {
    Track(ErrorAnalyticsEvent(severity, message));
}

void DaskoAnalyticsAdapter::TrackAdRevenue(const AdRevenueData& adRevenueData) {
    Track(AdRevenueAnalyticsEvent(adRevenueData));
}

void DaskoAnalyticsAdapter::TrackEvent(const AnalyticsEvent& analyticsEvent) {
    // An event that yields no record is dropped here, and is not counted as created either.
    if (auto record = DaskoTolvaRuntimeAnalyticsEvent::FromAnalyticsEvent(&analyticsEvent))
        Track(std::move(*record));
}

// The other tracking methods of this class all end here, so the counter covers what they create,
// whatever the sink does with it later.
void DaskoAnalyticsAdapter::Track(RuntimeAnalyticsEvent record) {
    // The labels are read from the record, so this has to come before the move.
    m_eventCreatedMetricRecorder->Record(1, HttpEventDispatcher::LabelsOf(record));
    m_sink.TrackEvent(std::move(record));
}

} // namespace Dasko::Sdk
