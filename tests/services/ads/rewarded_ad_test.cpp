/*
 * Taps a video offer in the lobby and follows the request through the manager to the dummy page
 * and back to the offer's two outcomes, rewarded and failed. The fixture boots the game, waits for
 * the ads and then spawns the offer, counting outcomes in paid and failed and collecting the
 * analytics lines that the debug handler logs. A played ad has to be replaced by a newly loaded
 * one, so WaitForAds comes before each further viewing. Whatever the outcome, the game must run
 * again afterwards.
 */
#include "engine/canvas/canvas.h"
#include "engine/platform/network.h"
#include "services/ads/ads_test.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/views/ui_view.h"

namespace {

using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::IsSupersetOf, testing::Not;

/// A video offer from the kit, over the lobby.
class RewardedAds : public AdsTest {
protected:
    RewardedAds() {
        BootWithAdsLoaded();
        Spawn(R"({"AnalyticsDebugHandler": {}})");
        // Keeps the design events that begin with R and cuts the prefix off: "Design Event
        // Rewarded:Taken:gift:DEFAULT with data 0" is stored from "Rewarded" on. Both the
        // "Rewarded:" and the "RV_" events pass this filter.
        Log::OnMessage().Add(this, [this](LogLevel, const std::string& line) {
            if (line.starts_with("Design Event R"))
                m_events.push_back(line.substr(std::string_view("Design Event ").size()));
        });
        screen = Spawn(R"({"template": "ui/view", "with": {"nameless": true, "startsHidden": false, "order": 850,
                                                          "hideBy": "DISABLE_CANVAS"},
            "children": [{"name": "Offer", "template": "ui/video_button", "with": {"adName": "gift"}}]})");
        offer = Part<RewardedAdButton>(screen, "Offer");
        offer->OnRewarded().Add(this, [this] { ++paid; });
        offer->OnRewardFail().Add(this, [this] { ++failed; });
        RunSeconds(0.5);
    }

    void TapOffer() {
        ASSERT_TRUE(RunUntil([] { return PressablePoint("Offer").has_value(); }));
        Tap("Offer");
        RunFrames(2);
    }
    // One complete viewing that earns the reward. It waits for a loaded ad first, so it can be
    // called repeatedly.
    void Watch() {
        WaitForAds();
        TapOffer();
        EndAd("grant-reward-button");
    }
    bool LooksReady() const { return Part<CanvasGroup>(screen, "Face").Alpha() == 1; }
    // Hands over the events so far and empties the list, so that the next check sees new ones
    // alone.
    std::vector<std::string> TakeEvents() { return std::exchange(m_events, {}); }

    Ref<Object> screen;
    Ref<RewardedAdButton> offer;
    int paid = 0;
    int failed = 0;

private:
    std::vector<std::string> m_events;
};

TEST_F(RewardedAds, TheStandInKeepsItsDetailsForTesters) {
    // The flag is static and outlives the test; the constructor of AdsTest turns it on again for
    // the next one.
    Dasko::Sdk::Ads::Dummy::DummyFullScreenAd::AreDetailsShown = false;
    WaitForAds();
    TapOffer();
    EXPECT_FALSE(Shows("local-rewarded"));
    EXPECT_FALSE(PressablePoint("fail-to-show-button"));
    EXPECT_TRUE(PressablePoint("close-button"));
}

TEST_F(RewardedAds, OnlyAVideoWatchedToItsEndPaysAndEveryEndResumesTheGame) {
    // The numbers are running totals of paid and failed, not the change from one ending: closing
    // gives 0 and 1, failing to show 0 and 2, and the full video 1 and 2.
    const std::tuple<const char*, int, int> endings[] = {
        {"close-button", 0, 1}, {"fail-to-show-button", 0, 2}, {"grant-reward-button", 1, 2}};
    for (const auto& [button, paidSoFar, failedSoFar] : endings) {
        SCOPED_TRACE(button);
        WaitForAds();
        TapOffer();
        ExpectHeld(true);
        // The reward button is still out of reach after 2.8 seconds. EndAd then waits up to 5 more
        // for its button.
        RunSeconds(2.8);
        EXPECT_TRUE(Shows("local-rewarded"));
        EXPECT_FALSE(PressablePoint("grant-reward-button"));
        EXPECT_FALSE(PressablePoint("Offer"));

        EndAd(button);
        ExpectHeld(false);
        EXPECT_FALSE(Shows("local-rewarded"));
        EXPECT_EQ(std::pair(paid, failed), std::pair(paidSoFar, failedSoFar));
    }
    RestartGame();
    // Three pages were opened but one video was watched to its end, and that count has to survive
    // the restart.
    EXPECT_EQ(Ads().AdSaveData().RewardedAdWatched, 1);
}

TEST_F(RewardedAds, ARequestDuringAnAdFailsAndLeavesThatAdItsAnswer) {
    std::vector<Rewarded> second;
    std::vector<Interstitial> third;
    TapOffer();
    // Both requests are refused while the first page is up, even the forced interstitial. The
    // offer's own callback must not be replaced by theirs, so the reward is still reported for
    // "gift".
    Ads().ShowRewardedAd(Into(second), "other");
    Ads().ShowInterstitial(Into(third), true);
    EndAd("grant-reward-button");
    EXPECT_EQ(paid, 1);
    EXPECT_THAT(second, ElementsAre(Rewarded::FAILED));
    EXPECT_THAT(third, ElementsAre(Interstitial::FAILED));
    EXPECT_THAT(TakeEvents(), Contains("Rewarded:Taken:gift:DEFAULT with data 0"));
}

