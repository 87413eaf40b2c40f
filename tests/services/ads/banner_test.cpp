/*
 * Takes a banner through load, show, hide and destroy in a booted game, with the manager, the
 * policy-bound provider and the safe-area helper all taking part. A banner counts as up when its
 * rectangle differs from an empty one. The fixture empties the holdings in its constructor,
 * because that has to happen before BootGame. Tests that call Banner() go past the manager and
 * speak to the provider directly.
 */
#include "core/levels/q_level_manager.h"
#include "engine/canvas/rect_transform.h"
#include "services/ads/ads_test.h"
#include "services/ads/banner_manager.h"
#include "services/sdk_ads/policy_based_banner_ad_provider.h"

namespace {

using Dasko::Sdk::BannerPosition;

class Banners : public AdsTest {
protected:
    Banners() { EmptyHoldings(); }

    static Dasko::Sdk::IBannerAds& Banner() { return Sdk().Banner(); }
};

TEST_F(Banners, ComeOnlyToARunThatStartsPastTheFirstLevel) {
    BootGame();
    RunSeconds(9);
    EXPECT_FALSE(IsBannerUp());

    // The second boot finds index 1, so this run starts past the first level. The banner is
    // missing after 4 seconds and up after 6, so it comes in between.
    Shortcuts::LevelManager().SetCurrentLevelIndex(1);
    BootGame();
    RunSeconds(4);
    EXPECT_FALSE(IsBannerUp());
    RunSeconds(2);
    EXPECT_TRUE(IsBannerUp());
    EXPECT_TRUE(Ads().IsBannerActive());
}

TEST_F(Banners, StayAwayUntilTheLastScreenLetsThemBack) {
    BootGame();
    Ads().LoadBanner();
    ASSERT_TRUE(RunUntil(IsBannerUp));
    BannerManager& manager = *Shortcuts::Get<BannerManager>();
    Referable first, second;
    manager.AddPreventBanner(first);
    manager.AddPreventBanner(second);
    // Each reference holds banners back by itself: with the first gone, the second still counts.
    manager.RemovePreventBanner(first);
    RunSeconds(4);
    EXPECT_FALSE(IsBannerUp() || Ads().IsBannerActive() || PressablePoint("banner"));
    manager.RemovePreventBanner(second);
    EXPECT_TRUE(RunUntil(IsBannerUp, 3));
}

TEST_F(Banners, OneThatLoadsWhileAScreenKeepsThemOffIsNotShown) {
    BootGame();
    BannerManager& manager = *Shortcuts::Get<BannerManager>();
    manager.AddPreventBanner(*this);
    Ads().LoadBanner();
    // Two seconds give the load time to finish, so that the release alone has to bring the banner
    // up.
    EXPECT_FALSE(RunUntil(IsBannerUp, 2));
    manager.RemovePreventBanner(*this);
    EXPECT_TRUE(RunUntil(IsBannerUp, 1));
}

TEST_F(Banners, AShowWaitsForTheLoadAndThePoliciesUnlessItIsCalledOff) {
    WriteCatalog(
        kDummyAds +
        R"(, "sdk-ad-policies": {"UseAdPolicies": true, "BannerAdPolicies": {"ShowOnboardingBootDelay": 12}})");
    Preferences::RemoveAll(); // A first session.
    BootGame();
    Ads().BannerAdsDisabled = true; // So that the manager does not show what loads.

    Banner().LoadAd("first");
    Banner().LoadAd("second");
    Banner().ShowAd();
    ASSERT_TRUE(RunUntil(IsBannerUp));
    // The show asked for at the start is kept until the boot delay of 12 seconds is over: the
    // banner may come from 11.9 to 13.1.
    EXPECT_NEAR(Time::RealNow(), 12.5, 0.6);
    EXPECT_THAT(TakeWarnings(), testing::Contains(testing::HasSubstr("due to ad policies")));

    Banner().DestroyAd();
    Banner().LoadAd("third");
    Banner().ShowAd();
    Banner().HideAd();
    // Hiding calls off the waiting show. Four seconds is longer than the 3.1 allowed to the fourth
    // ad, so a late show would be caught.
    RunSeconds(4);
    EXPECT_FALSE(IsBannerUp());

    Banner().DestroyAd();
    Banner().LoadAd("fourth");
    Banner().ShowAd();
    EXPECT_TRUE(RunUntil(IsBannerUp, 3.1));
}

TEST_F(Banners, AreNoLongerHeardOfOnceTheirEventsHaveEnded) {
    BootGame();
    dynamic_cast<Dasko::Sdk::Ads::PolicyBasedBannerAdProvider&>(Banner()).Deinitialize();
    Banner().Events().AdLoaded.Add([] { ADD_FAILURE(); });
    Banner().LoadAd("unheard");
    Banner().ShowAd();
    EXPECT_FALSE(RunUntil(IsBannerUp, 2));
    // The waiting show depended on a load event that no longer arrives. The ad itself has loaded
    // by now, so a fresh call shows it at once.
    Banner().ShowAd();
    EXPECT_TRUE(IsBannerUp());
}

TEST_F(Banners, SitInsideTheSafeAreaAndTakeTheirRoomFromIt) {
    BootGame();
    Screen::SetSafeInsets(0, 34, 0, 50);
    const Ref<Object> canvas =
        Spawn(R"({"Canvas": {}, "BannerSafeAreaHelper": {}, "children": [{"name": "SafeArea", "anchor": "stretch"}]})");
    // Two frames let the helper move the area before it is measured.
    const auto expectFree = [&](int bottom, int top) {
        RunFrames(2);
        const Rect area = Part<RectTransform>(canvas, "SafeArea").ScreenRect();
        EXPECT_NEAR(area.min.y, bottom, 0.5);
        EXPECT_NEAR(area.max.y, top, 0.5);
    };
    const int top = Screen::Height() - 50;
    expectFree(34, top);

    Ads().LoadBanner();
    ASSERT_TRUE(RunUntil(IsBannerUp));
    const int height = Banner().GetAdRect().height;
    EXPECT_GT(height, 0);
    expectFree(34 + height, top);
    Banner().AdStyle().SetPosition(BannerPosition::Top);
    // y counts upwards, so with the banner on top the area ends at the banner's lower edge.
    expectFree(34, Banner().GetAdRect().y);
    EXPECT_NEAR(Banner().GetAdRect().y + height, top, 1);
    Ads().HideBanner();
    expectFree(34, top);
}

} // namespace
