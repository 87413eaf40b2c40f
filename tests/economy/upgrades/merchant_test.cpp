/*
 * Drives merchants through real game states and checks when their screen opens, when their stall
 * sinks out of sight and which markers they show. The tests place a merchant at a fixed spot, move
 * the player in and out of it, and switch between lobby, level and end states. Opening hangs on
 * the player's arrival and not on his mere presence, so several tests make him leave and come
 * back. Effects show only after simulated time, which the helpers let pass.
 */
#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/zombies/crowd_controller.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/animation/animator.h"
#include "screens/screen_test.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"

namespace {

constexpr const char* kScreen = "UpgradeScreen";
const Vec3 kCircle{0, 0, 2.5f};
const Vec3 kOutside{0, 0, 0};

class Merchants : public ScreenTest {
protected:
    // Has to run before IsShown or Ducks, which reach through m_merchant. The merchant stands 2.5
    // units from kOutside.
    void Place(std::string_view name = "base/upgrade_merchant") {
        m_merchant = Instantiate(Assets::Template(name), kCircle);
        RunSeconds(0.6);
    }
    // The player jumps there without crossing the ground between. The 0.6 seconds give the
    // merchant time to notice him and the screen time to open or close.
    void StandAt(Vec3 position) {
        Player().Owner().SetPosition(position);
        RunSeconds(0.6);
    }
    bool IsShown(std::string_view part) const { return m_merchant->FindDescendant(part)->IsActive(); }
    // Tells what the animator has been asked to do, while the height of the stall tells how far
    // the motion has come.
    bool Ducks() const { return m_merchant->GetComponentInChildren<Animator>()->GetBool("Hidden"); }
    static bool UpgradesLocked() { return Shortcuts::Get<UpgradeSystem>()->isUpgradeLocked; }

    Ref<Object> m_merchant;
};

// Index 3 still keeps the screen open after the player walks off, and index 4 no longer does. At
// index 0 a single BoughtUpgrade tag is enough to close it.
TEST_F(Merchants, TheScreenFollowsOnlyANewPlayerWhoHasBoughtNothing) {
    Place();
    struct Case {
        int level;
        bool bought;
        bool stays;
    };
    for (const auto [level, bought, stays] : {Case{3, false, true}, {4, false, false}, {0, true, false}}) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(level);
        // Replaces the whole list with one tag or none, so no case inherits the tag of another.
        Shortcuts::SaveData().FTUETags.assign(bought ? 1 : 0, "BoughtUpgrade");
        StandAt(kCircle);
        EXPECT_TRUE(IsVisible(kScreen));
        StandAt(kOutside);
        EXPECT_EQ(IsVisible(kScreen), stays) << level;
    }
}

TEST_F(Merchants, CloseForALevelEvenOneStartedWhileTheCircleGrowsBack) {
    Place();
    StandAt(kCircle);
    StartLevel(1);
    StandAt(kOutside);
    EXPECT_FALSE(IsVisible(kScreen));
    EXPECT_TRUE(Ducks());
    const Ref<Object> stall = m_merchant->Find("Stall");
    EXPECT_LT(stall->LocalPosition().y, -1);

    Enter(LOBBY);
    // Long enough for the merchant to be called back, but too short for him to be ready, so the
    // next level interrupts his return.
    RunSeconds(0.2);
    EXPECT_FALSE(Ducks());
    StartLevel(1);
    RunSeconds(1);
    StandAt(kCircle);
    EXPECT_FALSE(IsVisible(kScreen));

    StandAt(kOutside);
    Enter(LOBBY);
    StandAt(kCircle);
    // StandAt has already let 0.6 seconds pass, and another second follows here. The circle
    // finishing its growth under his feet must not open the screen.
    EXPECT_FALSE(RunUntil([] { return IsVisible(kScreen); }, 1)) << "He came before the circle had grown back.";
    StandAt(kOutside);
    StandAt(kCircle);
    EXPECT_TRUE(IsVisible(kScreen));
    EXPECT_EQ(stall->LocalPosition().y, 0);
}

TEST_F(Merchants, WhoseRoomIsBoughtInAFightComeAtItsEnd) {
    StartLevel(1);
    // Placed after the level has begun, the merchant must start hidden without having seen the
    // change of state.
    Place();
    EXPECT_TRUE(Ducks());
    EXPECT_LT(m_merchant->Find("Stall")->LocalPosition().y, -1);
    Enter(LOBBY);
    RunSeconds(0.6);
    EXPECT_FALSE(Ducks());
    EXPECT_EQ(m_merchant->Find("Stall")->LocalPosition().y, 0);
}

