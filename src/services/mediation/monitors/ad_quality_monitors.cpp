/*
 * Starts the ad-quality SDK once and lets its verdicts decide whether a loaded ad is kept. Before
 * a load, a monitor has the unit watched and opens a pending verdict; once the ad has loaded,
 * ValidateAdLoadAsync waits until OnAdAnalyzed or OnAdBlocked settles it. Full-screen ads are
 * checked again before they are shown, and blocked ads are reported to analytics. The start
 * attempt is shared through an engine system, while each monitor keeps its own pending verdicts.
 * Nothing is held back unless the start has succeeded.
 */
#include "services/mediation/monitors/ad_quality_monitors.h"

#include "engine/base/enum_names.h"
#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/sdk_info.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/mediation/platform/ad_quality_sdk.h"

namespace Dasko::Sdk::MediationMax {
namespace {

using Configuration::Config;

struct StartAttempt final : EngineSystem {
    Task<bool> succeeded; ///< Not valid before the attempt.
};

Task<bool> StartSdk(AppHarbrSdkConfig config, std::shared_ptr<ILogger> logger) {
    // Being switched off is no error, so it is not logged, but it counts as an unsuccessful start.
    if (!config.Enabled)
        co_return false;
    constexpr bool kIsIos = SdkInfo::kPlatform == Platform::Ios;
    if ((kIsIos ? config.IosApiKey : config.AndroidApiKey).empty()) {
        logger->LogError(kIsIos ? "IOSApiKey not set in AppHarbrSdkConfig."
                                : "AndroidApiKey not set in AppHarbrSdkConfig.");
        co_return false;
    }

    // Both the source and the subscription exist before Initialize is called, so an outcome
    // reported during that call is kept.
    const TaskSource<std::optional<std::string>> outcome;
    IAdQualitySdk& sdk = IAdQualitySdk::Instance();
    sdk.InitializationComplete.Add([outcome](const std::optional<std::string>& error) { outcome.SetResult(error); });
    sdk.Initialize(IMediationSdk::Instance(), {config.AndroidApiKey, config.IosApiKey, config.IsDebug});
    const std::optional<std::string> error = co_await outcome.GetTask();
    // Only the absence of an error means success; one that is present but empty still counts as a
    // failure.
    if (error)
        logger->LogError("AppHarbr initialization failed with error: " + *error);
    else
        logger->LogTrace("AppHarbr initialization completed successfully!");
    co_return !error;
}

// A standard exception, whether from reading the config or from the start itself, is logged and
// becomes false, so it does not reach the monitors that await the attempt.
Task<bool> AttemptStart() {
    const auto logger = LoggerFactory::Create(typeid(AppHarbrInitializer));
    try {
        co_return co_await StartSdk(*Config::GetHandle<AppHarbrSdkConfig>()->Config(), logger);
    } catch (const std::exception&) {
        logger->LogError("AppHarbr initialization failed", std::current_exception());
        co_return false;
    }
}

std::optional<std::string> PositionName(BannerPosition position) {
    switch (position) {
    case BannerPosition::Top:
        return "TopCenter";
    case BannerPosition::Bottom:
        return "BottomCenter";
    }
    return std::nullopt;
}

} // namespace

void AppHarbrSdkConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("Enabled", Enabled);
    fields.Add("AndroidApiKey", AndroidApiKey);
    fields.Add("IosApiKey", IosApiKey);
    fields.Add("IsDebug", IsDebug);
    fields.Add("MonitorRewardedAds", MonitorRewardedAds);
    fields.Add("MonitorInterstitialAds", MonitorInterstitialAds);
    fields.Add("MonitorBannerAds", MonitorBannerAds);
}

Task<> AppHarbrInitializer::Initialize() {
    Task<bool>& attempt = Engine::System<StartAttempt>().succeeded;
    // The task is kept, so monitors that come later await the same attempt, and a failed one is
    // not repeated.
    if (!attempt.IsValid())
        attempt = AttemptStart();
    co_await attempt;
}

