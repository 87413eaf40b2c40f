#include "combat/player/player_controller.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "engine/platform/network.h"
#include "engine/scene/scene.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "screens/popups/popup_manager.h"
#include "screens/popups/popup_test.h"
#include "screens/popups/reminders.h"
#include "screens/shop/pack_offers.h"
#include "services/rating/rating_manager.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "world/level/start_level_trigger.h"

namespace {

constexpr const char* kGift = R"({"item_rewards": [{"item_type": "gem", "item_amount": 7}]})";

/// Notes the survey's analytics events while it lives.
class SurveyEvents : public ResourceEvents {
public:
    std::vector<std::string> names;

private:
    void TrackDesignEvent(const std::string& name) override {
        if (name.starts_with("Survey:"))
            names.push_back(name);
    }
    void TrackDesignEvent(const std::string&, float) override {}
};

class Scheduler : public PopupTest {
protected:
    Scheduler() {
        Set(Parameters().RatingPopupEnabled, true);
        Set(Parameters().SurveyPopupEnabled, true);
    }

    static PopupManager& Popups() { return *Shortcuts::Get<PopupManager>(); }
    static void MarkRated() { Shortcuts::Get<RatingManager>()->TryNativeRateGame(nullptr); }

    static std::string Due(int levelIndex) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        const PopupManager::PopupSettings* popup = Popups().GetBestSuitedPopup();
        return popup ? popup->UniqueId : "";
    }

    static void Pass(double minutes) { Calendar::Advance(TimeSpan::FromMinutes(minutes)); }
};

TEST_F(Scheduler, PicksTheHighestPriorityThatItsSwitchLevelAndRuleAllow) {
    Save().ShownWheelOfFortune = true;
    EXPECT_EQ(Due(4), "");
    EXPECT_EQ(Due(5), "rate_game");
    EXPECT_EQ(Due(19), "survey");
    HoldNothing();
    EXPECT_EQ(Due(10), "rate_game") << "the packs wait out their first cooldown";
    Pass(2);
    EXPECT_EQ(Due(10), "starter_pack_popup");
    Pass(48 * 60);
    EXPECT_EQ(Due(10), "vip_popup");
    Network::Simulate(Reachability::NotReachable);
    RunSeconds(1.5);
    EXPECT_EQ(Due(10), "network_reminder");
    Save().NetworkReminderClaimCount = Parameters().NetworkReminderMaxClaim;
    Set(Parameters().VIPPopupEnabled, false);
    MarkRated();
    EXPECT_EQ(Due(10), "");
}

TEST_F(Scheduler, APopupThatWasShownWaitsItsCooldown) {
    Save().ShownWheelOfFortune = true;
    MarkRated();
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    Set(Parameters().VIPPopupCooldownMinutes, 60);
    Save().SegmentationTreatment.VipPopupCoolDown = 60;
    Pass(2);
    ASSERT_EQ(Due(10), "vip_popup");
    Popups().ShowPopup(Popups().GetBestSuitedPopup());
    EXPECT_EQ(UnlockVipButton::FullscreenOrigin, EFullscreenOrigin::POPUP);
    EXPECT_EQ(Save().PopupData.at("vip_popup").AppearanceCount, 1);
    Pass(59.9);
    EXPECT_EQ(Due(10), "");
    Pass(0.1001);
    EXPECT_EQ(Due(10), "vip_popup");
}

TEST_F(Scheduler, OnlyAVictoryBringsAPopupAndClosingItRunsTheChain) {
    Play(5);
    Enter(GAMEOVER);
    Shortcuts::LevelManager().SetCurrentLevelIndex(5);
    Enter(LOBBY);
    EXPECT_FALSE(IsVisible("RateScreen"));

    Win(6);
    EXPECT_FALSE(IsVisible("RateScreen") || IsGaugeUp()) << "this lobby is the missions'";

    Win();
    EXPECT_TRUE(IsVisible("RateScreen"));
    EXPECT_FALSE(IsGaugeUp());
    RunSeconds(0.5);
    TapAndWait("NoThanks");
    EXPECT_FALSE(IsVisible("RateScreen"));
    EXPECT_TRUE(IsGaugeUp());
}

