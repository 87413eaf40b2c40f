#include "services/ads/ad_manager.h"

#include "core/holder.h"
#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "debug/menu/debug_manager.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/scene/lifecycle.h"
#include "services/ads/ad_break_screen.h"
#include "services/ads/ad_settings.h"
#include "ui_framework/currency/i_payer.h"

namespace {

const AdSettings& Settings() {
    return *QuillLibCoreShortcuts::Get<AdSettings>();
}

bool HoldsNoAds() {
    return QuillLibCoreShortcuts::Get<ProductHoldings>()->HoldsNoAds();
}

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(AdManager, -9000);

void AdManager::RunOnStart() {
    CreateHolder<AdManager>("AdManager");
}

void AdManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    m_saveData = QuillLib::AdSaveData::Load();
    m_adEvents = MakeAdEvents();
}

AdManager::AdEvents AdManager::MakeAdEvents() {
    const auto banner = [this](EBannerAdEvent adEvent) { return Delegate<>(this, [=, this] { Report(adEvent); }); };
    const auto interstitial = [this](EInterstitialAdEvent adEvent) {
        return Delegate<PlacementType>(this, [=, this](PlacementType placement) { Report(adEvent, placement); });
    };
    const auto rewarded = [this](ERewardedAdEvent adEvent) {
        return Delegate<PlacementType>(
            this, [=, this](PlacementType placement) { Report(adEvent, placement, m_currentRewardedName); });
    };
    return {
        .OnInitialized = {this, &AdManager::OnInitialized},
        .OnBannerAdLoaded = {this, &AdManager::OnBannerAdLoaded},
        .OnBannerAdClicked = banner(EBannerAdEvent::CLICKED),
        .OnBannerAdLoadFailed = banner(EBannerAdEvent::LOAD_FAILED),
        .OnBannerScreenPresented = banner(EBannerAdEvent::SCREEN_PRESENTED),
        .OnBannerScreenDismissed = banner(EBannerAdEvent::SCREEN_DISMISSED),
        .OnInterstitialAdLoaded = interstitial(EInterstitialAdEvent::LOAD_SUCCESS),
        .OnInterstitialAdClicked = interstitial(EInterstitialAdEvent::CLICKED),
        .OnInterstitialAdLoadFailed = interstitial(EInterstitialAdEvent::LOAD_FAILED),
        .OnInterstitialAdOpened = interstitial(EInterstitialAdEvent::OPENED),
        .OnInterstitialAdClosed = {this, &AdManager::OnInterstitialAdClosed},
        .OnInterstitialAdShowSucceededEvent = {this, &AdManager::OnInterstitialAdShowSucceededEvent},
        .OnInterstitialAdShowFailedEvent = {this, &AdManager::OnInterstitialAdShowFailedEvent},
        .OnRewardedVideoAvailable = {this, [this](PlacementType p) { SetRewardedAvailability(true, p); }},
        .OnRewardedVideoNotAvailable = {this, [this](PlacementType p) { SetRewardedAvailability(false, p); }},
        .OnRewardedVideoClicked = rewarded(ERewardedAdEvent::CLICKED),
        .OnRewardedVideoAdStarted = rewarded(ERewardedAdEvent::STARTED),
        .OnRewardedVideoAdClosed = {this, [this](PlacementType p) { FailRewardedAd(ERewardedAdEvent::CLOSED, p); }},
        .OnRewardedVideoAdRewarded = {this, &AdManager::OnRewardedVideoAdRewarded},
        .OnRewardedVideoAdShowFailed = {this,
                                        [this](PlacementType p) { FailRewardedAd(ERewardedAdEvent::SHOW_FAILED, p); }},
    };
}

void AdManager::OnStart() {
    ResetInterstitialTimer(0);
    ResetOdeeoISTimer();
    if (const Ref<DebugManager> debug = QuillLibCoreShortcuts::Get<DebugManager>()) {
        InterstitialAdsDisabled = debug->GetTagOrDefault("dm_ads_disable_interstitials", InterstitialAdsDisabled);
        BannerAdsDisabled = debug->GetTagOrDefault("dm_ads_disable_banners", BannerAdsDisabled);
        RewardedAdsDisabled = debug->GetTagOrDefault("dm_ads_disable_rewarded", RewardedAdsDisabled);
    }
}

