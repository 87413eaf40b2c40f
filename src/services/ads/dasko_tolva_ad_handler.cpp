#include "services/ads/dasko_tolva_ad_handler.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "services/ads/ad_break_screen.h"
#include "services/ads/banner_manager.h"
#include "services/analytics/dasko_tolva.h"
#include "services/sdk_ads/adverts.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(DaskoTolvaAdHandler);

namespace {

using Dasko::Sdk::IAdInfo;

constexpr auto kPlacement = AdManager::PlacementType::DEFAULT;
constexpr const char* kFullScreenPlacementName = "No_Placement";
constexpr const char* kBannerPlacementName = "default";

Dasko::Sdk::IAdverts& Adverts() {
    return *DaskoTolva::Ads();
}

} // namespace

void DaskoTolvaAdHandler::OnCreate() {
    Shortcuts::Get<AdManager>()->SetAdHandler(this);
}

void DaskoTolvaAdHandler::InitHandler(const AdManager::AdEvents& events) {
    m_adEvents = events;
    s_isAdPlaying = false;
    if (DaskoTolva::Bridge().IsInitialized())
        OnInitialized();
    else
        DaskoTolva::Bridge().Initialized().Add(this, &DaskoTolvaAdHandler::OnInitialized);
}

void DaskoTolvaAdHandler::OnInitialized() {
    DaskoTolva::Bridge().Initialized().RemoveAll(this);
    m_binding = std::make_unique<Referable>();
    BindBanner();
    BindInterstitial();
    BindRewarded();
    m_adEvents.OnInitialized(AdManager::AdType::DaskoTolva);
}

void DaskoTolvaAdHandler::OnDisable() {
    DaskoTolva::Bridge().Initialized().RemoveAll(this);
    m_binding.reset();
    // The end of an ad that is still up would now go unheard.
    SetAdPlaying(false);
}

void DaskoTolvaAdHandler::BindBanner() {
    auto& events = Adverts().Banner().Events();
    events.AdLoaded.Add(m_binding.get(), [this] {
        // The manager shows whatever loads. The last screen to let banners back loads another.
        if (Shortcuts::IsSingletonSet<BannerManager>() && Shortcuts::Get<BannerManager>()->IsBannerPrevented())
            DestroyBanner();
        else
            m_adEvents.OnBannerAdLoaded();
    });
    events.AdLoadFailed.Add(m_binding.get(), [this] { m_adEvents.OnBannerAdLoadFailed(); });
}

void DaskoTolvaAdHandler::BindInterstitial() {
    auto& events = Adverts().Interstitial().Events();
    events.AdAvailabilityChanged.Add(m_binding.get(), [this](const IAdInfo&, bool available) {
        if (available)
            m_adEvents.OnInterstitialAdLoaded(kPlacement);
    });
    if (IsInterstitialAvailable())
        m_adEvents.OnInterstitialAdLoaded(kPlacement);
    events.AdShown.Add(m_binding.get(), [this] {
        m_adEvents.OnInterstitialAdOpened(kPlacement);
        m_adEvents.OnInterstitialAdShowSucceededEvent(kPlacement);
        SetAdPlaying(true);
    });
    events.AdHidden.Add(m_binding.get(), [this] {
        m_adEvents.OnInterstitialAdClosed(kPlacement);
        SetAdPlaying(false);
    });
    // An ad can fail after it has been shown, and is then never hidden.
    events.AdShowFailed.Add(m_binding.get(), [this] {
        m_adEvents.OnInterstitialAdShowFailedEvent(kPlacement);
        SetAdPlaying(false);
    });
}

void DaskoTolvaAdHandler::BindRewarded() {
    auto& events = Adverts().Rewarded().Events();
    events.AdAvailabilityChanged.Add(
        m_binding.get(), [this](const IAdInfo&, bool available) { ForwardRewardedAvailability(available); });
    if (Adverts().Rewarded().IsAdAvailable())
        ForwardRewardedAvailability(true);
    events.AdShown.Add(m_binding.get(), [this] {
        m_adEvents.OnRewardedVideoAdStarted(kPlacement);
        SetAdPlaying(true);
    });
    events.AdHidden.Add(m_binding.get(), [this] {
        m_adEvents.OnRewardedVideoAdClosed(kPlacement);
        SetAdPlaying(false);
    });
    events.AdRewardEarned.Add(m_binding.get(), [this] { m_adEvents.OnRewardedVideoAdRewarded(kPlacement); });
    events.AdShowFailed.Add(m_binding.get(), [this] {
        m_adEvents.OnRewardedVideoAdShowFailed(kPlacement);
        SetAdPlaying(false);
    });
}

void DaskoTolvaAdHandler::OnUpdate() {
    if (!m_binding)
        return;
    // The SDK's event can be a second late.
    const bool available = Adverts().Rewarded().IsAdAvailable();
    if (available != m_lastKnownRVAvailability)
        ForwardRewardedAvailability(available);
}

void DaskoTolvaAdHandler::ForwardRewardedAvailability(bool available) {
    // Noted for the SDK's event too, so that the poll corrects one that is already out of date.
    m_lastKnownRVAvailability = available;
    (available ? m_adEvents.OnRewardedVideoAvailable : m_adEvents.OnRewardedVideoNotAvailable)(kPlacement);
}

void DaskoTolvaAdHandler::SetAdPlaying(bool playing) {
    if (std::exchange(s_isAdPlaying, playing) == playing)
        return;
    PauseManager& pause = *Shortcuts::Get<PauseManager>();
    if (playing)
        pause.AddPauseToken(this);
    else
        pause.RemovePauseToken(this, false);
    Audio::SetPaused(playing);
}

void DaskoTolvaAdHandler::LoadBanner() {
    Adverts().Banner().LoadAd(kBannerPlacementName);
}

void DaskoTolvaAdHandler::ShowBanner() {
    Adverts().Banner().ShowAd();
}

void DaskoTolvaAdHandler::HideBanner() {
    Adverts().Banner().HideAd();
}

void DaskoTolvaAdHandler::DestroyBanner() {
    Adverts().Banner().DestroyAd();
}

void DaskoTolvaAdHandler::ShowInterstitial() {
    Adverts().Interstitial().ShowAd(kFullScreenPlacementName);
}

void DaskoTolvaAdHandler::StartInterstitialSequence() {
    if (Shortcuts::GameParameters().AdBreakEnabled.Value())
        UIViewManager::ShowView(AdBreakScreen::kViewName);
    else
        ShowInterstitial();
}

bool DaskoTolvaAdHandler::IsInterstitialAvailable() const {
    return Adverts().Interstitial().IsAdAvailable();
}

void DaskoTolvaAdHandler::ShowRewardedAd() {
    Adverts().Rewarded().ShowAd(kFullScreenPlacementName);
}

int DaskoTolvaAdHandler::GetRVData() const {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}