bool AppHarbrInitializer::Initialized() {
    return Engine::System<StartAttempt>().succeeded.IsDone();
}

bool AppHarbrInitializer::InitializedSuccessfully() {
    return Initialized() && Engine::System<StartAttempt>().succeeded.Result();
}

AppHarbrAdBlockedEvent::AppHarbrAdBlockedEvent(std::string adUnitId, std::string adType)
    : AnalyticsEvent("ad_event"), AdUnitId(std::move(adUnitId)), AdType(std::move(adType)) {}

// The switch is a pointer to a member, so the shared code can read its own format's flag from
// whichever config is current.
template <class Interface>
AdQualityMonitor<Interface>::AdQualityMonitor(AdFormat format, bool AppHarbrSdkConfig::* formatSwitch,
                                              const std::type_info& monitorClass)
    : m_format(format), m_formatSwitch(formatSwitch), m_logger(LoggerFactory::Create(monitorClass)) {}

template <class Interface>
Task<> AdQualityMonitor<Interface>::Initialize() {
    m_configHandle = Config::GetHandle<AppHarbrSdkConfig>();
    // A new config is applied as soon as it is announced, so a changed switch takes effect at the
    // next CanMonitor.
    m_configHandle->UpdateAvailable.Add(this, [this] { m_configHandle->UpdateConfig(); });
    co_await AppHarbrInitializer::Initialize();
    // Whatever this format's switch says now, since a server can turn it on later.
    if (AppHarbrInitializer::InitializedSuccessfully()) {
        IAdQualitySdk::Instance().AdAnalyzed.Add(this, &AdQualityMonitor::OnAdAnalyzed);
        IAdQualitySdk::Instance().AdBlocked.Add(this, &AdQualityMonitor::OnAdBlocked);
    }
}

template <class Interface>
bool AdQualityMonitor<Interface>::CanMonitor() const {
    return m_configHandle && AppHarbrInitializer::InitializedSuccessfully() &&
           *m_configHandle->Config().*m_formatSwitch;
}

template <class Interface>
void AdQualityMonitor<Interface>::ExpectVerdict(const std::string& adUnitId, const std::function<void()>& watch) {
    if (!CanMonitor())
        return;
    try {
        // This test must come before the indexing below, which adds the entry. If watch throws, no
        // entry is made: that load passes unchecked, and the next one tries to watch again. When a
        // unit is loaded twice, the first call watches it and opens a verdict; the second skips
        // the watch and replaces a settled verdict, so that the old answer is not taken for the
        // new ad.
        if (!m_analyzedAds.contains(adUnitId))
            watch();
        // One that is still open stays, because an earlier load may be waiting for it.
        if (TaskSource<bool>& verdict = m_analyzedAds[adUnitId]; verdict.IsDone())
            verdict = {};
    } catch (const std::exception&) {
        m_logger->LogError(fmt::format("Exception trying to Watch{}.", EnumName(m_format)), std::current_exception());
    }
}

template <class Interface>
Task<bool> AdQualityMonitor<Interface>::ValidateAdLoadAsync(std::string adUnitId) {
    const auto verdict = m_analyzedAds.find(adUnitId);
    if (!CanMonitor() || verdict == m_analyzedAds.end())
        co_return true;
    co_return co_await verdict->second.GetTask();
}

template <class Interface>
void AdQualityMonitor<Interface>::OnAdAnalyzed(const AdIncident& incident) {
    // The monitors of all formats subscribe to the same event, so an incident for a unit that this
    // one does not know is ignored.
    if (const auto verdict = m_analyzedAds.find(incident.AdUnitId); verdict != m_analyzedAds.end())
        verdict->second.SetResult(true);
}