void AdManager::OnUpdate() {
    if (Time::UnscaledNow() <= m_networkAvailabilityRefresh)
        return;
    m_networkAvailabilityRefresh = Time::UnscaledNow() + NETWORK_REFRESH_COOLDOWN;
    const Reachability reachability = Network::CurrentReachability();
    if (std::exchange(m_lastNetworkReachability, reachability) != reachability)
        OnNetworkReachabilityEvent(reachability);
}

void AdManager::OnApplicationPause(bool paused) {
    if (paused)
        RewardedAdSession = 0;
}

/// The request is over before its callback runs, which may make the next one. What the callback throws must not keep
/// the handler from resuming the game.
template <class Callback, class Result>
void AdManager::Answer(std::optional<Callback>& pending, Result result) {
    if (const Callback callback = std::exchange(pending, std::nullopt).value_or(nullptr))
        Lifecycle::Guard(*this, [&] { callback(result); });
}

void AdManager::SetAdHandler(const Ref<IAdHandler>& handler) {
    m_adHandler = handler;
    if (handler)
        handler->InitHandler(m_adEvents);
}

void AdManager::SetOdeeoAdHandler(const Ref<IAdHandler>& handler) {
    m_odeeoAdHandler = handler;
    if (handler)
        handler->InitHandler(m_adEvents);
}

bool AdManager::CheckIsInitialized(AdType adType) const {
    return adType == AdType::DaskoTolva ? m_initialized : m_isOdeeoInitialized;
}

void AdManager::OnInitialized(AdType adType) {
    if (adType == AdType::Odeeo) {
        m_isOdeeoInitialized = true;
        return;
    }
    m_initialized = true;
    if (Settings().m_loadBannerOnStartup)
        LoadBanner();
    OnInitializedEvent();
}

void AdManager::LoadBanner() {
    if (m_initialized && m_adHandler && !IsBannerAdDisabled())
        m_adHandler->LoadBanner();
}

void AdManager::ShowBanner() {
    if (!m_initialized || !m_adHandler || IsBannerAdDisabled())
        return;
    m_isBannerActive = true;
    m_adHandler->ShowBanner();
}

void AdManager::HideBanner() {
    if (!m_initialized || !m_adHandler)
        return;
    m_isBannerActive = false;
    m_adHandler->HideBanner();
}

void AdManager::DestroyBanner() {
    if (!m_initialized || !m_adHandler)
        return;
    m_isBannerActive = false;
    m_adHandler->DestroyBanner();
}

bool AdManager::IsBannerAdDisabled() const {
    return BannerAdsDisabled || HoldsNoAds();
}

void AdManager::OnBannerAdLoaded() {
    ShowBanner();
    Report(EBannerAdEvent::LOAD_SUCCESS);
}

AdManager::EInterstitialAdResult AdManager::GetInterstitialState(bool bypassTimer, bool tryPlayOdeeo) const {
    using enum EInterstitialAdResult;
    const auto isReady = [this](AdType type) { return CheckIsInitialized(type) && IsInterstitialAvailable(type); };
    if (IsInterstitialAdDisabled())
        return NOT_NECESSARY;
    if (bypassTimer || Time::RealNow() >= m_nextInterstitialTime)
        return isReady(AdType::DaskoTolva) ? DASKO_SUCCESS : FAILED;
    if (tryPlayOdeeo && Time::RealNow() >= m_nextOdeeoISTime)
        return isReady(AdType::Odeeo) ? ODEEO_SUCCESS : FAILED;
    return NOT_NECESSARY;
}

void AdManager::ShowInterstitial(InterstitialAdResult callback, bool bypassTimer, bool tryPlayOdeeo) {
    using enum EInterstitialAdResult;
    const EInterstitialAdResult state = IsAdPending() ? FAILED : GetInterstitialState(bypassTimer, tryPlayOdeeo);
    if (state == DASKO_SUCCESS) {
        m_currentInterstitialCallback = std::move(callback);
        m_adHandler->StartInterstitialSequence();
        return;
    }
    if (callback)
        callback(state);
    // An audio ad plays over the game, so nobody waits for its end.
    if (state == ODEEO_SUCCESS)
        m_odeeoAdHandler->StartInterstitialSequence();
}

void AdManager::ShowInterstitialAfterAdBreak() {
    m_adHandler->ShowInterstitial();
}

bool AdManager::IsInterstitialAdDisabled() const {
    return InterstitialAdsDisabled || HoldsNoAds();
}

bool AdManager::IsInterstitialAvailable(AdType adType) const {
    const Ref<IAdHandler>& handler = adType == AdType::DaskoTolva ? m_adHandler : m_odeeoAdHandler;
    return handler && handler->IsInterstitialAvailable();
}

