#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "economy/weapons/weapon_manager.h"
#include "screens/screen_test.h"
#include "screens/weapons/weapon_stat_panel.h"
#include "world/base/section.h"
#include "world/worlds/world_manager.h"

namespace {

class Visits : public ScreenTest {
protected:
    const Vec3 m_field{200, 0, 200};
    const Vec2 m_thumb{200, 300};

    void RunPast(Vec3 spot) {
        Player().Teleport(spot - Vec3(3, 0, 0));
        Input::PressFinger(0, m_thumb);
        RunFrames(2);
        Input::MoveFinger(0, m_thumb + Vec2(100, 0));
    }
};

TEST_F(Visits, WhatTakesTheFloorOpensOnlyForOneWhoStopsAndThenAtOnce) {
    const std::pair<const char*, const char*> cases[] = {{"base/weapon_merchant", "NewWeaponUpgrades"},
                                                         {"base/upgrade_merchant", "UpgradeScreen"},
                                                         {"base/vip_merchant", "IAPSubsFullscreen"},
                                                         {"base/wardrobe", "Inventory"},
                                                         {"base/chest", "ChestUnlock"}};
    for (const auto& [place, screen] : cases) {
        SCOPED_TRACE(place);
        const Ref<Object> shop = Instantiate(Assets::Template(place), m_field);
        const Vec3 front = m_field - Vec3(0, 0, 1);
        for (const bool lifts : {true, false}) {
            RunPast(front);
            const auto opensBefore = [&](float x) {
                EXPECT_TRUE(RunUntil([&] { return IsVisible(screen) || Player().Position().x > x; }, 3));
                return IsVisible(screen);
            };
            EXPECT_FALSE(opensBefore(front.x + 3));

            Player().Teleport(front - Vec3(3, 0, 0));
            EXPECT_FALSE(opensBefore(front.x));
            if (lifts)
                Input::ReleaseFinger(0, m_thumb);
            else
                Input::MoveFinger(0, m_thumb);
            EXPECT_TRUE(RunUntil([&] { return IsVisible(screen); }, 0.3));
            UIViewManager::HideView(screen, true);
            Input::ReleaseFinger(0, m_thumb);
            RunFrames(2);
        }
        shop->Destroy();
    }
}

TEST_F(Visits, WhomAPopupStopsOnHisWayHasNotComeToWhereHeStandsButAStepIsEnough) {
    Section::Find("Z1-2")->UnlockSection();
    RunSeconds(1);
    const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 100);
    const std::pair<const char*, std::function<bool()>> cases[] = {
        {"Station_Z1-3", [coins = Coins()] { return Coins() < coins; }},
        {"WeaponMerchant", [] { return IsVisible("NewWeaponUpgrades"); }},
        {"StartZone", [] { return State() == INGAME; }},
    };
    for (const auto& [name, isServed] : cases) {
        SCOPED_TRACE(name);
        const Vec3 spot = world.FindDescendant(name)->Position();
        RunPast(spot);
        ASSERT_TRUE(RunUntil([&] { return Player().Position().x > spot.x - 0.6f; }, 3));
        UIViewManager::ShowView("PiggyBankFullscreen");
        Input::ReleaseFinger(0, m_thumb);
        RunSeconds(0.5);
        Tap("Close");
        EXPECT_FALSE(RunUntil(isServed, 2));
        Player().Owner().SetPosition(spot - Vec3(0, 0, 0.6f));
        EXPECT_TRUE(RunUntil(isServed, 2));
        UIViewManager::HideView("NewWeaponUpgrades", true);
    }
}

TEST_F(Visits, WhoRunsPastAPedestalAsTheLevelEndsFindsNoPanelInTheLobbyUntilHeTakesAStep) {
    Shortcuts::Get<WeaponManager>()->UnlockWeapon(WeaponType::SHOTGUN);
    Player().SwitchToWeapon(WeaponType::SHOTGUN, true);
    const auto isOpen = [] { return WeaponStatPanel::IsAnyOpen() || PressablePoint("TakeTank"); };
    for (const char* place : {"base/pedestal", "base/try_tank"}) {
        SCOPED_TRACE(place);
        const Ref<Object> pedestal = Instantiate(Assets::Template(place), m_field);
        StartLevel(5);
        RunPast(m_field);
        ASSERT_TRUE(RunUntil([&] { return Player().Position().x > m_field.x - 0.9f; }, 3));
        Enter(VICTORY);
        Input::ReleaseFinger(0, m_thumb);
        RunSeconds(0.5);
        Enter(LOBBY);
        EXPECT_FALSE(RunUntil(isOpen, 2));
        Player().Owner().SetPosition(m_field - Vec3(0, 0, 0.6f));
        EXPECT_TRUE(RunUntil(isOpen, 1));
        pedestal->Destroy();
    }
}

} // namespace