TEST_F(Scheduler, TheGaugeComesOnceAndOnlyAfterAVictory) {
    MarkRated();
    Save().ShownWheelOfFortune = true;
    DynamicPopupManager& chain = *Shortcuts::Get<DynamicPopupManager>();
    Win();
    ASSERT_TRUE(IsGaugeUp());
    UIViewManager::HideView("RVCoins", true);
    chain.ShowEndOfLevelScreen();
    EXPECT_FALSE(IsGaugeUp());

    // Also when a victory's gauge was never asked for.
    Deliver("rewarded_video_popup", kGift);
    Win();
    RunSeconds(2.5);
    Tap("Claim");
    AwaitFlyIn();
    Play(kQuietLevel);
    Enter(GAMEOVER);
    Enter(LOBBY);
    chain.ShowEndOfLevelScreen();
    EXPECT_FALSE(IsGaugeUp());
}

TEST_F(Scheduler, ThePiggyBankAndTheGuidesWaitForALobbyOfTheirOwn) {
    Save().ShownWheelOfFortune = true;
    PiggyBankManager& bank = *Shortcuts::Get<PiggyBankManager>();
    bank.AddGemsInPiggyBank(bank.GetMaxGemsStorage());
    Save().FirstInventoryFTUE = Save().MissionFTUEShown = false;
    for (const auto& mission : Save().ActiveMissions)
        mission->Progress = 1000;
    const auto isGuiding = [] { return Shortcuts::Get<FTUEHighlight>()->IsVisible(); };

    // First the rating request, then an event that is still to open.
    for (const char* screen : {"RateScreen", "AdaptiveRvPopup"}) {
        SCOPED_TRACE(screen);
        Win(screen[0] == 'R' ? 7 : 9);
        RunSeconds(0.3);
        bank.ShowPiggyBankScreen();
        RunFrames();
        EXPECT_FALSE(IsVisible("PiggyBankFullscreen"));
        EXPECT_FALSE(Save().PiggyBankScreenShownForCurrentLevel || Save().FirstTimePiggyBankScreenShown);
        EXPECT_FALSE(RunUntil(isGuiding, 2.5));
        ASSERT_TRUE(IsVisible(screen));
        Tap("NoThanks");
        EXPECT_FALSE(RunUntil(isGuiding, 2.5));
    }
    Win();
    EXPECT_TRUE(IsVisible("PiggyBankFullscreen"));
    UIViewManager::HideView("PiggyBankFullscreen", true);
    EXPECT_FALSE(RunUntil(isGuiding, 2.5));
    Win();
    EXPECT_TRUE(RunUntil(isGuiding, 5));
}

TEST_F(Scheduler, TheStartZoneWaitsForTheChainAndItsScreen) {
    MarkRated();
    Save().ShownWheelOfFortune = true;
    Win(9);
    RunSeconds(0.5);
    Player().Owner().SetPosition(Scenes::FindAll<StartLevelTrigger>().at(0)->Position());
    RunSeconds(3.5);
    ASSERT_EQ(State(), LOBBY);
    Tap("NoThanks");
    EXPECT_FALSE(RunUntil([] { return State() == INGAME; }, 2));
    Player().Owner().SetPosition(Vec3(0));
    RunSeconds(0.5);
    Player().Owner().SetPosition(Scenes::FindAll<StartLevelTrigger>().at(0)->Position());
    EXPECT_TRUE(RunUntil([] { return State() == INGAME; }, 2));
}

TEST_F(Scheduler, EachAnswerOfTheSurveyIsReportedUnderItsName) {
    SurveyEvents reported;
    for (int answer = 1; answer <= 3; ++answer) {
        Open("SurveyScreen");
        for (int question = 0; question < 2; ++question)
            TapAndWait(fmt::format("Answer{}", answer));
    }
    EXPECT_THAT(reported.names,
                testing::ElementsAre("Survey:Question1:BaseBuilding", "Survey:Question2:BaseElements",
                                     "Survey:Question1:Exploring", "Survey:Question2:GameModes",
                                     "Survey:Question1:CharacterUpgrade", "Survey:Question2:HeroesSkill"));
}

TEST(NetworkReminderShares, ComeCloseToTheTotal) {
    EXPECT_EQ(NetworkReminder::Shares(30), (std::array{5, 7, 18}));
    EXPECT_EQ(NetworkReminder::Shares(31), (std::array{5, 7, 18}));
    EXPECT_EQ(NetworkReminder::Shares(10), (std::array{1, 2, 6}));
}

} // namespace
