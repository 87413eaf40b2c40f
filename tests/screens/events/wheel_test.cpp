#include "economy/rewards/unlock_rewards.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/preferences.h"
#include "engine/render/rendering.h"
#include "screens/events/events_test.h"
#include "screens/wheel/spin_wheel.h"
#include "screens/wheel/wheel_of_fortune_screen.h"
#include "ui_framework/localisation/i18n.h"

namespace {

class Wheel : public EventsTest {
protected:
    static constexpr int kFirstPrize = 10;

    static void Open() { UIViewManager::ShowView("WheelOfFortune", true); }
    static WheelOfFortuneScreen& TheScreen() { return *Shortcuts::Get<WheelOfFortuneScreen>(); }
    static void Click() { Part("WheelOfFortune", "Spin")->GetComponent<WheelOfFortuneSpinButton>()->OnClick(); }
    static std::string Holds(std::string_view id) {
        const auto reward = Shortcuts::Get<WheelOfFortuneManager>()->GetRewardForId(id).RewardBase;
        return fmt::format("{} {}", reward->GetAmount({}), reward->GetName({}, false));
    }
};

TEST_F(Wheel, ASpinPaysOnceWheneverTheGameEndsOrTheWheelIsHidden) {
    // While it turns, while the bulbs blink, and after the gems have landed.
    for (const double seconds : {1.0, 6.4, 10.0}) {
        for (const bool hides : {false, true}) {
            SCOPED_TRACE(fmt::format("after {} s, hidden: {}", seconds, hides));
            Save().WheelSpinCountTotal = 0;
            const float before = Gems();
            Open();
            Click();
            RunSeconds(seconds);
            if (hides) {
                UIViewManager::HideView("WheelOfFortune");
                RunSeconds(0.5);
                EXPECT_EQ(Gems(), before + kFirstPrize);
                EXPECT_FALSE(IsInputBlocked());
                Open();
                RunSeconds(1.5);
                EXPECT_TRUE(TheScreen().WheelReady && PressablePoint("Spin") && PressablePoint("Close"));
            }
            SaveAndCrash();
            EXPECT_EQ(Gems(), before + kFirstPrize);
        }
    }
}

TEST_F(Wheel, ATapWhileItTurnsUsesNoPassAndAsksForNoVideo) {
    Save().WheelSpinCountTotal = Save().WheelSpinCountToday = 3;
    Save().FreeWheelOfFortuneSpins = 2;
    const float before = Gems();
    Open();
    Click();
    Click();
    EXPECT_EQ(Save().FreeWheelOfFortuneSpins, 1);
    EXPECT_EQ(Save().WheelSpinCountToday, 4) << "a pass ignores the day's limit";

    Save().FreeWheelOfFortuneSpins = Save().WheelSpinCountToday = 0;
    Set(Parameters().SpinsCost, 0);
    Shortcuts::Get<AdManager>()->RewardedAdsDisabled = false;
    Click();
    RunSeconds(1);
    EXPECT_FALSE(PressablePoint("close-button"));
    EXPECT_EQ(Gems(), before);
}

TEST_F(Wheel, ThePriceStandsInTheMiddleOfItsButtonInEitherLanguage) {
    Save().WheelSpinCountTotal = 1;
    for (const char* language : {"English", "French"}) {
        Preferences::SetString(I18n::kOverrideLanguageKey, language);
        I18n::UpdateLanguage();
        Open();
        RunFrames(3);
        const Ref<Object> button = Part("WheelOfFortune", "Spin");
        Rect words{Vec2(Math::kInfinity), Vec2(-Math::kInfinity)};
        for (const Ref<Text>& text : button->GetComponentsInChildren<Text>()) {
            const Rect box = text->Rectangle().ScreenRect();
            words = {glm::min(words.min, box.min), glm::max(words.max, box.max)};
        }
        EXPECT_NEAR(words.Centre().x, RectTransform::Of(*button).ScreenRect().Centre().x, 2) << language;
    }
}

TEST_F(Wheel, TheWorldIsLeftOutWhileItTurns) {
    Open();
    RunSeconds(1);
    Click();
    RunSeconds(1);
    Rendering::DrawFrame();
    EXPECT_FALSE(Rendering::Statistics().drewWorld);
}

TEST_F(Wheel, APlayerWhoIsShortOfGemsIsOfferedSome) {
    Save().WheelSpinCountTotal = 1;
    Set(Parameters().SpinsCost, static_cast<int>(Gems()) + 1);
    Open();
    Tap("Spin");
    EXPECT_TRUE(IsVisible("GemsRVPopup"));
    EXPECT_EQ(Save().WheelSpinCountTotal, 1);
}

TEST_F(Wheel, WhatWasGotElsewhereGivesWayToTheNextPrizeAndThenToCoins) {
    const auto& settings = *Shortcuts::Get<WheelOfFortuneSettings>();
    settings.SkinRewards.front().RewardBase->Claim({}, nullptr);
    RewardWeapon(WeaponType::UZI).Claim({}, nullptr);
    Open();
    EXPECT_TRUE(Shows(settings.SkinRewards.at(1).RewardBase->DisplayName({})));
    EXPECT_TRUE(Shows(settings.WeaponRewards.front().RewardBase->DisplayName({})));

    UIViewManager::HideView("WheelOfFortune", true);
    for (const auto& skin : settings.SkinRewards)
        skin.RewardBase->Claim({}, nullptr);
    Open();
    EXPECT_THAT(Holds("Skin_1"), testing::EndsWith("COINS"));
}

TEST_F(Wheel, ParametersSetThePrizesAndBadOnesAreSurvived) {
    RestartWith(R"("WofBestReward": "dynamite", "WofGemsReward": "7_x_9_11")");
    EXPECT_EQ(Holds("Weapon_1"), "1 DESERT EAGLE");
    EXPECT_EQ(Holds("Gem_1") + Holds("Gem_2") + Holds("Gem_3") + Holds("Other"), "7 GEMS10 GEMS9 GEMS9 GEMS");

    for (const std::string noWeapon : {"laserturret", "spoon"}) {
        RestartWith(R"("BestRewardSpin": "1_x_2", "WofBestReward": ")" + noWeapon + '"');
        EXPECT_EQ(Holds("Weapon_1"), "1 SHOTGUN");
        EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Wheel of Fortune Cannot Parse String")));
    }
    Open();
    Click();
    UIViewManager::HideView("WheelOfFortune", true);
    EXPECT_TRUE(Save().AllWeaponData[WeaponType::SHOTGUN].Unlocked);
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Could not parse best rewards list: ")));
}

} // namespace
