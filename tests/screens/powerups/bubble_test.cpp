#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "screens/hud/bubble_rv.h"
#include "screens/screen_test.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"
#include "world/base/section.h"

namespace {

using enum BubbleRV::RewardType;

class Bubbles : public ScreenTest {
protected:
    Bubbles() {
        Shortcuts::LevelManager().SetCurrentLevelIndex(9);
        Set(Parameters().RVBubbleCoinRewardFormula, "[level]*5+30");
    }

    static BubbleRV& Bubble() { return *Shortcuts::Get<BubbleRV>(); }
    static bool IsUp() { return IsVisible("BubbleScreen"); }
    static bool IsHeadingWhole() { return Part("TitleScreen", "Heading")->GetComponent<CanvasGroup>()->Alpha() == 1; }
    static void StepUpToBuildPanel() {
        Player().Teleport(Math::Flat(Section::Find("T1-1")->Owner().Parent()->Find("Sign")->Position()));
    }

    /// Whether it came. It is gone again afterwards.
    bool Ask(BubbleRV::RewardType type, bool force = false) {
        Bubble().TryShow(type, -1, force);
        const bool came = IsUp();
        UIViewManager::HideView("BubbleScreen", true);
        return came;
    }
};

TEST_F(Bubbles, OneComesFromItsLevelAndAfterTheCooldownSinceAnyOther) {
    Set(Parameters().RVBubbleFirstGemCooldown, 4);
    Set(Parameters().RVBubbleGemCooldown, 3);
    Set(Parameters().RVBubbleCoinCooldown, 6);
    EXPECT_FALSE(Ask(HARD_CURRENCY));
    RunSeconds(4);
    Set(Parameters().RVBubbleGemLevelRequired, 11);
    EXPECT_FALSE(Ask(HARD_CURRENCY));
    Set(Parameters().RVBubbleGemLevelRequired, 10);
    EXPECT_TRUE(Ask(HARD_CURRENCY));

    RunSeconds(4.5);
    EXPECT_FALSE(Ask(SOFT_CURRENCY));
    Shortcuts::SaveData().RVBubbleCoinWatched = Parameters().RVBubbleCoinWatchedStepOne;
    EXPECT_TRUE(Ask(SOFT_CURRENCY));

    EXPECT_TRUE(Ask(TANK, true));
    Set(Parameters().EnableRVBubble, false);
    EXPECT_FALSE(Ask(TANK, true));
}

TEST_F(Bubbles, TheLifeBubbleShowsItsAmountAndGoesWhenItIsTaken) {
    Bubble().TryShow(LIFE, 2, true);
    Bubble().TryShow(SOFT_CURRENCY, 50, true);
    RunSeconds(0.5);
    EXPECT_TRUE(Shows("+2"));
    const float coins = Coins();
    Tap("Bubble");
    RunSeconds(0.5);
    EXPECT_FALSE(IsUp());
    EXPECT_EQ(Coins(), coins);
}

TEST_F(Bubbles, AFailedVideoPaysNothingAndTheFlightGoesOn) {
    Shortcuts::Get<AdManager>()->RewardedAdsDisabled = false;
    const float coins = Coins();
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    RunSeconds(0.5);
    Dasko::Sdk::Ads::Dummy::DummyFullScreenAd::AreDetailsShown = true;
    Tap("Bubble");
    Tap("fail-to-show-button");
    EXPECT_TRUE(RunUntil([] { return !IsUp(); }, 11));
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(Shortcuts::SaveData().RVBubbleClaimedCount, 1);
}

TEST_F(Bubbles, AForcedSpecialOneShowsAndPaysTheLevelsCoinsWhateverCameBefore) {
    for (const bool isOneUp : {false, true}) {
        Bubble().TryShow(HARD_CURRENCY, 7, true);
        if (!isOneUp)
            UIViewManager::HideView("BubbleScreen", true);
        Bubble().ForceShowSpecialBubble();
        RunSeconds(0.5);
        EXPECT_TRUE(Shows("+75") && Shows("+225")) << isOneUp;
        const float coins = Coins();
        Tap("SpecialBubble");
        ASSERT_TRUE(RunUntil([] { return !IsUp(); }, 5));
        EXPECT_EQ(Coins(), coins + 225);
    }
}

TEST_F(Bubbles, ALevelThatStartsAndAFlightSendItAway) {
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    StartLevel(9);
    RunSeconds(0.5);
    EXPECT_FALSE(IsUp());
    Enter(VICTORY);
    Enter(LOBBY);
    RunSeconds(1);
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    ASSERT_TRUE(IsUp());
    Player().StartExitWorldAnimation();
    RunSeconds(0.5);
    EXPECT_FALSE(IsUp());
}

TEST_F(Bubbles, ItLiesUnderWhateverCoversTheLobbyButFliesAboveTheGunsmithsCard) {
    for (const char* cover : {"DailyMenu", "PowerupSelection", "Inventory", "WheelOfFortune", "SettingScreen"}) {
        Bubble().TryShow(SOFT_CURRENCY, -1, true);
        UIViewManager::ShowView(cover, true);
        RunSeconds(0.5);
        EXPECT_TRUE(IsUp() && !PressablePoint("Bubble")) << cover;
        UIViewManager::HideView(cover, true);
        UIViewManager::HideView("BubbleScreen", true);
    }
    // Under the card, the narrator's words are not in its way.
    UIViewManager::ShowView("Narrator", true);
    UIViewManager::ShowView("NewWeaponUpgrades", true);
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    RunSeconds(0.5);
    const auto place = [](std::string_view view, std::string_view part) {
        return RectTransform::Of(*Part(view, part)).ScreenRect();
    };
    for (int second = 0; second < 9; ++second) {
        RunSeconds(1);
        EXPECT_TRUE(PressablePoint("Bubble"));
        EXPECT_GT(place("BubbleScreen", "Bubble").min.y, place("NewWeaponUpgrades", "Window").max.y) << second;
        EXPECT_LT(place("BubbleScreen", "Bubble").max.x, place("NewWeaponUpgrades", "Close").min.x) << second;
    }
}

TEST_F(Bubbles, ItWaitsOffTheScreenWhileTheNarratorSpeaksAboveAPanelAndThenFliesAllItsWay) {
    const Vec3 away = Player().Position();
    UIViewManager::ShowView("Narrator", true);
    StepUpToBuildPanel();
    RunSeconds(1);
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    EXPECT_FALSE(RunUntil([] { return PressablePoint("Bubble") || !IsHeadingWhole(); }, 1));
    RunSeconds(10);
    Player().Teleport(away);
    RunSeconds(9);
    EXPECT_TRUE(PressablePoint("Bubble"));
}

TEST_F(Bubbles, ItRisesNoHigherThanItsPlaceAsAPanelOpensAndTheNarratorLeaves) {
    UIViewManager::ShowView("Narrator", true);
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    RunSeconds(1);
    StepUpToBuildPanel();
    UIViewManager::HideView("Narrator");
    const auto height = [] { return Part("BubbleScreen", "Bubble")->LocalPosition().y; };
    float highest = height();
    for (int frame = 0; frame < 60; ++frame) {
        RunFrames();
        highest = std::max(highest, height());
    }
    EXPECT_NEAR(highest, height(), 30);
}

TEST_F(Bubbles, TheHeadingIsBackForGoodOnceALevelSendsItAwayFromAboveAPanel) {
    const Vec3 away = Player().Position();
    StepUpToBuildPanel();
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    RunSeconds(1);
    EXPECT_FALSE(IsHeadingWhole());
    StartLevel(9);
    Enter(VICTORY);
    Enter(LOBBY);
    Player().Teleport(away);
    RunSeconds(1);
    EXPECT_TRUE(IsHeadingWhole());
    Bubble().TryShow(SOFT_CURRENCY, -1, true);
    EXPECT_FALSE(RunUntil([] { return !IsHeadingWhole(); }, 1));
}

TEST_F(Bubbles, NoneFloatsOverTheEndOfALevel) {
    for (const EGameState end : {GAMEOVER, VICTORY}) {
        StartLevel(1);
        Bubble().TryShow(BubbleRV::RewardType::SOFT_CURRENCY, -1, true);
        ASSERT_TRUE(IsUp());
        Enter(end);
        RunSeconds(1);
        EXPECT_FALSE(IsUp()) << EnumName(end);
        Enter(LOBBY);
    }
}

} // namespace