void AdManager::ResetInterstitialTimer(int RVCoolDownTimer) {
    m_nextInterstitialTime = Time::RealNow() + Settings().m_delayBetweenInterstitialAds + RVCoolDownTimer;
}

void AdManager::ResetOdeeoISTimer() {
    m_nextOdeeoISTime = Time::RealNow() + Settings().DelayBetweenOdeeoISAds;
}

void AdManager::OnInterstitialAdClosed(PlacementType placement) {
    // An audio ad was answered as it began; whatever is pending now is another ad.
    const bool isAudio = placement == PlacementType::AUDIO_IS;
    if (!isAudio)
        Answer(m_currentInterstitialCallback, EInterstitialAdResult::DASKO_SUCCESS);
    OnInterstitialAdWatched();
    if (isAudio)
        ResetOdeeoISTimer();
    else
        ResetInterstitialTimer(0);
    Report(EInterstitialAdEvent::CLOSED, placement);
}

void AdManager::OnInterstitialAdShowSucceededEvent(PlacementType placement) {
    ++m_saveData->InterstitialAdWatched;
    Report(EInterstitialAdEvent::SHOW_SUCCESS, placement);
}

void AdManager::OnInterstitialAdShowFailedEvent(PlacementType placement) {
    Answer(m_currentInterstitialCallback, EInterstitialAdResult::FAILED);
    Report(EInterstitialAdEvent::SHOW_FAILED, placement);
}

/// A mere countdown may, unless somebody waits for its ad. He goes on at the ad's end, and would break into whatever
/// the player does after the video.
bool AdManager::MayInterstitialWait() const {
    const Ref<AdBreakScreen> adBreak = QuillLibCoreShortcuts::Get<AdBreakScreen>();
    return adBreak && adBreak->IsCountingDown() && !m_currentInterstitialCallback.value_or(nullptr);
}

void AdManager::ShowRewardedAd(RewardedAdResult callback, const std::string& adName) {
    const bool isRefused = IsRewardedAdPending() || (m_currentInterstitialCallback && !MayInterstitialWait());
    if (!m_initialized || !m_adHandler || isRefused) {
        if (callback)
            callback(ERewardedAdResult::FAILED);
        Report(ERewardedAdEvent::SHOW_FAILED, PlacementType::DEFAULT, adName);
    } else if (RewardedAdsDisabled) {
        if (callback)
            callback(ERewardedAdResult::REWARD_ONLY);
    } else {
        m_currentRewardedCallback = std::move(callback);
        m_currentRewardedName = adName;
        m_adHandler->ShowRewardedAd();
        Report(ERewardedAdEvent::TRIGGERED, PlacementType::DEFAULT, adName);
    }
}

void AdManager::OnRewardedSuggested(const std::string& adName) {
    Report(ERewardedAdEvent::SUGGESTED, PlacementType::DEFAULT, adName);
}

void AdManager::SetRewardedAvailability(bool available, PlacementType placement) {
    m_lastRewardedAdAvailability = available;
    OnRewardedAdAvailabilityEvent(available);
    Report(available ? ERewardedAdEvent::AVAILABLE : ERewardedAdEvent::NOT_AVAILABLE, placement, "");
}

void AdManager::FailRewardedAd(ERewardedAdEvent adEvent, PlacementType placement) {
    const std::string adName = m_currentRewardedName;
    Answer(m_currentRewardedCallback, ERewardedAdResult::FAILED);
    Report(adEvent, placement, adName);
}

void AdManager::OnRewardedVideoAdRewarded(PlacementType placement) {
    const std::string adName = m_currentRewardedName;
    Answer(m_currentRewardedCallback, ERewardedAdResult::SUCCESS);
    OnRewardedAdWatched();
    ResetInterstitialTimer(Settings().RVCoolDownSeconds);
    Report(ERewardedAdEvent::REWARDED, placement, adName);
    if (m_saveData->RewardedAdWatched++ == 0)
        Report(ERewardedAdEvent::FIRST_REWARDED_EVER, placement, adName);
    if (RewardedAdSession++ == 0)
        Report(ERewardedAdEvent::FIRST_REWARDED_SESSION, placement, adName);
    StartRoutine(SaveReward());
}

Routine AdManager::SaveReward() {
    // What flies in must be in the save as a whole, or not at all.
    do
        co_await NextFrame();
    while (IPayer::IsAnyPaying());
    SaveManager::Instance().SaveGame();
}

} // namespace QuillLib
