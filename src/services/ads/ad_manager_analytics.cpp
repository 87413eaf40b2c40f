#include "core/shortcuts.h"
#include "engine/base/enum_names.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "services/analytics/analytic_manager.h"

namespace {

bool IsMilestone(int watched) {
    constexpr std::array kMilestones{3, 5, 10, 15, 20, 25, 30};
    return std::ranges::count(kMilestones, watched) > 0;
}

const char* StepName(EInterstitialAdEvent adEvent) {
    using enum EInterstitialAdEvent;
    switch (adEvent) {
    case LOAD_SUCCESS:
        return "Ready";
    case LOAD_FAILED:
        return "LoadFailed";
    case CLICKED:
        return "Clicked";
    case OPENED:
        return "Opened";
    case CLOSED:
        return "Closed";
    case SHOW_SUCCESS:
        return "ShowSucceeded";
    case SHOW_FAILED:
        return "ShowFailed";
    }
    throw std::out_of_range("adEvent");
}

/// Null for what is not reported.
const char* StepName(ERewardedAdEvent adEvent) {
    using enum ERewardedAdEvent;
    switch (adEvent) {
    case AVAILABLE:
    case NOT_AVAILABLE:
        return nullptr;
    case SUGGESTED:
        return "Suggested";
    case CLICKED:
        return "Clicked";
    case STARTED:
        return "Opened";
    case CLOSED:
        return "Closed";
    case TRIGGERED:
        return "Triggered";
    case SHOW_FAILED:
        return "Failed";
    case REWARDED:
        return "Taken";
    case FIRST_REWARDED_EVER:
        return "FirstWatched";
    case FIRST_REWARDED_SESSION:
        return "FirstWatchedSession";
    }
    throw std::out_of_range("adEvent");
}

AnalyticManager& Analytics() {
    return *QuillLibCoreShortcuts::Get<AnalyticManager>();
}

} // namespace

inline namespace QuillLib {

void AdManager::Report(EBannerAdEvent adEvent) const {
    if (adEvent == EBannerAdEvent::LOAD_FAILED)
        Analytics().TrackDesignEvent("Banners:LoadFailed");
    else if (adEvent == EBannerAdEvent::CLICKED)
        Analytics().TrackDesignEvent("Banners:Clicked");
}

void AdManager::Report(EInterstitialAdEvent adEvent, PlacementType placement) const {
    Analytics().TrackDesignEvent(fmt::format("Interstitials:{}:{}", StepName(adEvent), EnumName(placement)));
    if (adEvent == EInterstitialAdEvent::SHOW_SUCCESS && IsMilestone(m_saveData->InterstitialAdWatched)) {
        const std::string milestone = fmt::format("IS_watched_{0}", m_saveData->InterstitialAdWatched);
        Analytics().TrackDesignEvent(milestone);
        Analytics().TrackAttributionEvent(milestone);
    }
}

void AdManager::Report(ERewardedAdEvent adEvent, PlacementType placement, const std::string& adName) const {
    const char* step = StepName(adEvent);
    if (!step)
        return;
    const auto value = static_cast<float>(m_adHandler ? m_adHandler->GetRVData() : 0);
    std::string text = fmt::format("Rewarded:{}:{}", step, adName);
    if (adEvent != ERewardedAdEvent::FIRST_REWARDED_EVER && adEvent != ERewardedAdEvent::FIRST_REWARDED_SESSION)
        text += fmt::format(":{}", EnumName(placement));
    Analytics().TrackDesignEvent(text, value);

    // The count does not include this ad yet, so the milestone of three goes out with the fourth.
    if (adEvent == ERewardedAdEvent::REWARDED && IsMilestone(m_saveData->RewardedAdWatched)) {
        const std::string milestone = fmt::format("RV_watched_{0}", m_saveData->RewardedAdWatched);
        Analytics().TrackDesignEvent(milestone, value);
        Analytics().TrackAttributionEvent(milestone);
    }
}

} // namespace QuillLib
