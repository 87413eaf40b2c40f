/*
 * Checks when places in the world serve a player. A shop opens its screen for one who runs through
 * its circle, but a place ignores one who was already standing there when a popup closed or a
 * fight ended, until he leaves and returns. The first test steers with a simulated finger, so
 * movement goes through the input; the second sets the position directly. Both wait for a visible
 * effect, such as an open screen, spent coins or the game state.
 */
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

    // Starts 3 units to the left of the spot and drags the finger to the right, so the player runs
    // along +X through it. The two frames let the press register before the move. The finger stays
    // down, so the caller has to release it.
    void RunPast(Vec3 spot) {
        Player().Teleport(spot - Vec3(3, 0, 0));
        Input::PressFinger(0, m_thumb);
        RunFrames(2);
        Input::MoveFinger(0, m_thumb + Vec2(100, 0));
    }
};

TEST_F(Visits, AShopOpensForAPlayerWhoRunsThroughItsCircle) {
    const std::pair<const char*, const char*> cases[] = {{"base/weapon_merchant", "NewWeaponUpgrades"},
                                                         {"base/upgrade_merchant", "UpgradeScreen"},
                                                         {"base/vip_merchant", "IAPSubsFullscreen"},
                                                         {"base/wardrobe", "Inventory"},
                                                         {"base/chest", "ChestUnlock"}};
    for (const auto& [place, screen] : cases) {
        SCOPED_TRACE(place);
        const Ref<Object> shop = Instantiate(Assets::Template(place), m_field);
        RunPast(m_field - Vec3(0, 0, 1));
        // The run ends at the screen or 3 units past the centre, having started 3 units before it.
        // The next check tells the two apart, so a shop that was merely passed fails.
        EXPECT_TRUE(RunUntil([&] { return IsVisible(screen) || Player().Position().x > m_field.x + 3; }, 3));
        EXPECT_TRUE(IsVisible(screen));
        UIViewManager::HideView(screen, true);
        Input::ReleaseFinger(0, m_thumb);
        RunFrames(2);
        shop->Destroy();
    }
}

TEST_F(Visits, WhereAPopupOrTheEndOfAFightFindsThePlayerHeHasToLeaveAndComeBack) {
    Section::Find("Z1-2")->UnlockSection();
    RunSeconds(1);
    Shortcuts::Get<WeaponManager>()->UnlockWeapon(WeaponType::SHOTGUN);
    Player().SwitchToWeapon(WeaponType::SHOTGUN, true);
    const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 100);
    const auto front = [](const Ref<Object>& plinth) { return plinth->Position() - Vec3(0, 0, 1.4f); };
    // Each check reads the effect of one place. StartZone comes last because being served there
    // puts the game into a level.
    const std::tuple<std::string, Vec3, std::function<bool()>> cases[] = {
        {"Station_Z1-3", world.FindDescendant("Station_Z1-3")->Position(),
         [] { return Section::Find("Z1-3")->CoinSpent > 0; }},
        {"WeaponMerchant", world.FindDescendant("WeaponMerchant")->Position(),
         [] { return IsVisible("NewWeaponUpgrades"); }},
        {"pedestal", front(Instantiate(Assets::Template("base/pedestal"), m_field)),
         [] { return WeaponStatPanel::IsAnyOpen(); }},
        {"tank", Instantiate(Assets::Template("base/try_tank"), m_field + Vec3(20, 0, 0))->Position(),
         [] { return PressablePoint("TakeTank").has_value(); }},
        {"StartZone", world.FindDescendant("StartZone")->Position(), [] { return State() == INGAME; }},
    };
    for (const bool isFight : {true, false}) {
        for (const auto& [name, spot, isServed] : cases) {
            SCOPED_TRACE(fmt::format("{} {}", name, isFight));
            const Vec3 aside = spot - Vec3(0, 0, 4);
            if (isFight) {
                StartLevel(5);
                Enter(VICTORY);
            } else {
                UIViewManager::ShowView("PiggyBankFullscreen");
            }
            Player().Owner().SetPosition(spot);
            RunSeconds(0.5);
            if (isFight)
                Enter(LOBBY);
            else
                Tap("Close");
            EXPECT_FALSE(RunUntil(isServed, 2));
            // A step of 0.3 must not count as leaving; only the 4 units to aside do.
            Player().Owner().SetPosition(spot - Vec3(0, 0, 0.3f));
            EXPECT_FALSE(RunUntil(isServed, 1));
            if (isFight)
                continue;
            Player().Owner().SetPosition(aside);
            RunSeconds(0.2);
            Player().Owner().SetPosition(spot);
            EXPECT_TRUE(RunUntil(isServed, 2));
            UIViewManager::HideView("NewWeaponUpgrades", true);
            Player().Owner().SetPosition(aside);
            RunSeconds(0.2);
        }
    }
}

} // namespace
