/*
 * Tests the rules that decide whether an ad may be shown: switches per ad type, a delay in the
 * first session, and distances in time, levels and impressions. The providers' AdShown events and
 * the tracked game events feed the controller's game state, and the blocker judges its policies
 * against that state. A change to the config takes effect only when Apply builds new policies from
 * it.
 */
#include "services/sdk_ads/policies/ad_policies.h"

#include "engine/base/time.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/events/game_events.h"
#include "services/sdk_ads/no_op_ad_providers.h"
#include "services/sdk_ads/policies/ad_policy_config.h"
#include "services/sdk_ads/policies/ads_game_state.h"
#include "support/engine_test.h"

namespace {

using namespace Dasko::Sdk;
using namespace Dasko::Sdk::Ads;

class AdPolicyRules : public EngineTest {
protected:
    AdPolicyRules() { config.UseAdPolicies = true; }

    void Apply(bool isFirstSession) { blocker.SetPolicies(AdPolicies::FromConfig(config, isFirstSession)); }
    // Measures the wait as well as its end: the ad must become allowed within 0.05 s of the given
    // time, so being allowed too early fails too.
    void ExpectAllowedIn(AdType adType, double seconds) {
        const double start = Time::RealNow();
        EXPECT_TRUE(RunUntil([&] { return blocker.CanShowAd(adType); }, seconds + 1));
        EXPECT_NEAR(Time::RealNow() - start, seconds, 0.05);
    }

    // Declaration order matters: the controller refers to both providers, and the blocker is built
    // from the controller's state.
    NoOpRewardedAdProvider rewarded;
    NoOpInterstitialAdProvider interstitial;
    AdsGameStateController controller{rewarded, interstitial};
    PolicyAdBlocker blocker{controller.GameState()};
    AdPolicyConfig config;
};

TEST_F(AdPolicyRules, SwitchesDecideBeforeAnyPolicy) {
    // Until policies have been set, nothing may be shown.
    EXPECT_FALSE(blocker.CanShowAd(AdType::Banner));
    config.RewardedAdPolicies.AllowAds = false;
    Apply(true);
    EXPECT_FALSE(blocker.CanShowAd(AdType::RewardedVideo) || blocker.CanPreloadAd(AdType::RewardedVideo));
    // The first session's delay does not hold back playable ads, and it lets banners preload even
    // while they may not be shown.
    EXPECT_TRUE(blocker.CanShowAd(AdType::Playable));
    EXPECT_TRUE(blocker.IsAdTypeAllowed(AdType::Banner) && blocker.CanPreloadAd(AdType::Banner));
    // With policies off, the rewarded switch set above no longer counts either.
    config.UseAdPolicies = false;
    Apply(true);
    EXPECT_TRUE(blocker.CanShowAd(AdType::RewardedVideo) && blocker.CanShowAd(AdType::Banner));
}

TEST_F(AdPolicyRules, OnlyTheFirstSessionStartsWithoutAds) {
    Apply(false);
    EXPECT_TRUE(blocker.CanShowAd(AdType::Interstitial) && blocker.CanShowAd(AdType::Banner));
    Apply(true);
    EXPECT_EQ(blocker.CreateCannotShowAdMessage(AdType::Interstitial), "Game startup delay (0:05:00)");
    ExpectAllowedIn(AdType::Interstitial, 300);
    // Measured after the 300 s have already passed, so banners start 400 s into the session.
    ExpectAllowedIn(AdType::Banner, 100);

    EXPECT_TRUE(OnboardingSessionInfo::IsOnboardingSession());
    // A restart ends the first session for good, so the delay applies only once.
    RestartEngine();
    EXPECT_FALSE(OnboardingSessionInfo::IsOnboardingSession());
}

TEST_F(AdPolicyRules, AnInterstitialKeepsItsDistanceInTimeAndInLevels) {
    config.InterstitialAdPolicies.ShowDelayAfterRv = 20;
    config.InterstitialAdPolicies.ShowFrequencyLevels = 1;
    Apply(false);
    // The state hears of the video through the provider's event; the level rule does not block
    // yet, as no interstitial has been shown.
    rewarded.AdShown({});
    ExpectAllowedIn(AdType::Interstitial, 20);

    interstitial.AdShown({});
    // Both reasons apply at once and are joined by a line break, the time first.
    EXPECT_EQ(blocker.CreateCannotShowAdMessage(AdType::Interstitial),
              "Cannot show 90 seconds after Interstitial.\nComplete 1 levels since last Interstitial impression");
    // A design event that merely bears this name must not count as a completed level; the typed
    // event below does.
    AnalyticsEventTracker::Track<DesignEvent>("level_completed");
    EXPECT_THAT(blocker.CreateCannotShowAdMessage(AdType::Interstitial), testing::HasSubstr("Complete 1 levels"));
    AnalyticsEventTracker::Track<LevelCompleted>(1);
    // No time has passed since the interstitial, so the full 90 s remain once the level is done.
    ExpectAllowedIn(AdType::Interstitial, 90);
}

TEST_F(AdPolicyRules, EveryFiftiethVideoStartsACooldown) {
    Apply(false);
    for (int impressions = 1; impressions <= 100; ++impressions) {
        rewarded.AdShown({});
        // Only impressions 50 and 100 block. The 51st, reported during the cooldown, lifts the
        // block at once, because no time passes in this loop.
        EXPECT_EQ(blocker.CanShowAd(AdType::RewardedVideo), impressions % 50 != 0) << impressions;
    }
    ExpectAllowedIn(AdType::RewardedVideo, 300);
}

} // namespace
