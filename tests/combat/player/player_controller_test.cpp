#include "combat/player/player_movement.h"
#include "combat/weapons/weapon_base.h"
#include "core/time/pause_manager.h"
#include "economy/skins/player_skin.h"
#include "economy/upgrades/upgrade_system.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/platform/haptics.h"
#include "support/player_test.h"
#include "world/base/room.h"
#include "world/level/level_logic.h"
#include "world/navigation/waypoint.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

/// Counts its shots and hurts nobody.
class BlankGun : public WeaponBase {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float /*baseDamage*/) override {
        shots += HasTargets(zombiesInRange, amount);
        return HasTargets(zombiesInRange, amount);
    }
    bool ShootNPC(const ZombiePtr& /*target*/, float /*baseDamage*/) override { return true; }
    void OnWeaponAnimHit() override { ++blows; }

    int shots = 0;
    int blows = 0;
};

class PlayerControllerTest : public PlayerTest {
protected:
    /// Starts the level, with that much health.
    void StartLevel(int health) {
        Shortcuts::Get<UpgradeSystem>()->SetUpgradeLevel(EUpgradeType::PLAYER_HEALTH, health - 1);
        EnterState(EGameState::INGAME);
    }
    static void Hurt(float amount = 1) { Player().TakeDamage(EZombieType::FAST, amount, 1); }

    /// It fires at the rifle's rate of 4.8 a second.
    BlankGun& EquipBlankGun(std::string_view animation = "TWO_HANDED_GUN") {
        WriteAsset(
            "templates/blank_gun.json",
            fmt::format(R"({{"BlankGun": {{"m_weaponType": "RIFLE", "m_weaponAnimationType": "{}"}}}})", animation));
        const Ref<Object> gun = Spawn(R"({"template": "blank_gun"})");
        Shortcuts::Get<WeaponManager>()->Weapons[WeaponType::RIFLE] = gun->GetComponent<WeaponBase>();
        Player().SwitchToWeapon(WeaponType::RIFLE, true);
        return *Player().CurrentWeapon().As<BlankGun>();
    }

    Ref<Room> AddRoom(std::string_view name, Vec3 offset) {
        const Vec3 at = kField + offset;
        return Spawn(fmt::format(R"({{"name": "{}", "layer": "Room", "position": [{}, 0, {}], "Room": {{}},
            "BoxCollider": {{"size": [8, 4, 8], "isTrigger": true}},
            "children": [{{"name": "West", "position": [-3, 0, 0], "Waypoint": {{}}}},
                         {{"name": "East", "position": [3, 0, 0], "Waypoint": {{}}}}]}})",
                                 name, at.x, at.z))
            ->GetComponent<Room>();
    }

    void RecordLog() {
        Log::OnMessage().Add(this, [this](LogLevel, const std::string& line) { log.push_back(line); });
    }

    std::vector<std::string> log;
};

} // namespace

REGISTER_COMPONENT(BlankGun);

TEST_F(PlayerControllerTest, ItsHealthBarFollowsItsParameter) {
    EXPECT_TRUE(Player().HealthBar());
    Parameters().DisplayPlayerHealthBar.SetValue("DisplayPlayerHealthBar", false, false);
    EXPECT_FALSE(Player().HealthBar());
}

TEST_F(PlayerControllerTest, AHitOpensAWindowInWhichNoOtherCounts) {
    StartLevel(4);
    Hurt();
    Hurt();
    RunSeconds(0.4);
    Hurt();
    EXPECT_EQ(Player().Health(), 3);
    EXPECT_THAT(Audio::TakePlayedNames(), Contains("Player_Hit"));

    RunSeconds(0.2);
    Player().IsImmortal.AddToken(this);
    Hurt();
    EXPECT_EQ(Player().Health(), 3);
    Player().IsImmortal.RemoveToken(this);
    Hurt();
    EXPECT_EQ(Player().Health(), 2);
}