TEST_F(Merchants, MayStayOpenDuringWavesUntilThePlayerDies) {
    Set(Parameters().EnableMerchantsDuringWave, true);
    Place();
    StartLevel(1);
    // He walks 4 units straight through without stopping, unlike with StandAt, so passing the
    // circle must be enough.
    Player().Owner().SetPosition(kCircle - Vec3(2, 0, 0));
    Player().GetComponent<PlayerMovement>()->MoveTo(kCircle + Vec3(2, 0, 0));
    EXPECT_TRUE(RunUntil([] { return IsVisible(kScreen); }, 2)) << "He runs through.";
    EXPECT_FALSE(Ducks());
    Enter(GAMEOVER);
    EXPECT_TRUE(RunUntil([] { return !IsVisible(kScreen); }, 1));
}

TEST_F(Merchants, OpenNoScreenForOneWhoFightsFromTheirCircleUntilHeComesAnew) {
    Set(Parameters().EnableMerchantsDuringWave, true);
    Place();
    StartWaves("9999-sw_1:nor_A");
    const ZombiePtr zombie = Shortcuts::Get<CrowdController>()->RegisterZombie(
        CrowdController::SpawnZombieObject(EZombieType::NORMAL, kCircle + Vec3(3, 0, 0)), nullptr, EZombieType::NORMAL,
        0);
    // Lets the player shoot, which a token held under the fixture itself has prevented until now.
    Player().PreventShoot.RemoveToken(this);
    StandAt(kCircle);
    // This zombie was registered by hand, so the total is raised for it before it is killed.
    Logic().TotalZombies += 1;
    Kill(zombie);
    EXPECT_FALSE(RunUntil([] { return IsVisible(kScreen); }, 2));
    StandAt(kOutside);
    StandAt(kCircle);
    EXPECT_TRUE(RunUntil([] { return IsVisible(kScreen); }, 1));
}

TEST_F(Merchants, OpenNoScreenInTheLobbyForAPlayerWhomTheFightHasLeftThere) {
    Set(Parameters().EnableMerchantsDuringWave, true);
    Place();
    StartLevel(1);
    Enter(VICTORY);
    StandAt(kCircle);
    Enter(LOBBY);
    EXPECT_FALSE(RunUntil([] { return IsVisible(kScreen); }, 2));
    // Half a unit further he is still inside the circle, and that is no new arrival.
    StandAt(kCircle + Vec3(0.5f, 0, 0));
    EXPECT_FALSE(IsVisible(kScreen));
    StandAt(kOutside);
    StandAt(kCircle);
    EXPECT_TRUE(IsVisible(kScreen));
}

TEST_F(Merchants, AMandatoryRoomLocksUpgradesUntilOneIsBought) {
    Set(Parameters().RoomsNewUnlockMandatory, true);
    Shortcuts::LevelManager().SetCurrentLevelIndex(2);
    Place("fixtures/weapon_merchant");
    EXPECT_FALSE(UpgradesLocked());

    // The next level, index 3, asks for Z1-3.
    StartLevel(2);
    Enter(VICTORY);
    EXPECT_TRUE(UpgradesLocked());
    EXPECT_TRUE(IsShown("Locked"));
    EXPECT_FALSE(IsShown("Circle"));

    // Hidden first, so that finding it visible below shows that the unlocking brought it back.
    UIViewManager::HideView("StartButton", true);
    Shortcuts::SaveData().FTUETags.emplace_back("BoughtUpgrade");
    Section::Find("Z1-2")->UnlockSection();
    EXPECT_TRUE(IsVisible("StartButton"));
    EXPECT_FALSE(UpgradesLocked());
    EXPECT_FALSE(IsShown("Locked"));
    EXPECT_TRUE(IsShown("Circle"));
}

TEST_F(Merchants, TheWeaponMerchantFlagsAnUpgradeThatCanBeBought) {
    Place("fixtures/weapon_merchant");
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), Coins());
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 25);
    // With 25 coins the next rifle level can be paid at levels 0 and 3 but not at 4. Level 15 is
    // the last, so nothing is left to buy.
    for (const auto& [level, flagged] : {std::pair{3, true}, {4, false}, {0, true}, {15, false}}) {
        Shortcuts::SaveData().AllWeaponData[WeaponType::RIFLE].Level = level;
        StandAt(kCircle);
        // The flag stays down while he is with the merchant and is decided anew once he leaves.
        EXPECT_FALSE(IsShown("Flag"));
        StandAt(kOutside);
        EXPECT_EQ(IsShown("Flag"), flagged) << level;
    }
}

TEST_F(Merchants, TheWeaponMerchantTakesHisFlagAwayForALevel) {
    Place("base/weapon_merchant");
    StandAt(kCircle);
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 1000);
    StandAt(kOutside);
    // Without this the height checked below would say nothing about a marker that had been put up.
    ASSERT_TRUE(IsShown("Affordable"));
    StartLevel(1);
    RunSeconds(1);
    EXPECT_LT(m_merchant->FindDescendant("Affordable")->Position().y, 0);
}

} // namespace
