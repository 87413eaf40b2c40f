#include "core/levels/q_level_manager.h"
#include "remote_config/startup/privacy_service.h"
#include "services/ads/ads_test.h"
#include "services/ads/banner_manager.h"
#include "services/mediation/platform/local_ad_quality_sdk.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

namespace {

using Dasko::Sdk::Ads::Dummy::DummyBannerAd;
using Dasko::Sdk::MediationMax::LocalAdQualitySdk;
using testing::ElementsAre, testing::IsEmpty;

using MediatedGame = AdsTest;

TEST_F(MediatedGame, AVideoIsReadyWhenTheLoadingScreenGoesAndThatIsNoLater) {
    BootGame();
    const std::int64_t frames = Time::Frame();
    EXPECT_EQ(Sdk().SourceName(), "mediation");
    EXPECT_FALSE(Dasko::Sdk::DataPrivacy::Manager::IsGdprProtectedRegion());
    std::vector<Rewarded> answers;
    for (int video = 0; video < 2; ++video) {
        Ads().ShowRewardedAd(Into(answers), "at once");
        EndAd("grant-reward-button");
    }
    EXPECT_THAT(answers, ElementsAre(Rewarded::SUCCESS, Rewarded::SUCCESS));
    EXPECT_THAT(TakeWarnings(), IsEmpty());

    WriteCatalog(kDummyAds);
    BootGame();
    EXPECT_LE(frames, Time::Frame());
}

TEST_F(MediatedGame, TheBannerSurvivesBeingLoadedByTheManagerAndByTheGame) {
    EmptyHoldings();
    Shortcuts::LevelManager().SetCurrentLevelIndex(1);
    BootGame();
    BannerManager& manager = *Shortcuts::Get<BannerManager>();
    manager.AddPreventBanner(*this);
    manager.RemovePreventBanner(*this);
    ASSERT_TRUE(RunUntil(IsBannerUp, 1));
    const Ref<DummyBannerAd> first = Scenes::FindFirst<DummyBannerAd>();
    ASSERT_TRUE(RunUntil([first] { return !first; }, 6));
    RunFrames(2);
    EXPECT_TRUE(IsBannerUp());
    EXPECT_EQ(Scenes::FindAll<DummyBannerAd>().size(), 1u);
    EXPECT_THAT(TakeWarnings(), IsEmpty());
}

TEST_F(MediatedGame, AVideoBlockedAfterItsLoadFailsAndLeavesTheGameRunning) {
    WriteCatalog(R"("appharbr-sdk-config": {"Enabled": true, "AndroidApiKey": "key"})");
    BootWithAdsLoaded();
    LocalAdQualitySdk::Get().BlockedUnits = {"best"};
    std::vector<Rewarded> answers;
    Ads().ShowRewardedAd(Into(answers), "blocked");
    EXPECT_FALSE(RunUntil([] { return Shows("best") || Sdk().Rewarded().IsAdAvailable(); }, 1));
    EXPECT_THAT(answers, ElementsAre(Rewarded::FAILED));
    ExpectHeld(false);
}

TEST_F(MediatedGame, TheDummyProvidersServeEveryFormatInstead) {
    EmptyHoldings();
    WriteCatalog(kDummyAds);
    BootWithAdsLoaded();
    EXPECT_EQ(Sdk().SourceName(), "dummy");
    std::vector<Rewarded> videos;
    Ads().ShowRewardedAd(Into(videos), "dummy");
    EndAd("grant-reward-button");
    std::vector<Interstitial> interstitials;
    Ads().ShowInterstitial(Into(interstitials), true);
    RunSeconds(0.5f);
    EndAd("close-button");
    Ads().LoadBanner();
    EXPECT_TRUE(RunUntil(IsBannerUp));
    EXPECT_THAT(videos, ElementsAre(Rewarded::SUCCESS));
    EXPECT_THAT(interstitials, ElementsAre(Interstitial::DASKO_SUCCESS));
}

} // namespace
