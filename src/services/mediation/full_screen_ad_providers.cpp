/*
 * Runs a full-screen ad from its load to its closing, with one template for the rewarded and the
 * interstitial format. A load asks the monitors, sends the request, waits for the SDK's report and
 * lets the monitors judge the result. ShowAd then hands the ad to the SDK, and what follows
 * arrives through the callbacks set up in Subscribe. The monitors are told that a load is used up
 * when it fails, is vetoed, is displayed or fails to display.
 */
#include "services/mediation/full_screen_ad_providers.h"

#include "services/mediation/ad_records.h"

namespace Dasko::Sdk::MediationMax {

template <class Interface, class Monitor>
MediatedFullScreenAdProvider<Interface, Monitor>::MediatedFullScreenAdProvider(
    std::shared_ptr<ILogger> logger, std::shared_ptr<IMaxInitializer> maxInitializer, AdAnalytics analyticsController,
    Monitors<Monitor> adMonitors)
    : MediatedAdProvider<Interface, FullScreenAdMonitorBundle<Monitor>>(
          kIsRewarded ? AdFormat::Rewarded : AdFormat::Interstitial, logger, std::move(maxInitializer),
          std::move(analyticsController), {std::move(adMonitors), logger}) {}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::Subscribe(MediationCallbacks& callbacks) {
    callbacks.Clicked.Add(this, &MediatedFullScreenAdProvider::OnAdClickedEvent);
    callbacks.Displayed.Add(this, &MediatedFullScreenAdProvider::OnAdDisplayedEvent);
    callbacks.DisplayFailed.Add(this, &MediatedFullScreenAdProvider::OnAdDisplayFailed);
    callbacks.Hidden.Add(this, &MediatedFullScreenAdProvider::OnAdHiddenEvent);
    callbacks.RevenuePaid.Add(this, &MediatedFullScreenAdProvider::OnAdRevenuePaid);
    // The explicit instantiations compile the reward handler for both formats, so AdRewardEarned
    // has to exist for interstitials too, though they never subscribe to it.
    if (kIsRewarded)
        callbacks.RewardReceived.Add(this, &MediatedFullScreenAdProvider::OnAdRewardReceivedEvent);
}

template <class Interface, class Monitor>
bool MediatedFullScreenAdProvider<Interface, Monitor>::CanShowAd(const std::string& adId) const {
    // Asks the SDK alone. The monitors are not consulted here, so ShowAd may still refuse an ad
    // for which this is true.
    return IMediationSdk::Instance().IsAdReady(this->m_format, adId);
}

// The unit is taken by value because the coroutine needs its own copy across the waits.
template <class Interface, class Monitor>
Task<bool> MediatedFullScreenAdProvider<Interface, Monitor>::LoadAdAsync(std::string adUnitId) {
    const bool loaded = co_await DoLoadAsync(adUnitId);
    if (!loaded)
        this->m_adMonitor.AdLoadConsumed(adUnitId);
    this->Raise(loaded ? this->AdLoaded : this->AdLoadFailed, AdInfo{adUnitId});
    co_return loaded;
}

template <class Interface, class Monitor>
Task<bool> MediatedFullScreenAdProvider<Interface, Monitor>::DoLoadAsync(std::string adUnitId) {
    // Obtained before the request, as the SDK's answer may come at any time after it.
    const Task<bool> report = this->NextLoadReport(adUnitId);
    if (!co_await TryLoadAd(adUnitId) || !co_await report)
        co_return false;
    // An ad that the SDK has loaded still counts as failed when the monitors turn it down.
    co_return co_await this->m_adMonitor.ValidateAdLoadAsync(adUnitId);
}

template <class Interface, class Monitor>
Task<bool> MediatedFullScreenAdProvider<Interface, Monitor>::TryLoadAd(std::string adUnitId) {
    try {
        // Inside the try, so a monitor that throws a std::exception makes the load fail with a log
        // entry instead of breaking LoadAdAsync off before its event.
        co_await this->m_adMonitor.BeforeAdLoadAsync(adUnitId);
        IMediationSdk& sdk = IMediationSdk::Instance();
        // Retries are the waterfall's business.
        sdk.SetUnitExtraParameter(this->m_format, adUnitId, "disable_auto_retries", "true");
        // Registered after the monitors' wait and right before the request, so that wait does not
        // count as loading.
        this->m_analyticsController.RegisterAdLoadStarted(adUnitId);
        sdk.LoadAd(this->m_format, adUnitId);
        co_return true;
    } catch (const std::exception&) {
        this->m_logger->LogError(kIsRewarded ? "Exception while loading a rewarded ad."
                                             : "Exception while loading an interstitial ad.",
                                 std::current_exception());
        co_return false;
    }
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::ShowAd(const std::string& adId,
                                                              const std::string& placementName) {
    if (!this->m_adMonitor.ValidateAdCanShow(adId)) {
        this->Raise(this->AdShowFailed, AdInfo{adId, placementName});
        this->m_adMonitor.AdLoadConsumed(adId);
        return;
    }
    const std::string customData = this->m_analyticsController.MakeFullScreenAdCustomData(adId, placementName);
    // Comes before the SDK's ShowAd, so that the tracking is in place by the time the ad covers
    // the game.
    this->m_analyticsController.StartTrackingAppKilledDuringAd(adId);
    IMediationSdk::Instance().ShowAd(this->m_format, adId, placementName, customData);
}

template <class Interface, class Monitor>
template <class AdEvent, class... Args>
void MediatedFullScreenAdProvider<Interface, Monitor>::InvokeAdEvent(const AdEvent& event, const MediatedAd& adInfo,
                                                                     const Args&... args) const {
    // Unit and placement come from the SDK's ad, not from what ShowAd was given.
    this->Raise(event, AdInfo{adInfo.AdUnitId, adInfo.Placement}, args...);
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::OnAdClickedEvent(const std::string& adUnitId,
                                                                        const MediatedAd& adInfo) {
    // The analytics know of the click before any listener can act on it.
    this->m_analyticsController.RegisterAdClicked(adUnitId);
    InvokeAdEvent(this->AdClicked, adInfo);
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::OnAdDisplayedEvent(const std::string& adUnitId,
                                                                          const MediatedAd& adInfo) {
    // Comes before AdShown: a listener may start the unit's next load right there, and consuming
    // afterwards would hit that new load.
    this->m_adMonitor.AdLoadConsumed(adUnitId);
    this->m_analyticsController.RegisterAdDisplayed(adUnitId);
    InvokeAdEvent(this->AdShown, adInfo);
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::OnAdDisplayFailed(const std::string& adUnitId,
                                                                         const MediationError&,
                                                                         const MediatedAd& adInfo) {
    this->m_adMonitor.AdLoadConsumed(adUnitId);
    this->m_analyticsController.RegisterAdDisplayFailed(adUnitId);
    InvokeAdEvent(this->AdShowFailed, adInfo);
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::OnAdHiddenEvent(const std::string& adUnitId,
                                                                       const MediatedAd& adInfo) {
    // Nothing is consumed here, as the display has already done so.
    this->m_analyticsController.RegisterAdHidden(adUnitId, adInfo);
    InvokeAdEvent(this->AdHidden, adInfo);
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::OnAdRevenuePaid(const std::string&, const MediatedAd& adInfo) {
    // Revenue listeners get a revenue record in place of the AdInfo that InvokeAdEvent would send.
    this->Raise(this->AdRevenuePaid, ApplovinMaxAdRevenue::CreateAdRevenueData(adInfo));
}

template <class Interface, class Monitor>
void MediatedFullScreenAdProvider<Interface, Monitor>::OnAdRewardReceivedEvent(const std::string&,
                                                                               const MediatedReward& reward,
                                                                               const MediatedAd& adInfo) {
    InvokeAdEvent(this->AdRewardEarned, adInfo, AdReward{reward.Label, reward.Amount, adInfo.Placement});
}

// The member definitions are in this source file, so these two instantiations supply them to the
// rest of the program. Another pairing of interface and monitor needs its own line here, or it
// will not link.
template class MediatedFullScreenAdProvider<Ads::IRewardedAdProvider, IRewardedAdMonitor>;
template class MediatedFullScreenAdProvider<Ads::IInterstitialAdProvider, IInterstitialAdMonitor>;

} // namespace Dasko::Sdk::MediationMax