template <class Interface>
void AdQualityMonitor<Interface>::OnAdBlocked(const AdIncident& incident) {
    const auto verdict = m_analyzedAds.find(incident.AdUnitId);
    if (verdict == m_analyzedAds.end())
        return;
    // The waiting load can resume inside SetResult and change the map, so the iterator is not used
    // after it.
    verdict->second.SetResult(false);
    TrackBlocked(incident.AdUnitId);
}

template <class Interface>
bool AdQualityMonitor<Interface>::MayShow(const std::string& adUnitId) const {
    // Asks the SDK for the present state instead of using the stored verdict; any state but
    // Blocked lets the ad be shown.
    if (!CanMonitor() || IAdQualitySdk::Instance().GetAdState(m_format, adUnitId) != AdQualityState::Blocked)
        return true;
    TrackBlocked(adUnitId);
    return false;
}

// Takes the entry out before settling it, since the load that resumes may use the map. With the
// entry gone, the next ExpectVerdict watches the unit afresh.
template <class Interface>
void AdQualityMonitor<Interface>::Forget(const std::string& adUnitId) {
    // No verdict will come now, so a load that waits for one must be let go.
    if (const auto verdict = m_analyzedAds.extract(adUnitId))
        verdict.mapped().SetResult(false);
}

template <class Interface>
void AdQualityMonitor<Interface>::TrackBlocked(const std::string& adUnitId) const {
    AnalyticsEventTracker::TrackEvent(
        std::make_shared<AppHarbrAdBlockedEvent>(adUnitId, std::string(EnumName(m_format))));
}

template class AdQualityMonitor<IRewardedAdMonitor>;
template class AdQualityMonitor<IInterstitialAdMonitor>;
template class AdQualityMonitor<IBannerAdMonitor>;

AppHarbrRewardedAdMonitor::AppHarbrRewardedAdMonitor()
    : AdQualityMonitor(AdFormat::Rewarded, &AppHarbrSdkConfig::MonitorRewardedAds, typeid(AppHarbrRewardedAdMonitor)) {}

Task<> AppHarbrRewardedAdMonitor::BeforeAdLoadAsync(std::string adUnitId) {
    // ExpectVerdict calls the function before it returns, so capturing by reference is enough. The
    // wait itself comes later, in ValidateAdLoadAsync.
    ExpectVerdict(adUnitId, [&] { IAdQualitySdk::Instance().WatchRewarded(adUnitId); });
    co_return;
}

AppHarbrInterstitialAdMonitor::AppHarbrInterstitialAdMonitor()
    : AdQualityMonitor(AdFormat::Interstitial, &AppHarbrSdkConfig::MonitorInterstitialAds,
                       typeid(AppHarbrInterstitialAdMonitor)) {}

Task<> AppHarbrInterstitialAdMonitor::BeforeAdLoadAsync(std::string adUnitId) {
    ExpectVerdict(adUnitId, [&] { IAdQualitySdk::Instance().WatchInterstitial(adUnitId); });
    co_return;
}

AppHarbrBannerAdMonitor::AppHarbrBannerAdMonitor()
    : AdQualityMonitor(AdFormat::Banner, &AppHarbrSdkConfig::MonitorBannerAds, typeid(AppHarbrBannerAdMonitor)) {}

Task<> AppHarbrBannerAdMonitor::BeforeAdLoadAsync(std::string adUnitId, IReadOnlyBannerStyle bannerStyle) {
    ExpectVerdict(adUnitId,
                  [&] { IAdQualitySdk::Instance().WatchBanner(adUnitId, PositionName(bannerStyle.Position)); });
    co_return;
}

void AppHarbrBannerAdMonitor::AdLoadConsumed(const std::string& adUnitId) {
    // Both steps belong together: if the entry stayed, the next load would find it and not watch
    // the unit again. The full-screen monitors do neither, so they keep their entries from load to
    // load.
    IAdQualitySdk::Instance().UnwatchBanner(adUnitId);
    Forget(adUnitId);
}

} // namespace Dasko::Sdk::MediationMax