TEST_F(RewardedAds, AnAnswerGivenAtOnceIsNotGivenAgainByALaterAd) {
    std::vector<Rewarded> answers;
    Ads().RewardedAdsDisabled = true;
    Ads().ShowRewardedAd(Into(answers), "free");
    // This ad goes straight to the SDK, past the manager. If the manager had kept the callback
    // from the waived request, the end of this ad would add a second answer.
    Sdk().Rewarded().ShowAd("elsewhere");
    EndAd("grant-reward-button");
    EXPECT_THAT(answers, ElementsAre(Rewarded::REWARD_ONLY));
}

TEST_F(RewardedAds, TheGameResumesWhenTheButtonIsGoneOrItsRewardThrows) {
    // This listener comes after the one that counts, so paid still goes up to 1 before the
    // exception. The exception ends up in the error log and does not keep the game held.
    offer->OnRewarded().Add(this, [] { throw std::runtime_error("no such reward"); });
    Watch();
    ExpectHeld(false);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no such reward")));

    WaitForAds();
    TapOffer();
    // The offer is destroyed while its video plays. Nothing is left to pay, so paid stays at 1
    // from the first viewing, but the video still counts as the second one watched.
    screen->Destroy();
    EndAd("grant-reward-button");
    ExpectHeld(false);
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(Ads().AdSaveData().RewardedAdWatched, 2);
}

TEST_F(RewardedAds, AnOfferThatIsNotReadyFailsUnlessItsVideoIsWaived) {
    EXPECT_TRUE(LooksReady());
    Network::Simulate(Reachability::NotReachable);
    // The offer notices a change of network within this time, not at once.
    RunSeconds(1.1);
    EXPECT_FALSE(LooksReady());
    TapOffer();
    EXPECT_EQ(std::pair(paid, failed), std::pair(0, 1));

    // The network stays down from here on. Disabled ads pay once without a video and the bypass
    // pays once more, which makes 2 paid against the 1 failure from before.
    Ads().RewardedAdsDisabled = true;
    TapOffer();
    Ads().RewardedAdsDisabled = false;
    offer->SetBypassRV(true);
    TapOffer();
    EXPECT_TRUE(LooksReady());
    EXPECT_EQ(std::pair(paid, failed), std::pair(2, 1));
    ExpectHeld(false);
    EXPECT_EQ(Ads().AdSaveData().RewardedAdWatched, 0);
}

TEST_F(RewardedAds, AHiddenOfferFollowsTheNetworkWithoutBeingSuggested) {
    const Ref<UIView> view = screen->GetComponent<UIView>();
    view->Hide(true);
    // Throws away the suggestion made while the offer was on screen, so that the checks below see
    // what happens from the hiding on.
    TakeEvents();
    for (const Reachability reachability : {Reachability::NotReachable, Reachability::CarrierData}) {
        Network::Simulate(reachability);
        RunSeconds(1.1);
        EXPECT_EQ(offer->IsReady(), reachability == Reachability::CarrierData);
    }
    EXPECT_THAT(TakeEvents(), IsEmpty());
    // Being shown while ready is what triggers the suggestion, and it comes once.
    view->Show(true);
    EXPECT_THAT(TakeEvents(), ElementsAre("Rewarded:Suggested:gift:DEFAULT with data 0"));
}

TEST_F(RewardedAds, FirstsAndMilestonesAreReported) {
    Watch();
    std::vector<std::string> events = TakeEvents();
    // Suggestions depend on the offer being ready on screen, not on the viewing, so they are
    // dropped before the exact order is compared.
    std::erase_if(events, [](const std::string& event) { return event.starts_with("Rewarded:Suggested"); });
    EXPECT_THAT(events,
                ElementsAre("Rewarded:Triggered:gift:DEFAULT with data 0", "Rewarded:Opened:gift:DEFAULT with data 0",
                            "Rewarded:Taken:gift:DEFAULT with data 0", "Rewarded:FirstWatched:gift with data 0",
                            "Rewarded:FirstWatchedSession:gift with data 0",
                            "Rewarded:Closed:gift:DEFAULT with data 0"));

    Ads().AdSaveData().RewardedAdWatched = 3;
    // Pausing and resuming begins a new session. The session's first viewing is therefore reported
    // again, while the player's very first is not.
    Engine::Get().NotifyPause(true);
    Engine::Get().NotifyPause(false);
    Watch();
    events = TakeEvents();
    EXPECT_THAT(events, IsSupersetOf({"RV_watched_3 with data 0", "RV_watched_3",
                                      "Rewarded:FirstWatchedSession:gift with data 0"}));
    EXPECT_THAT(events, Not(Contains("Rewarded:FirstWatched:gift with data 0")));
}

TEST_F(RewardedAds, ATesterCanRetypeTheReward) {
    Dasko::Sdk::IAdReward earned;
    Sdk().Rewarded().Events().AdRewardEarned.Add(
        this, [&](const Dasko::Sdk::IAdInfo&, const Dasko::Sdk::IAdReward& reward) { earned = reward; });
    TapOffer();
    RunSeconds(0.5);
    for (const char* field : {"reward-name-field", "amount-field"}) {
        Tap(field);
        // The text is added to what each field holds. "Reward" becomes "Rewards5", while the
        // amount takes no letters, so 1 becomes 15.
        Input::TypeText("s5");
        RunFrames(2);
    }
    EndAd("grant-reward-button");
    EXPECT_EQ(earned, (Dasko::Sdk::IAdReward{"Rewards5", 15, "No_Placement"}));
}

} // namespace
