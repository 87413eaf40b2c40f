/*
 * Checks the ad layer against dummy networks on the virtual clock. The tests that boot the game
 * write a catalogue with load times or policies first, then show ads, tap prompt buttons and let
 * seconds pass before they look at availability. One test drives the prompts directly, without a
 * boot. The last part registers small modules of its own and checks which of them the service
 * provider picks.
 */
#include "engine/canvas/overlay_mask.h"
#include "services/ads/ads_test.h"
#include "services/sdk_ads/ad_waterfall.h"
#include "services/sdk_ads/cross_module_service_provider.h"
#include "services/sdk_ads/dummy/load_ad_prompt.h"

namespace {

using namespace Dasko::Sdk;
using Dasko::Sdk::Ads::Dummy::LoadAdPromptContainer;
using testing::ElementsAre, testing::HasSubstr;

using SdkAds = AdsTest;

// A load takes 8 seconds, so each run of 11 covers one with time to spare. The recorded list is
// the whole history, so a repeated notification would lengthen it and fail the test.
TEST_F(SdkAds, ALoadAndAShowEachChangeTheAvailabilityOnce) {
    WriteCatalog(kDummyAds + R"(, "sdk-ads-dummy": {"RewardedLoadDurationInSeconds": 8})");
    BootGame();
    IRewardedAds& rewarded = Sdk().Rewarded();
    std::vector<bool> changes;
    int failures = 0;
    rewarded.Events().AdAvailabilityChanged.Add(this, [&](const IAdInfo&, bool is) { changes.push_back(is); });
    rewarded.Events().AdShowFailed.Add(this, [&] { ++failures; });

    rewarded.ShowAd("early");
    EXPECT_EQ(failures, 1);
    RunSeconds(11);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Ad show failed: AdLoading")));
    EXPECT_THAT(changes, ElementsAre(true));
    EXPECT_TRUE(rewarded.IsHighValueAdAvailable());
    EXPECT_FALSE(Sdk().Interstitial().IsHighValueAdAvailable());

    rewarded.ShowAd("now");
    EXPECT_FALSE(rewarded.IsAdAvailable());
    EndAd("close-button");
    RunSeconds(11);
    EXPECT_THAT(changes, ElementsAre(true, false, true));
}

TEST_F(SdkAds, PoliciesDelayTheFirstLoadAndHoldBackALoadedAd) {
    WriteCatalog(kDummyAds + R"(, "sdk-ad-policies": {"UseAdPolicies": true,
        "RewardedAdPolicies": {"PreloadOnboardingBootDelay": 6},
        "InterstitialAdPolicies": {"ShowOnboardingBootDelay": 0, "ShowDelayAfterRv": 7}})");
    Preferences::RemoveAll(); // A first session.
    BootWithAdsLoaded();
    EXPECT_NEAR(Time::RealNow(), 9.5, 0.6);

    Sdk().Rewarded().ShowAd("now");
    EndAd("close-button");
    // The policy asks for 7 seconds after a rewarded ad: at 6 the interstitial is still held back,
    // and one more second frees it.
    RunSeconds(6);
    EXPECT_FALSE(Sdk().Interstitial().IsAdAvailable());
    RunSeconds(1);
    EXPECT_TRUE(Sdk().Interstitial().IsAdAvailable());
}

TEST_F(SdkAds, ATesterDecidesHowAPromptedLoadEnds) {
    WriteCatalog(kDummyAds + R"(, "sdk-ads-dummy": {"ShowAdPrompts": true, "RewardedLoadDurationInSeconds": 60,
                                      "InterstitialLoadDurationInSeconds": -1})");
    BootGame();
    RunSeconds(0.5);
    EXPECT_TRUE(Sdk().Interstitial().IsAdAvailable());
    EXPECT_TRUE(Shows("Rewarded loading") && Shows("best"));
    Tap("cancel-button");
    RunSeconds(0.5);
    EXPECT_FALSE(Sdk().Rewarded().IsAdAvailable());
    Tap("skip-button"); // The waterfall's second run.
    RunFrames(2);
    EXPECT_TRUE(Sdk().Rewarded().IsAdAvailable());
    EXPECT_FALSE(Shows("Rewarded loading"));
}

