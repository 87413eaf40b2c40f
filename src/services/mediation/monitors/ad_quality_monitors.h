#pragma once

#include <map>

#include "remote_config/sdk_configuration/config_handle.h"
#include "services/analytics/analytics_event.h"
#include "services/mediation/monitors/ad_monitors.h"

namespace Dasko::Sdk {
class ILogger;
}

namespace Dasko::Sdk::MediationMax {

struct AdIncident;

struct AppHarbrSdkConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "appharbr-sdk-config"};

    // These four matter only to the one attempt to start.
    bool Enabled = false;
    std::string AndroidApiKey; ///< Linux reads this one too.
    std::string IosApiKey;
    bool IsDebug = false;

    bool MonitorRewardedAds = true;
    bool MonitorInterstitialAds = true;
    bool MonitorBannerAds = true;

    void Describe(Configuration::ConfigFields& fields) override;
};

/// Starts the ad-quality SDK, once in a run, for the monitors of all formats.
class AppHarbrInitializer {
public:
    /// Ends when the attempt has, and never fails.
    static Task<> Initialize();
    /// Whether the attempt has ended, however it went.
    static bool Initialized();
    static bool InitializedSuccessfully();
};

class AppHarbrAdBlockedEvent final : public AnalyticsEvent {
public:
    AppHarbrAdBlockedEvent(std::string adUnitId, std::string adType);

    std::string AdUnitId;
    std::string AdType; ///< "Rewarded", "Interstitial" or "Banner".

    std::string EventName() const override { return "appharbr_ad_blocked"; }

private:
    JsonMap Properties() const override { return {{"AdUnitId", AdUnitId}, {"AdType", AdType}}; }
};

/// Holds each load back until the ad-quality SDK has given its verdict. While that SDK or this format is switched off,
/// it lets everything pass.
template <class Interface>
class AdQualityMonitor : public Interface, public Referable {
public:
    Task<> Initialize() override;
    Task<bool> ValidateAdLoadAsync(std::string adUnitId) override;

protected:
    AdQualityMonitor(AdFormat format, bool AppHarbrSdkConfig::* formatSwitch, const std::type_info& monitorClass);

    bool CanMonitor() const;
    /// `watch` is called for a unit that is not watched yet.
    void ExpectVerdict(const std::string& adUnitId, const std::function<void()>& watch);
    /// Reports the block when the answer is no.
    bool MayShow(const std::string& adUnitId) const;
    void Forget(const std::string& adUnitId);

private:
    void OnAdAnalyzed(const AdIncident& incident);
    void OnAdBlocked(const AdIncident& incident);
    void TrackBlocked(const std::string& adUnitId) const;

    AdFormat m_format;
    bool AppHarbrSdkConfig::* m_formatSwitch;
    Configuration::ConfigHandlePtr<AppHarbrSdkConfig> m_configHandle;
    std::shared_ptr<ILogger> m_logger;
    std::map<std::string, TaskSource<bool>> m_analyzedAds; ///< True for an ad that may be kept.
};

extern template class AdQualityMonitor<IRewardedAdMonitor>;
extern template class AdQualityMonitor<IInterstitialAdMonitor>;
extern template class AdQualityMonitor<IBannerAdMonitor>;

class AppHarbrRewardedAdMonitor final : public AdQualityMonitor<IRewardedAdMonitor> {
public:
    AppHarbrRewardedAdMonitor();

    Task<> BeforeAdLoadAsync(std::string adUnitId) override;
    bool ValidateAdCanShow(const std::string& adUnitId) override { return MayShow(adUnitId); }
};

class AppHarbrInterstitialAdMonitor final : public AdQualityMonitor<IInterstitialAdMonitor> {
public:
    AppHarbrInterstitialAdMonitor();

    Task<> BeforeAdLoadAsync(std::string adUnitId) override;
    bool ValidateAdCanShow(const std::string& adUnitId) override { return MayShow(adUnitId); }
};

class AppHarbrBannerAdMonitor final : public AdQualityMonitor<IBannerAdMonitor> {
public:
    AppHarbrBannerAdMonitor();

    Task<> BeforeAdLoadAsync(std::string adUnitId, IReadOnlyBannerStyle bannerStyle) override;
    void AdLoadConsumed(const std::string& adUnitId) override;
};

} // namespace Dasko::Sdk::MediationMax
