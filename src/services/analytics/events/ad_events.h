/*
 * Builds the analytics events of an ad's life, each in two forms: named properties, and a design
 * name whose parts are joined by colons. Constructors run from base to derived and add properties
 * on the way: AdEvent gives the placement and the type, and the next layer what its kind of ad
 * needs. The design name is set last, and for full-screen ads the gameplay time goes with it as a
 * value.
 */
#pragma once

#include <fmt/format.h>

#include "services/analytics/events/listed_event.h"

namespace Dasko::Sdk::AdEvents {

class AdEvent : public ListedEvent {
protected:
    using Text = const std::string&;

    AdEvent(Text placement, Text adType) : ListedEvent("ad_event") {
        Add("PlacementName", placement);
        Add("AdType", adType);
        // Put in as null, since no constructor here has an id to give.
        Add("ImpressionId", nullptr);
    }
};

// The way from a tap to the provider.

struct UserTriesToShowAnAd final : AdEvent {
    UserTriesToShowAnAd(Text placement, Text adType, int level) : AdEvent(placement, adType) {
        Add("LevelId", level);
        SetDesign(fmt::format("UserTriesToShowAnAd:{0}:{1}:{2}", adType, placement, level));
    }
};

struct AdProviderShowRequest final : AdEvent {
    AdProviderShowRequest(Text placement, Text adType, int level) : AdEvent(placement, adType) {
        Add("LevelId", level);
        SetDesign(fmt::format("AdProviderShowRequest:{0}:{1}:{2}", adType, placement, level));
    }
};

// The reason stands before the placement in the design name: type "banner", reason "timeout",
// placement "menu" and level 4 give AdShowFailed:banner:timeout:menu:4.
struct AdShowFailed final : AdEvent {
    AdShowFailed(Text placement, Text adType, Text reason, int level) : AdEvent(placement, adType) {
        Add("LevelId", level);
        Add("Reason", reason);
        SetDesign(fmt::format("AdShowFailed:{0}:{1}:{2}:{3}", adType, reason, placement, level));
    }
};

// Banners.

class BannerAdEvent : public AdEvent {
protected:
    // The design name is fixed text, so the placement is found in the properties alone, and no
    // level is recorded.
    BannerAdEvent(Text placement, Text design) : AdEvent(placement, "banner") { SetDesign(design); }
};

struct BannerAdClicked final : BannerAdEvent {
    explicit BannerAdClicked(Text placement) : BannerAdEvent(placement, "Banners:Clicked") {}
};

struct BannerAdLoadFailed final : BannerAdEvent {
    explicit BannerAdLoadFailed(Text placement) : BannerAdEvent(placement, "Banners:LoadFailed") {}
};

// Full-screen ads. Their design names are patterns of the placement and the level.

class FullScreenAdEvent : public AdEvent {
protected:
    using Seconds = std::optional<std::int64_t>;

    // The placement is added twice, as PlacementName and under the name that the kind of ad passes
    // in `nameProperty`.
    FullScreenAdEvent(Text adType, Text nameProperty, Text placement, int level, Text design, Seconds gameplaySeconds)
        : AdEvent(placement, adType) {
        Add(nameProperty, placement);
        Add("LevelId", level);
        // Without a time the property is left out, but the design value is 0, so in that form an
        // unknown time looks like zero seconds.
        if (gameplaySeconds)
            Add("GameplaySeconds", *gameplaySeconds);
        // The pattern arrives as an argument, so fmt checks it at run time, and a malformed one
        // throws fmt::format_error while the event is being built. "Interstitials:Ready:{0}:{1}"
        // with "menu" and 7 becomes Interstitials:Ready:menu:7.
        SetDesign(fmt::format(fmt::runtime(design), placement, level), static_cast<float>(gameplaySeconds.value_or(0)));
    }
};

class InterstitialAdEvent : public FullScreenAdEvent {
protected:
    InterstitialAdEvent(Text placement, int level, Text design, Seconds gameplaySeconds = {})
        : FullScreenAdEvent("interstitial", "InterstitialAdName", placement, level, design, gameplaySeconds) {}
};

class RewardedAdEvent : public FullScreenAdEvent {
protected:
    RewardedAdEvent(Text placement, int level, Text design, Seconds gameplaySeconds = {})
        : FullScreenAdEvent("rewarded_video", "RewardedAdName", placement, level, design, gameplaySeconds) {}
};

// `Base` must take the placement, the level, the pattern and the seconds in this order. The
// closing semicolon comes from the place of use.
#define AD_EVENT(Name, Base, design)                                                                                   \
    struct Name final : Base {                                                                                         \
        Name(Text placement, int level, Seconds gameplaySeconds = {})                                                  \
            : Base(placement, level, design, gameplaySeconds) {}                                                       \
    }

AD_EVENT(InterstitialAdReady, InterstitialAdEvent, "Interstitials:Ready:{0}:{1}");
AD_EVENT(InterstitialAdLoadFailed, InterstitialAdEvent, "Interstitials:LoadFailed:{0}:{1}");
AD_EVENT(InterstitialAdShowSucceeded, InterstitialAdEvent, "Interstitials:ShowSucceeded:{0}:{1}");
AD_EVENT(InterstitialAdShowFailed, InterstitialAdEvent, "Interstitials:ShowFailed:{0}:{1}");
AD_EVENT(InterstitialAdClicked, InterstitialAdEvent, "Interstitials:Clicked:{0}:{1}");
AD_EVENT(InterstitialAdClosed, InterstitialAdEvent, "Interstitials:Closed:{0}:{1}");
AD_EVENT(InterstitialAdFirstWatchedEver, InterstitialAdEvent, "Interstitials:FirstWatched:{0}:{1}");
AD_EVENT(RewardedAdSuggested, RewardedAdEvent, "Rewarded:Suggested:{0}:{1}");
AD_EVENT(RewardedAdOpened, RewardedAdEvent, "Rewarded:Opened:{0}:{1}");
// The design name says Failed where the interstitial one says ShowFailed, and the two first-taken
// events below say FirstWatched. A search for a struct's name will not find its design name.
AD_EVENT(RewardedAdShowFailed, RewardedAdEvent, "Rewarded:Failed:{0}:{1}");
AD_EVENT(RewardedAdClosed, RewardedAdEvent, "Rewarded:Closed:{0}:{1}");
AD_EVENT(RewardedAdTaken, RewardedAdEvent, "Rewarded:Taken:{0}:{1}");
// This pattern and the next have no {1}. fmt ignores the unused level, which is still sent as
// LevelId.
AD_EVENT(RewardedAdFirstTakenSession, RewardedAdEvent, "Rewarded:FirstWatchedSession:{0}");
AD_EVENT(RewardedAdFirstTakenEver, RewardedAdEvent, "Rewarded:FirstWatched:{0}");

#undef AD_EVENT

} // namespace Dasko::Sdk::AdEvents