TEST_F(SdkAds, ATesterSeesThePromptsInTheIntro) {
    WriteCatalog(kDummyAds + R"(, "sdk-ads-dummy": {"ShowAdPrompts": true, "RewardedLoadDurationInSeconds": 60})");
    BootGameAsNewPlayer();
    // A mask of all layers would contain the prompt's layer in any case, so the check below means
    // something only once the mask has been narrowed.
    ASSERT_TRUE(RunUntil([] { return Canvases::overlayMask != LayerMask::All(); }, 5));
    EXPECT_TRUE(Canvases::overlayMask.Contains(Scenes::Find("LoadAdPromptContainer")->Layer()));
}

TEST_F(SdkAds, ANetworkThatHadNoAdIsAskedAgain) {
    WriteCatalog(kDummyAds + R"(, "sdk-ads-dummy": {"ShowAdPrompts": true, "RewardedLoadDurationInSeconds": 60,
                                      "InterstitialLoadDurationInSeconds": -1})");
    BootGame();
    // After three cancelled runs no new prompt comes up until the waterfall has rested for
    // kRestSeconds; the 2 seconds on top are slack.
    for (int run = 0; run < 3; ++run) {
        Tap("cancel-button");
        RunSeconds(0.5);
    }
    EXPECT_FALSE(Shows("Rewarded loading"));
    ASSERT_TRUE(RunUntil([] { return Shows("Rewarded loading"); }, Dasko::Sdk::Ads::AdWaterfall::kRestSeconds + 2));
    Tap("skip-button");
    RunFrames(2);
    EXPECT_TRUE(Sdk().Rewarded().IsAdAvailable());
}

TEST_F(SdkAds, PromptsShareAnOverlayAndRunWhileTheGameIsPaused) {
    Time::SetScale(0);
    const Task<bool> prolonged = LoadAdPromptContainer::Show("a", "Banner", 2);
    const Task<bool> brief = LoadAdPromptContainer::Show("b", "Rewarded", 0.5);
    RunSeconds(1);
    EXPECT_TRUE(brief.Result());
    EXPECT_FALSE(Shows("Rewarded loading"));
    // The brief prompt has gone by now, so the taps reach the prolonged one. Its 2 seconds plus
    // one for each of the 3 taps put its end at 5.
    for (int taps = 0; taps < 3; ++taps)
        Tap("add-time-button");
    ASSERT_TRUE(RunUntil([prolonged] { return prolonged.IsDone(); }));
    EXPECT_NEAR(Time::RealNow(), 5, 0.1);
    EXPECT_TRUE(prolonged.Result());
}

} // namespace

namespace AdModules {

template <int Number>
struct Module : Dasko::Sdk::Ads::IServiceProvider<int> {
    Module() {
        if (Number < 0)
            throw std::runtime_error("not on this device");
    }
    std::shared_ptr<int> GetService(std::type_identity<int>) override { return std::make_shared<int>(Number); }
};
struct One : Module<1> {};
struct Two : Module<2> {};
struct Broken : Module<-1> {};

// Naming a specialization in the test instantiates it, and its initializer does the registering;
// the fold stops at the first type that fails.
template <class... T>
const bool kRegistered = (ReflectionUtility::Register<T, Dasko::Sdk::Ads::IServiceProvider<int>>() && ...);

TEST(SdkAdModules, TheHighestPriorityThatCanStartProvides) {
    ASSERT_TRUE((kRegistered<One, Two, Broken>));
    Dasko::Sdk::Ads::CrossModuleServiceProvider modules;
    modules.SetPriority("AdModules.Broken", 9);
    // One provider serves both rounds, so a priority changed after a lookup must still count. At
    // INT_MAX Two beats Broken's 9; at INT_MIN One has to provide, and the exception from Broken's
    // constructor must not get out.
    for (const auto& [priorityOfTwo, chosen] : {std::pair(INT_MAX, 2), std::pair(INT_MIN, 1)}) {
        modules.SetPriority("AdModules.Two", priorityOfTwo);
        EXPECT_EQ(*modules.GetService<int>(), chosen);
    }
    EXPECT_THROW(modules.GetService<float>(), std::logic_error);
}

} // namespace AdModules
