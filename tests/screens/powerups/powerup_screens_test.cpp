#include "combat/player/player_controller.h"
#include "combat/powerups/powerup.h"
#include "combat/powerups/powerups_manager.h"
#include "combat/zombies/crowd_controller.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "engine/base/time.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/powerups/powerup_buttons.h"
#include "screens/powerups/powerup_carousel.h"
#include "screens/powerups/powerup_selection.h"
#include "screens/screen_test.h"
#include "services/ads/rewarded_ad_button.h"

namespace {

constexpr std::string_view kChoice = PowerupsManager::kSelectionView;

class PowerupScreens : public ScreenTest {
protected:
    PowerupScreens() {
        Set(Parameters().PowerupsEnabled, true);
        Set(Parameters().SlotCosts, "0_1_10");
    }

    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static Ref<Object> Card(int slot) { return Part(kChoice, "Slots")->Child(slot)->Child(0); }
    static Ref<Object> Hud(std::string_view name) { return Part("IngameScreen", name); }

    void OpenChoice() {
        if (State() != LOBBY)
            Enter(LOBBY);
        RunSeconds(0.5);
        StartLevel(5);
        RunSeconds(0.6);
        ASSERT_TRUE(IsVisible(kChoice));
    }

    void Choose(PowerupType type) {
        OpenChoice();
        PowerupsManager& powerups = *Shortcuts::Get<PowerupsManager>();
        powerups.SelectPowerup(powerups.GetPowerup(type));
        Shortcuts::Get<CrowdController>()->RegisterZombie(
            CrowdController::SpawnZombieObject(EZombieType::NORMAL, {3, 0, 2}), nullptr, EZombieType::NORMAL, 0);
        RunSeconds(0.6);
    }
};

TEST_F(PowerupScreens, ACardCostsWhatItsSlotSaysUnlessThereIsAPass) {
    const struct {
        int slot, passes;
        bool allFree;
        int gems, videos, passesLeft;
    } kCases[] = {{0, 0, false, 0, 0, 0},
                  {1, 0, false, 0, 1, 0},
                  {2, 0, false, 10, 0, 0},
                  {2, 2, false, 0, 0, 1},
                  {2, 0, true, 0, 0, 0}};
    for (const auto& row : kCases) {
        Save().FreePowerups = row.passes;
        Save().IsPowerupFree = row.allFree;
        Save().PowerupRvWatched = 0;
        OpenChoice();
        const float gems = Gems();
        const std::string card = Card(row.slot)->Name();
        Tap(card);
        ASSERT_TRUE(Player().IsPowerupSelected());
        EXPECT_EQ(card, fmt::format("Card_{}", EnumName(Player().CurrentPowerup()->PowerupType)));
        EXPECT_EQ(gems - Gems(), row.gems);
        EXPECT_EQ(Save().PowerupRvWatched, row.videos);
        EXPECT_EQ(Save().FreePowerups, row.passesLeft);
    }
}

TEST_F(PowerupScreens, ACardThatIsTooDearIsRefusedAndOneWithoutAPriceIsGiven) {
    Set(Parameters().SlotCosts, "0_999999");
    OpenChoice();
    EXPECT_FALSE(TakeErrors().empty());
    EXPECT_NE(Card(1)->Find("Price/Plain/Gems")->GetComponent<Text>()->GetColor(), Color::White());
    Tap(Card(1)->Name());
    EXPECT_FALSE(Player().IsPowerupSelected());
    Tap(Card(2)->Name());
    EXPECT_TRUE(Player().IsPowerupSelected());
}

TEST_F(PowerupScreens, ASecondTapCostsNothingAndChoosesNothing) {
    OpenChoice();
    const float gems = Gems();
    Tap(Card(0)->Name());
    const Ref<Powerup> chosen = Player().CurrentPowerup();
    // As a finger does that was already down when the view began to go.
    for (const Ref<Object>& button : {Card(1), Card(2), Part(kChoice, "NoThanks")})
        button->GetComponent<Button>()->OnClick();
    EXPECT_EQ(Player().CurrentPowerup(), chosen);
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(Save().PowerupRvWatched, 0);
}

TEST_F(PowerupScreens, ASecondTapOnStartDecidesNothing) {
    RunSeconds(1);
    const Vec2 start = PressablePoint("Start").value();
    const float halfHeight = Part("StartButton", "Start")->TransformPoint({0, 100, 0}).y - start.y;
    OpenChoice();
    for (const float height : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f})
        Touch(start + Vec2(0, height * halfHeight));
    EXPECT_FALSE(Player().IsPowerupSelected());
}

TEST_F(PowerupScreens, LeavingTheLevelTakesTheChoiceAndItsPauseAway) {
    OpenChoice();
    Enter(LOBBY);
    RunSeconds(0.5);
    EXPECT_FALSE(IsVisible(kChoice));
    EXPECT_TRUE(IsVisible("RightPanel"));
    EXPECT_EQ(Time::Scale(), 1);
}

