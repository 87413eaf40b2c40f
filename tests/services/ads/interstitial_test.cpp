/*
 * Follows an interstitial from the question whether one is due, through the optional countdown, to
 * the answer its caller gets when the page ends. While the page is up the game is held, with its
 * time scale at zero and its audio paused. Ads take time to load, so the tests wait for them
 * before they expect one to play. The fixture empties the holdings before the boot, because a held
 * product can rule interstitials out.
 */
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "services/ads/ads_test.h"

namespace {

using testing::ElementsAre, testing::IsEmpty;

class Interstitials : public AdsTest {
protected:
    Interstitials() { EmptyHoldings(); }

    static Interstitial State() { return Ads().GetInterstitialState(false, false); }
    // Asks half a second before and after the moment: for 8, at 7.5 seconds, when it is too early,
    // and at 8.5, when an ad is due.
    void ExpectDueIn(double seconds) {
        RunSeconds(seconds - 0.5);
        EXPECT_EQ(State(), Interstitial::NOT_NECESSARY);
        RunSeconds(1);
        EXPECT_EQ(State(), Interstitial::DASKO_SUCCESS);
    }

    std::vector<Interstitial> answers;
};

TEST_F(Interstitials, TheSavedTreatmentPacesThemFromTheLastAdOfEitherKind) {
    Shortcuts::SaveData().SegmentationTreatment.InterstitialCoolDown = 8;
    Shortcuts::SaveData().SegmentationTreatment.RVCooldown = 4;
    // The saved values must be in place first, because spawning this object copies the cooldown of
    // 8 into the pacing settings.
    Spawn(R"({"GameLogic": {}})");
    EXPECT_EQ(Pacing().m_delayBetweenInterstitialAds, 8);
    BootWithAdsLoaded();
    Pacing().m_delayBetweenInterstitialAds = 8; // The level has put in its own interval.
    EXPECT_EQ(Pacing().DelayBetweenOdeeoISAds, Shortcuts::GameParameters().AudioISCoolDown.Value());

    Ads().ShowInterstitial(Into(answers));
    Ads().ShowInterstitial(Into(answers), false, true); // An audio ad is due, but nothing plays those.
    Ads().ShowInterstitial(Into(answers), true);
    // This is longer than the interval of 8, yet the full interval still has to pass once the page
    // has closed.
    RunSeconds(10);
    ExpectHeld(true);
    EndAd("close-button");
    ExpectHeld(false);
    EXPECT_THAT(answers, ElementsAre(Interstitial::NOT_NECESSARY, Interstitial::FAILED, Interstitial::DASKO_SUCCESS));
    EXPECT_EQ(Ads().AdSaveData().InterstitialAdWatched, 1);
    ExpectDueIn(8);

    Ads().ShowRewardedAd(nullptr, "gift");
    EndAd("grant-reward-button");
    // After a rewarded ad the saved RVCooldown is added to the interval: 8 + 4 = 12. An
    // interstitial was already due before the video, so the video pushes it back.
    ExpectDueIn(12);
}

TEST_F(Interstitials, AChangeOfStateWaitsForItsAdHoweverThatEnds) {
    WriteAsset("settings/game_states.json", R"({"$type": "GameStateSettings", "StateTransition": [
        {"FromStates": ["LOADING", "INGAME"], "ToStates": ["LOBBY"]},
        {"FromStates": ["LOBBY"], "ToStates": ["INGAME"], "DisplayInterstitial": true}]})");
    WriteCatalog(kDummyAds);
    BootGame();
    GameStateManager& states = Shortcuts::GameStateManager();
    int entered = 0;
    states.RegisterOnEnterState(EGameState::INGAME, {this, [&entered] { ++entered; }});
    for (const char* button : {"close-button", "fail-to-show-button"}) {
        SCOPED_TRACE(button);
        WaitForAds();
        // A zero interval and a reset timer make an ad due at once, so that the change of state
        // has something to wait for.
        Pacing().m_delayBetweenInterstitialAds = 0;
        Ads().ResetInterstitialTimer(0);
        entered = 0;
        states.SetState(EGameState::INGAME);
        RunSeconds(1);
        EXPECT_EQ(entered, 0);
        EndAd(button);
        EXPECT_EQ(entered, 1);
        ExpectHeld(false);
        states.SetState(EGameState::LOBBY);
    }

    // The next ad is still loading, which holds nothing up.
    RunFrames(2);
    states.SetState(EGameState::INGAME);
    RunFrames(2);
    // The last round of the loop left the count at 1, and this entry makes it 2.
    EXPECT_EQ(entered, 2);
}

TEST_F(Interstitials, TheAdBreakCountsDownEachTimeAndAsksOnce) {
    BootGame();
    Shortcuts::GameParameters().AdBreakEnabled.SetValueFromABTest(true);
    for (int round = 1; round <= 2; ++round) {
        WaitForAds();
        Ads().ShowInterstitial(Into(answers), true);
        // Half a second puts each look in the middle of its number: at 0.5, 1.5 and 2.5 seconds,
        // with the ad up by 3.5.
        RunSeconds(0.5);
        for (const char* text : {"AD IN 3", "AD IN 2", "AD IN 1"}) {
            EXPECT_TRUE(Shows(text)) << text;
            ExpectHeld(false);
            RunSeconds(1);
        }
        ExpectHeld(true);
        EXPECT_THAT(answers, IsEmpty());
        EndAd("close-button");
        // Emptying the list here lets the next round check again that no answer comes before the
        // page ends.
        EXPECT_THAT(std::exchange(answers, {}), ElementsAre(Interstitial::DASKO_SUCCESS));
        EXPECT_EQ(Ads().AdSaveData().InterstitialAdWatched, round);
    }
}

TEST_F(Interstitials, ALevelThatBeginsInTheAdBreakHasItsAdFirst) {
    BootGame();
    Shortcuts::GameParameters().AdBreakEnabled.SetValueFromABTest(true);
    WaitForAds();
    Ads().ShowInterstitial(Into(answers), true);
    RunSeconds(0.5);
    ExpectHeld(false);
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
    // One second has passed since the request, so the ad did not wait for the rest of the
    // three-second countdown.
    RunSeconds(0.5);
    ExpectHeld(true);
    EndAd("close-button");
    EXPECT_THAT(answers, ElementsAre(Interstitial::DASKO_SUCCESS));
    // Runs past the point where the countdown would have ended, to catch a second ad.
    RunSeconds(4);
    ExpectHeld(false);
}

TEST_F(AdsTest, TheShippedHoldingsKeepAwayInterstitialsAndBanners) {
    BootWithAdsLoaded();
    Ads().LoadBanner();
    RunSeconds(4);
    EXPECT_FALSE(IsBannerUp());
    EXPECT_EQ(Ads().GetInterstitialState(true, true), Interstitial::NOT_NECESSARY);

    // The ads are loaded and the same call is made before and after, so the held product alone
    // makes the difference.
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    EXPECT_EQ(Ads().GetInterstitialState(true, true), Interstitial::DASKO_SUCCESS);
}

} // namespace