TEST_F(PlayerControllerTest, UpgradesKeepTheWoundAndHealingStaysInBounds) {
    StartLevel(4);
    Hurt(3.6f);
    Player().HealFactor(0);
    EXPECT_EQ(Player().Health(), 1);
    Shortcuts::Get<UpgradeSystem>()->SetUpgradeLevel(EUpgradeType::PLAYER_HEALTH, 4);
    EXPECT_EQ(Player().Health(), 2);
    EXPECT_EQ(Player().MaxHealth(), 5);
    Player().HealFactor(0.5f);
    EXPECT_EQ(Player().Health(), 4) << "4.5 goes to the even neighbour";
    Player().Heal(9);
    EXPECT_EQ(Player().Health(), 5);

    Shortcuts::Get<UpgradeSystem>()->SetUpgradeLevel(EUpgradeType::PLAYER_SPEED, 4);
    Shortcuts::Get<PlayerSkin>()->ApplySkin(EPlayerSkinType::ALIEN);
    EXPECT_FLOAT_EQ(Player().PlayerMovement()->MaxSpeed, (6 + 4 * 0.3f) * 1.1f);
}

TEST_F(PlayerControllerTest, OnlyTheFirstPointLostOffersThePanicPower) {
    Parameters().PowersPanicButton.SetValueFromABTest(true);
    int offers = 0;
    PlayerController::EnablePanicButton.Add(this, [&] { ++offers; });
    StartLevel(8);
    for (const auto& [bite, offeredAt] : {std::pair{1.f, 1}, {1.5f, 1}, {2.f, 1}, {0.5f, 2}, {0.4f, 3}}) {
        Player().Heal(8);
        offers = 0;
        for (int bites = 1; bites <= 3; ++bites) {
            Hurt(bite);
            RunSeconds(0.6);
            EXPECT_EQ(offers, bites >= offeredAt ? 1 : 0) << bites << " of " << bite;
        }
    }
}

TEST_F(PlayerControllerTest, DeathEndsTheLevelAndTheLobbyBringsThePlayerHome) {
    RecordLog();
    StartLevel(1);
    Hurt();
    ASSERT_TRUE(RunUntil([] { return State() == EGameState::GAMEOVER; }, 5));
    RunSeconds(2);
    EXPECT_TRUE(Player().IsDead());
    EXPECT_TRUE(Player().HasPreventMove());
    EXPECT_EQ(Player().Animator()->CurrentState().name, "Death");
    EXPECT_EQ(Save().DeathCount, 1);
    EXPECT_THAT(log, Contains("Analytics Death:2:1:FAST"));
    EXPECT_THAT(log, Contains("Analytics Completion_of_level:2:1:0.00"));

    EnterState(EGameState::LOBBY);
    RunSeconds(0.2);
    EXPECT_FALSE(Player().IsDead());
    EXPECT_FALSE(Player().HasPreventMove());
    EXPECT_EQ(Player().Health(), 1);
    EXPECT_EQ(Player().Animator()->CurrentState().name, "Move");
    EXPECT_EQ(Player().CurrentRooms().size(), 1u);
}

TEST_F(PlayerControllerTest, AnAttackThatLandsAfterTheVictoryDoesNoHarm) {
    StartLevel(1);
    for (const EGameState state : {EGameState::VICTORY, EGameState::LOBBY}) {
        EnterState(state);
        Hurt();
        RunSeconds(1);
        EXPECT_FALSE(Player().IsDead());
        EXPECT_EQ(State(), state);
    }
}

TEST_F(PlayerControllerTest, AReviveClearsTheGroundAndHalvesABoss) {
    EquipBlankGun();
    StartLevel(1);
    const ZombiePtr near = AddZombie({3, 0, 0});
    const ZombiePtr edge = AddZombie({0, 0, 10});
    const ZombiePtr beyond = AddZombie({0, 0, -13});
    const ZombiePtr boss = AddZombie({-4, 0, 0}, EZombieType::BOSS);
    Hurt();
    RunSeconds(2);

    Player().Revive();
    EnterState(EGameState::INGAME);
    Hurt();
    EXPECT_FALSE(Player().IsDead());
    RunSeconds(0.5);
    EXPECT_TRUE(near->IsDead());
    EXPECT_FALSE(edge->IsDead());
    RunSeconds(1);
    EXPECT_TRUE(edge->IsDead());
    EXPECT_EQ(beyond->Health, 1000);
    EXPECT_EQ(boss->Health, 500);
    EXPECT_LT(glm::distance(Player().Position(), kField), 0.1f);
}