TEST_F(PowerupScreens, TheCarouselStopsWithItsWinnerUnderThePin) {
    Set(Parameters().PowerUpCarouselRv, true);
    for (int spin = 1; spin <= 2; ++spin) {
        OpenChoice();
        const Ref<Object> pin = Part(kChoice, "Pin");
        const auto pinAngle = [&] { return std::remainder(pin->LocalEulerAngles().z, 360.0f); };
        EXPECT_TRUE(RunUntil([&] { return pinAngle() > 20; }, 4)) << "the drift flicks the pin";
        Tap("Spin");
        Part(kChoice, "Carousel")->GetComponent<PowerupCarousel>()->UseCarousel();
        float mostAngle = 0;
        ASSERT_TRUE(RunUntil(
            [&] {
                mostAngle = std::max(mostAngle, pinAngle());
                return Part(kChoice, "Confetti")->IsActive();
            },
            7.5));
        EXPECT_NEAR(mostAngle, 45, 0.01f);
        RunFrames(2);
        Ref<Powerup> underPin;
        for (const auto& item : Part(kChoice, "Items")->GetComponentsInChildren<PowerupCarouselItem>()) {
            if (std::abs(item->Position().x - pin->Position().x) < 2)
                underPin = item->Powerup;
        }
        ASSERT_TRUE(RunUntil([] { return Player().IsPowerupSelected(); }, 3));
        EXPECT_EQ(Player().CurrentPowerup(), underPin);
        EXPECT_EQ(Save().PowerupRvWatched, spin);
    }
}

TEST_F(PowerupScreens, ATimerThatALevelLeavesRunningDoesNotGreyTheNextPowerup) {
    Set(Parameters().FuryDuration, 3);
    const Ref<Image> button = Hud("Powerup")->GetComponent<Image>();
    Choose(PowerupType::FURY);
    Tap("Powerup");
    RunSeconds(1.5);
    EXPECT_NEAR(Hud("Powerup")->FindDescendant("Fill")->GetComponent<Image>()->FillAmount(), 0.5f, 0.05f);

    Choose(PowerupType::SHIELD);
    RunSeconds(2);
    EXPECT_EQ(button->Alpha(), 1);
    Tap("Powerup");
    EXPECT_TRUE(Player().IsShielded());
    EXPECT_EQ(button->Alpha(), 0.5f);
}

TEST_F(PowerupScreens, ARevivedPlayerFindsTheRingOfHisFuryGone) {
    Choose(PowerupType::FURY);
    Tap("Powerup");
    RunSeconds(1);
    Player().Die(EZombieType::NORMAL, 0);
    Tap("Revive");
    ASSERT_TRUE(RunUntil([] { return State() == INGAME; }, 3));
    RunSeconds(0.5);
    EXPECT_EQ(Player().GetFireRate(), 1);
    EXPECT_FALSE(Hud("Powerup")->FindDescendant("Fill")->IsActive());
    EXPECT_EQ(Hud("Powerup")->GetComponent<Image>()->Alpha(), 0.5f);
}

TEST_F(PowerupScreens, ARevivedPlayerStillHasTheUnusedPowerup) {
    Choose(PowerupType::SHIELD);
    Player().Die(EZombieType::NORMAL, 0);
    Tap("Revive");
    ASSERT_TRUE(RunUntil([] { return State() == INGAME; }, 3));
    Tap("Powerup");
    EXPECT_TRUE(Player().IsShielded());
}

TEST_F(PowerupScreens, ThePanicButtonAsksForNoVideoOnceItIsSpent) {
    int videos = 0;
    Hud("Panic")->GetComponent<RewardedAdButton>()->OnRVTriggered = {this, [&] { ++videos; }};
    StartLevel(1);
    PlayerController::EnablePanicButton();
    Hud("Panic")->GetComponent<UIButton>()->SetClickCooldownDuration(0);
    RunSeconds(0.6);

    PowerupsManager& powerups = *Shortcuts::Get<PowerupsManager>();
    powerups.HidePanicButtonInfiniteMode();
    RunSeconds(0.6);
    EXPECT_FALSE(PressablePoint("Panic"));
    powerups.ShowPanicButtonInfiniteMode();
    RunSeconds(0.6);

    Tap("Panic");
    Hud("Panic")->GetComponent<Button>()->Press();
    EXPECT_EQ(videos, 1);
    powerups.ShowPanicButtonInfiniteMode();
    RunSeconds(0.6);
    EXPECT_FALSE(PressablePoint("Panic"));
}

TEST_F(PowerupScreens, TheTankButtonComesBackAfterARideAndGoesWithTheSubscription) {
    StartLevel(1);
    RunSeconds(0.6);
    Tap("Tank");
    RunSeconds(0.6);
    EXPECT_FALSE(PressablePoint("Tank"));
    Player().DisableTank();
    RunSeconds(1);
    EXPECT_TRUE(Hud("Watch")->IsActive());
    EXPECT_TRUE(PressablePoint("Tank"));
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    RunSeconds(0.6);
    EXPECT_FALSE(PressablePoint("Tank"));
}

TEST_F(PowerupScreens, AButtonThatIsThereDoesNotGrowAgain) {
    StartLevel(1);
    PlayerController::EnablePanicButton();
    Player().EquipTank(false);
    RunSeconds(0.6);
    ASSERT_TRUE(PressablePoint("Tank") && PressablePoint("Panic"));
    // A tank that the button did not call leaves, and a player who has recovered is wounded.
    Player().DisableTank();
    EXPECT_FALSE(RunUntil([] { return Hud("TankHolder")->LocalScale().x < 1; }, 1));
    PlayerController::EnablePanicButton();
    EXPECT_FALSE(RunUntil([] { return Hud("PanicHolder")->LocalScale().x < 1; }, 1));
}

} // namespace
