#include "combat/weapons/weapon_base.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "engine/render/material.h"
#include "engine/render/model_renderer.h"
#include "screens/weapons/gold_gun_animation.h"
#include "screens/weapons/swipe.h"
#include "screens/weapons/weapon_display.h"
#include "screens/weapons/weapon_screen_test.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/widgets/input_blocker.h"

namespace {

class MerchantScreen : public WeaponScreenTest {
protected:
    static Object& CardOf(WeaponType type) { return *Part(kScreen, fmt::format("Card_{}", EnumName(type))); }

    static int Lit(std::string_view prefix, int count) {
        int lit = 0;
        for (int n = 1; n <= count; ++n) {
            const Ref<Object> part = CardOf(RIFLE).FindDescendant(fmt::format("{}{}", prefix, n));
            lit += part->GetComponent<Image>()->GetSprite().color.r > 0.9f;
        }
        return lit;
    }

    void DragCards(float units) {
        const Vec2 start = Vec2(Screen::Size()) / 2.0f;
        const float pixels = units * UIViewManager::GetView(kScreen)->GetCanvas().ScaleFactor();
        Input::PressFinger(0, start);
        for (int step = 0; step <= 20; ++step) {
            RunFrames(1);
            Input::MoveFinger(0, start + Vec2(pixels * static_cast<float>(step) / 20, 0));
        }
        RunFrames(3);
        Input::ReleaseFinger(0, start + Vec2(pixels, 0));
        Wait(1.5f);
    }
};

TEST(SwipeInsets, FollowTheScreensShape) {
    for (const auto& [screen, left, right] :
         {std::tuple(Vec2(1125, 2436), 200, 155), {Vec2(1080, 1920), 312, 259}, {Vec2(1080, 2400), 187, 143}}) {
        EXPECT_EQ(Swipe::InsetsFor(screen).left, left);
        EXPECT_EQ(Swipe::InsetsFor(screen).right, right);
    }
}

TEST_F(MerchantScreen, AShotOfSeveralPelletsOrRocketsSaysHowMany) {
    Open();
    for (const auto& [type, name] :
         {std::pair(RIFLE, "DAMAGE"), {SHOTGUN, "5 PELLETS OF"}, {QUAD_ROCKET_LAUNCHER, "4 ROCKETS OF"}})
        EXPECT_EQ(CardOf(type).FindDescendant("Damage")->Find("Label")->GetComponent<Text>()->GetText(), name);
}

TEST_F(MerchantScreen, DealsCardsByRarityWithoutHiddenOrLockedPremiumWeapons) {
    Weapons().UnlockWeapon(LIGHT_SABER);
    Open();
    std::vector<WeaponType> types;
    for (const Ref<WeaponCard>& card : Cards())
        types.push_back(card->Type());
    EXPECT_THAT(std::vector(types.begin(), types.begin() + 4), testing::ElementsAre(RIFLE, SHOTGUN, UZI, DESERT_EAGLE));
    EXPECT_EQ(types.back(), BANANA);
    EXPECT_THAT(types, testing::Contains(LIGHT_SABER));
    EXPECT_THAT(types, testing::Not(testing::Contains(testing::AnyOf(DYNAMITE, THUNDER_HAMMER))));
    EXPECT_EQ(Part(kScreen, "Dots")->ChildCount(), std::ssize(types));
}

TEST_F(MerchantScreen, OpeningNeitherEquipsTheFirstCardNorSpendsTheDealOnIt) {
    Weapons().UnlockWeapon(KATANA);
    Player().RequestSwitch(KATANA);
    Merchant().ActiveMerchentSuggestionData = {MerchentState::UPGRADE_OFFER, KATANA};
    int switches = 0;
    Player().OnSwitchWeapon.Add(this, [&](WeaponType, WeaponType) { ++switches; });
    Open();
    EXPECT_EQ(switches, 0);
    EXPECT_EQ(Focused(), KATANA);
    EXPECT_TRUE(Shows("UPGRADE x2"));
    Tap("Try");
    EXPECT_EQ(Record(KATANA).Level, 2);
    EXPECT_TRUE(Shows("FREE"));

    // A premium weapon on trial has no card at all.
    Trial().StartTrial(THUNDER_HAMMER, 2);
    Open();
    EXPECT_EQ(Focused(), KATANA);
    EXPECT_EQ(Save().CurrentWeapon, THUNDER_HAMMER);

    // The card in the middle can be taken where it is, and then wears its tick.
    Tap("Take");
    EXPECT_EQ(Save().CurrentWeapon, KATANA);
    EXPECT_FALSE(PressablePoint("Take"));
    EXPECT_TRUE(CardOf(KATANA).FindDescendant("Equipped")->IsActive());
}

TEST_F(MerchantScreen, ItsFirstOpeningSellsToWhoeverHoldsAPremiumWeaponOnTrial) {
    SetWallet(1000, 0);
    Trial().StartTrial(THUNDER_HAMMER, 2);
    Open();
    Tap("Upgrade");
    EXPECT_EQ(Record(RIFLE).Level, 1);
    EXPECT_LT(Coins(), 1000);
    Wait(1);
    Tap("Try");
    EXPECT_EQ(Record(RIFLE).Level, 2);
}

TEST_F(MerchantScreen, CardsSnapToTheMiddleAndOnlyOwnedOnesAreEquipped) {
    Weapons().UnlockWeapon(UZI);
    UIViewManager::ShowView(kScreen);
    RunFrames(2);
    EXPECT_EQ(Focused(), RIFLE) << "the buttons come in with its offer";
    Open();
    Tap("Previous");
    DragCards(-250);
    EXPECT_EQ(Focused(), RIFLE);
    DragCards(-480);
    EXPECT_EQ(Focused(), SHOTGUN);
    EXPECT_EQ(Save().CurrentWeapon, RIFLE);
    Tap("Next");
    Wait(2);
    EXPECT_EQ(Save().CurrentWeapon, UZI);
    const Rect card = RectTransform::Of(CardOf(UZI)).ScreenRect();
    EXPECT_NEAR((card.min.x + card.max.x) / 2, Screen::Width() / 2.0, 1);

    for (std::size_t tap = 0; tap < Cards().size() + 2; ++tap)
        Tap("Next");
    EXPECT_EQ(Focused(), Cards().back()->Type());
}

TEST_F(MerchantScreen, StarsNodesAndPictureFollowTheLevel) {
    for (const auto& [level, stars, nodes, key] : {std::tuple(0, 0, 0, "default"),
                                                   {4, 0, 4, "default"},
                                                   {5, 1, 0, "level2"},
                                                   {14, 2, 4, "level3"},
                                                   {15, 3, 4, "level3"}}) {
        Record(RIFLE).Level = level;
        Open();
        EXPECT_EQ(Lit("Star", 3), stars) << level;
        EXPECT_EQ(Lit("Node", 4), nodes) << level;
        EXPECT_EQ(WeaponDisplay::PictureKey(level), key);
    }
}

TEST_F(MerchantScreen, AMultipleUpgradeStopsAtTheTopLevel) {
    Record(RIFLE).Level = 14;
    Merchant().ActiveMerchentSuggestionData = {MerchentState::UPGRADE_OFFER, RIFLE};
    Open();
    Tap("Try");
    EXPECT_EQ(Record(RIFLE).Level, 15);
    EXPECT_FALSE(PressablePoint("Try"));
    EXPECT_TRUE(Shows("PAINT GOLD"));
}

TEST_F(MerchantScreen, AQuickFingerOnTheLastUpgradePaysForNoGoldPaint) {
    Record(RIFLE).Level = 14;
    SetWallet(1000, 1000);
    Open();
    // Alone, the button for gold paint moves to the middle.
    const Vec2 finger = *PressablePoint("Upgrade") + Vec2(40, 0);
    for (int tap = 0; tap < 3; ++tap)
        Touch(finger);
    EXPECT_EQ(Record(RIFLE).Level, 15);
    EXPECT_FALSE(Record(RIFLE).IsGolden);
    Wait(1);
    Touch(finger);
    EXPECT_TRUE(Record(RIFLE).IsGolden);
}

TEST_F(MerchantScreen, GatedUpgradesAreForAVideoOnly) {
    SetWallet(1000, 0);
    Set(Parameters().RevampedRVGateOnFifth, true);
    Record(RIFLE).Level = 3;
    Open();
    Tap("Upgrade");
    EXPECT_FALSE(PressablePoint("Upgrade"));
    EXPECT_TRUE(Shows("UPGRADE"));
    Tap("Try");
    EXPECT_EQ(Record(RIFLE).Level, 5);

    Set(Parameters().RevampedRVGateProbability, 1);
    Tap("Upgrade");
    EXPECT_EQ(Record(RIFLE).Level, 6);
    EXPECT_FALSE(PressablePoint("Upgrade"));
    EXPECT_EQ(Coins(), 1000 - 25 - 45);
}

TEST_F(MerchantScreen, DealsOpenOnTheirWeaponAndAreUsedOnce) {
    Merchant().ActiveMerchentSuggestionData = {MerchentState::BUY_OFFER, SHOTGUN};
    Open();
    const Ref<Object> glow = Part(kScreen, "Upgrade")->Find("Glow");
    EXPECT_EQ(Focused(), SHOTGUN);
    EXPECT_TRUE(glow->IsActive());
    Tap("Next");
    EXPECT_FALSE(glow->IsActive());

    UIViewManager::HideView(kScreen, true);
    Set(Parameters().WeaponTrialDealAmount, 4);
    Merchant().ActiveMerchentSuggestionData = {MerchentState::TRIAL_OFFER, KATANA};
    Open();
    Tap("Try");
    EXPECT_EQ(Save().CurrentWeapon, KATANA);
    EXPECT_EQ(Trial().RemainingGames, 4);
    EXPECT_TRUE(Shows("ON LOAN"));
    Tap("Next");
    EXPECT_FALSE(PressablePoint("Try")) << "one trial at a time";

    SetWallet(0, 1000);
    Tap("Previous");
    Tap("Upgrade");
    EXPECT_TRUE(Record(KATANA).Unlocked);
    EXPECT_EQ(Trial().RemainingGames, 0);
    EXPECT_EQ(Save().LastEquippedUnlockedWeapon, KATANA);
}

TEST_F(MerchantScreen, ATutorialUpgradeThatIsTooDearStillLeadsOut) {
    Save().FirstWeaponUpgraded = false;
    SetWallet(0, 0);
    Open();
    EXPECT_FALSE(Part(kScreen, "Next")->IsActive());
    EXPECT_TRUE(Player().HasPreventMove());
    Tap("Upgrade");
    Wait(2);
    EXPECT_TRUE(Save().FirstWeaponUpgraded);
    EXPECT_EQ(Record(RIFLE).Level, 0);

    // First the offer of coins, then the screen.
    Tap("Close");
    Wait(1);
    EXPECT_TRUE(IsVisible(kScreen));
    EXPECT_TRUE(Shortcuts::Get<FTUEHighlight>()->IsVisible());
    Tap("Close");
    Wait(1);
    EXPECT_TRUE(Save().FirstTimeWeaponUIClosed);
    EXPECT_FALSE(Player().HasPreventMove());
}

TEST_F(MerchantScreen, TheShortTutorialShowsOneCardAndEndsWithItsUpgrade) {
    Save().FirstWeaponUpgraded = false;
    Set(Parameters().RevampedLightOnBoarding, true);
    SetWallet(100, 0);
    Open();
    EXPECT_EQ(CardOf(RIFLE).GetComponent<CanvasGroup>()->Alpha(), 1);
    EXPECT_EQ(CardOf(SHOTGUN).GetComponent<CanvasGroup>()->Alpha(), 0);
    EXPECT_FALSE(Part(kScreen, "Try")->IsActive());
    Tap("Upgrade");
    EXPECT_EQ(Record(RIFLE).Level, 1);
    EXPECT_TRUE(Save().FirstTimeWeaponUIClosed);
}

TEST_F(MerchantScreen, ClosedFromOutsideAtAnyMomentItLeavesNothingBlocking) {
    Save().FirstWeaponUpgraded = false;
    for (const float seconds : {0.1f, 0.7f, 1.5f}) {
        UIViewManager::ShowView(kScreen);
        Wait(seconds);
        UIViewManager::HideView(kScreen);
        Wait(1);
        EXPECT_FALSE(Shortcuts::Get<InputBlocker>()->IsInputBlocked()) << seconds;
        EXPECT_FALSE(Shortcuts::Get<FTUEHighlight>()->IsVisible()) << seconds;
        EXPECT_FALSE(Player().HasPreventMove()) << seconds;
    }
}

TEST_F(MerchantScreen, EachGoldenRevealWhitensOneModelAndThenShowsItInGold) {
    for (const WeaponType type : {RIFLE, KATANA}) {
        GoldGunAnimation::Present(type, kScreen);
        Wait(2.5f);
        const Ref<Object> spawn = Part("GoldGunUpgradeScreen", "Spawn");
        EXPECT_GT(spawn->GetComponentInChildren<ModelRenderer>()->GetMaterial()->GetFloat("_ReplacePercent"), 0.5f);
        EXPECT_FALSE(PressablePoint("Claim"));
        Wait(2);
        EXPECT_EQ(spawn->ChildCount(), 1);
        EXPECT_EQ(spawn->GetComponentInChildren<ModelRenderer>()->GetMaterial()->GetColor("_Recolor"),
                  Weapons().GoldenWeaponMaterial()->GetColor("_Recolor"));
        Tap("Claim");
        EXPECT_TRUE(IsVisible(kScreen));
        EXPECT_EQ(UIViewManager::GetView(kScreen)->GetCanvasGroup()->Alpha(), 1) << "the lobby shows through";
        EXPECT_FALSE(PressablePoint("Upgrade")) << "a second tap buys";
        ASSERT_TRUE(RunUntil([] { return CardOf(RIFLE).GetComponent<CanvasGroup>()->Alpha() == 1; }, 1));
        EXPECT_TRUE(IsVisible("GoldGunUpgradeScreen")) << "the page was empty";
    }
    EXPECT_EQ(Weapons().WeaponMaterial()->GetFloat("_ReplacePercent"), 0);
}

TEST_F(MerchantScreen, ShownStatsAgreeWithTheFightAtBothEnds) {
    for (const auto& [type, weapon] : Weapons().Weapons) {
        if (weapon->HideInInventory())
            continue;
        for (const int level : {0, WeaponManager::kMaxLevel}) {
            EXPECT_NEAR(weapon->GetDamageForLevel(level) / weapon->GetUpgradeDamage(level), 1, 0.03) << EnumName(type);
            EXPECT_NEAR(weapon->GetFireRateForLevel(level) / weapon->GetUpgradeFireRate(level), 1, 0.03)
                << EnumName(type);
        }
    }
}

} // namespace
