/*
 * Declares one provider template for full-screen ads and the two concrete classes made from it.
 * The interface given to the template decides between rewarded and interstitial, and the larger
 * bodies are compiled in the source file. Callers use LoadAdAsync, CanShowAd and ShowAd, while the
 * private handlers are reached through the SDK's callbacks.
 */
#pragma once

#include "services/mediation/mediated_ad_provider.h"
#include "services/mediation/monitors/ad_monitor_bundles.h"

namespace Dasko::Sdk::MediationMax {

/// Loads and shows the full-screen ads of one format through the mediation SDK, with the monitors' leave. It keeps no
/// record of ads, and passes the SDK's callbacks on in the order in which they come.
template <class Interface, class Monitor>
class MediatedFullScreenAdProvider : public MediatedAdProvider<Interface, FullScreenAdMonitorBundle<Monitor>> {
public:
    MediatedFullScreenAdProvider(std::shared_ptr<ILogger> logger, std::shared_ptr<IMaxInitializer> maxInitializer,
                                 AdAnalytics analyticsController, Monitors<Monitor> adMonitors);

    bool CanShowAd(const std::string& adId) const override;
    Task<bool> LoadAdAsync(std::string adUnitId) override;
    /// A monitor's veto raises `AdShowFailed` at once.
    void ShowAd(const std::string& adId, const std::string& placementName) override;

private:
    // Settles at compile time the ad format, the wording of the load error and whether rewards are
    // listened for.
    static constexpr bool kIsRewarded = std::is_same_v<Interface, Ads::IRewardedAdProvider>;

    void Subscribe(MediationCallbacks& callbacks) override;
    // DoLoadAsync settles the outcome and TryLoadAd sends the request. Both leave the events to
    // LoadAdAsync, so a false from either step ends in the same AdLoadFailed.
    Task<bool> DoLoadAsync(std::string adUnitId);
    Task<bool> TryLoadAd(std::string adUnitId);

    void OnAdClickedEvent(const std::string& adUnitId, const MediatedAd& adInfo);
    void OnAdDisplayedEvent(const std::string& adUnitId, const MediatedAd& adInfo);
    void OnAdDisplayFailed(const std::string& adUnitId, const MediationError& errorInfo, const MediatedAd& adInfo);
    void OnAdHiddenEvent(const std::string& adUnitId, const MediatedAd& adInfo);
    void OnAdRevenuePaid(const std::string& adUnitId, const MediatedAd& adInfo);
    void OnAdRewardReceivedEvent(const std::string& adUnitId, const MediatedReward& reward, const MediatedAd& adInfo);

    // Its body is in the source file, so it can be used from there alone.
    template <class AdEvent, class... Args>
    void InvokeAdEvent(const AdEvent& event, const MediatedAd& adInfo, const Args&... args) const;
};

// Keeps other sources from instantiating the template themselves. The pairs must match the
// explicit instantiations in the source file.
extern template class MediatedFullScreenAdProvider<Ads::IRewardedAdProvider, IRewardedAdMonitor>;
extern template class MediatedFullScreenAdProvider<Ads::IInterstitialAdProvider, IInterstitialAdMonitor>;

// Inherits its constructors, so a change to the template's constructor reaches whoever creates
// this class.
class ApplovinMaxRewardedAdProvider final
    : public MediatedFullScreenAdProvider<Ads::IRewardedAdProvider, IRewardedAdMonitor> {
public:
    using MediatedFullScreenAdProvider::MediatedFullScreenAdProvider;
};

class ApplovinMaxInterstitialAdProvider final
    : public MediatedFullScreenAdProvider<Ads::IInterstitialAdProvider, IInterstitialAdMonitor> {
public:
    using MediatedFullScreenAdProvider::MediatedFullScreenAdProvider;
};

} // namespace Dasko::Sdk::MediationMax