TEST_F(PlayerControllerTest, OnlyAZombieInsideTheBaseHurtsByTouch) {
    EquipBlankGun();
    StartLevel(3);
    AddZombie({1.4f, 0, 0});
    RunSeconds(0.3);
    EXPECT_EQ(Player().Health(), 3);
    AddRoom("Hall", {});
    RunSeconds(0.3);
    EXPECT_EQ(Player().Health(), 2);
}

TEST_F(PlayerControllerTest, ItTurnsToItsTargetAndFiresAtTheWeaponsRate) {
    const BlankGun& gun = EquipBlankGun();
    RunSeconds(1);
    EXPECT_EQ(gun.shots, 0);

    AddZombie({-5, 0, 0});
    const int pulses = Haptics::PlayCount();
    RunSeconds(9);
    EXPECT_NEAR(gun.shots, 9 / (1 / 4.8 + 1 / 60.0), 1);
    EXPECT_GT(Haptics::PlayCount(), pulses);
    EXPECT_NEAR(Player().CharacterVisual()->Forward().x, -1, 0.01f);

    const int shots = gun.shots;
    for (TokenStack* lock : {&Player().PreventShoot, &Player().PreventMove}) {
        lock->AddToken(this);
        RunSeconds(1);
        lock->RemoveToken(this);
    }
    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    RunSeconds(1);
    EXPECT_EQ(gun.shots, shots);
}

TEST_F(PlayerControllerTest, TheEventsOfASwingReachTheWeapon) {
    const BlankGun& blade = EquipBlankGun("MELEE");
    Player().Animator()->Play("Melee_Slash");
    RunSeconds(0.55);
    EXPECT_EQ(blade.blows, 1);
}

TEST_F(PlayerControllerTest, ItKnowsItsRoomsAndTheirNearestWaypoint) {
    EXPECT_FALSE(Player().ClosestWaypoint());
    const Ref<Room> first = AddRoom("First", {});
    const Ref<Room> second = AddRoom("Second", {7, 0, 0});
    const auto walkTo = [&](float x) {
        Player().MoveTo(kField + Vec3(x, 0, 0));
        RunSeconds(1.5);
    };
    walkTo(1);
    EXPECT_THAT(Player().CurrentRooms(), ElementsAre(first));
    EXPECT_EQ(Player().ClosestWaypoint()->Owner().Name(), "East");
    walkTo(3.5f);
    EXPECT_THAT(Player().CurrentRooms(), ElementsAre(first, second));
    EXPECT_EQ(Player().ClosestWaypoint()->Owner().Name(), "West");
    walkTo(7);
    EXPECT_THAT(Player().CurrentRooms(), ElementsAre(second));
    Player().Teleport(kField);
    RunSeconds(0.1);
    EXPECT_THAT(Player().CurrentRooms(), ElementsAre(first));
}

TEST_F(PlayerControllerTest, EachWaveReportsTheLeastHitRoomOfTheLevel) {
    RecordLog();
    AddRoom("A", {});
    AddRoom("B", {20, 0, 0});
    StartLevel(9);
    LevelLogic::OnWaveEnded(1);
    for (const float x : {0.0f, 0.0f, 20.0f, 40.0f}) {
        Player().Teleport(kField + Vec3(x, 0, 0));
        Hurt();
        RunSeconds(0.6);
    }
    LevelLogic::OnWaveEnded(2);
    EXPECT_THAT(log, Contains("Analytics Damage:2:1:0:0"));
    EXPECT_THAT(log, Contains("Analytics Damage:2:2:B:2"));
}
