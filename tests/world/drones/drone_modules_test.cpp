#include "core/save/game_save_data.h"
#include "core/time/pause_manager.h"
#include "engine/audio/audio.h"
#include "engine/render/laser_beam.h"
#include "engine/render/material.h"
#include "engine/render/model_renderer.h"
#include "engine/render/texture.h"
#include "support/crowd_test.h"
#include "world/drones/drone.h"
#include "world/drones/drone_manager.h"
#include "world/drones/weapon_drone_module.h"

namespace {

using enum EDroneModuleType;

class DroneModulesTest : public CrowdTest {
protected:
    DroneModulesTest() {
        Parameters().DroneShieldCooldownUpgradeFormula.SetValueFromABTest("4 - [drone_level]");
        Drones().UnlockDrone();
        RunFrames(2);
    }

    static DroneManager& Drones() { return *Shortcuts::Get<DroneManager>(); }
    static Drone& TheDrone() { return *Shortcuts::Get<Drone>(); }
    static WeaponDroneModule& Gun() { return *TheDrone().CurrentModule().As<WeaponDroneModule>(); }

    static ZombiePtr AddTough(Vec3 position) {
        const ZombiePtr zombie = AddStanding(EZombieType::NORMAL, position);
        zombie->Health = zombie->MaxHealth = 10000;
        return zombie;
    }

    /// What is up there is drawn over whoever stands a little behind it.
    static void ExpectPlayerInSight() {
        const Vec3 place = TheDrone().Position() - Player().Position();
        EXPECT_TRUE(std::abs(place.x) > 1 || place.z > 0.3f) << place.x << ", " << place.z;
    }

    static bool Wears(const std::string& face) {
        return TheDrone().GetComponentInChildren<ModelRenderer>()->GetMaterial(1)->MainTexture() ==
               Assets::Load<Texture>("drones/" + face);
    }
};

TEST_F(DroneModulesTest, AGunPicksTheZombieNearestToThePlayerAndPullsAFace) {
    EXPECT_TRUE(Wears("face_idle"));
    AddTough({4, 0, 0});
    const ZombiePtr nearest = AddTough({-3, 0, 0});
    AddTough({0, 0, 2})->NoTarget = true;
    RunSeconds(2);
    EXPECT_EQ(Gun().CurrentTarget(), nearest);
    EXPECT_NEAR(glm::length(Math::Flat(TheDrone().Position() - nearest->Position())), 3, 0.2);
    EXPECT_TRUE(Wears("face_fighting"));

    Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
    RunSeconds(1);
    EXPECT_EQ(Gun().State(), EWeaponDroneState::IDLE);
    EXPECT_TRUE(Wears("face_idle"));
}

TEST_F(DroneModulesTest, AGunDoesNotHoverOverAPlayerWhoStandsBetweenItAndItsZombie) {
    for (const Vec3& way : {Vec3(0, 0, 2.5f), {2.5f, 0, 0}, {-2.5f, 0, 0}, {-1.5f, 0, -2.5f}}) {
        const ZombiePtr zombie = AddTough(way);
        TheDrone().Owner().SetPosition(Math::kUp * TheDrone().PreferredHeight() - way * 0.2f);
        RunSeconds(2);
        EXPECT_NEAR(glm::length(Math::Flat(TheDrone().Position() - zombie->Position())), 3, 0.2);
        ExpectPlayerInSight();
        Kill(zombie);
        RunSeconds(1);
    }
}

TEST_F(DroneModulesTest, AGunDoesNotStayBeforeAPlayerWhoRunsItsWay) {
    Player().Teleport({-4, 0, 0});
    const ZombiePtr chaser = AddTough({-6, 0, 0});
    TheDrone().Owner().SetPosition({-1.5f, TheDrone().PreferredHeight(), -1});
    Player().MoveTo({4, 0, 0});
    EXPECT_TRUE(RunUntil(
        [&] {
            chaser->ZombieObject->SetPosition(Player().Position() + Vec3(-1.5f, 0, 1.5f));
            return Player().Position().x > 2.5f;
        },
        2));
    ExpectPlayerInSight();
}

TEST_F(DroneModulesTest, AGunThatHasStrayedFliesHomeBeforeItAttacksAgain) {
    AddTough({0, 0, 3});
    TheDrone().Owner().SetPosition({12, 2, 0});
    RunFrames(2);
    EXPECT_EQ(Gun().State(), EWeaponDroneState::GO_HOME);
    ASSERT_TRUE(RunUntil([] { return Gun().State() == EWeaponDroneState::ATTACK; }, 3));
    EXPECT_LT(glm::distance(Gun().Position(), Player().Position()), 4.5f);
}

TEST_F(DroneModulesTest, DamageFollowsTheModulesLevelAndTheZombiesHealth) {
    Parameters().DroneDamageFormula.SetValueFromABTest("[zombie_health] * ([drone_level] + 1)");
    Parameters().DroneCommonModuleUpgradeCost.SetValueFromABTest(std::vector{2, 9, 9});
    Drones().EquipModule(RIFLE);
    const ZombiePtr zombie = AddTough({0, 0, 3});
    const auto nextWound = [&] {
        const float before = zombie->Health;
        EXPECT_TRUE(RunUntil([&] { return zombie->Health < before; }, 3));
        return before - zombie->Health;
    };

    const float first = nextWound();
    EXPECT_NEAR(first, Crowd().BaseZombieHealth(), 0.01);
    Drones().IncreaseModuleQuantity(RIFLE, 1);
    EXPECT_NEAR(nextWound(), first * 2, 0.01);
}

TEST_F(DroneModulesTest, EveryGunHitsFromAboveAndIsCreditedWithItsKills) {
    int kills = 0;
    for (const EDroneModuleType type : {RIFLE, GRENADE_LAUNCHER, LASERGUN, TESLA}) {
        Drones().EquipModule(type);
        const ZombiePtr zombie = AddStanding(EZombieType::NORMAL, {-2, 0, 2});
        EXPECT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 8)) << EnumName(type);
        EXPECT_EQ(DroneManager::ModuleData(type).KillCount, 1) << EnumName(type);
        EXPECT_EQ(Shortcuts::SaveData().DroneKillCount, ++kills);
    }
}

TEST_F(DroneModulesTest, TheLaserGoesOutWithItsLastTarget) {
    Drones().EquipModule(LASERGUN);
    const ZombiePtr zombie = AddTough({0, 0, 3});
    RunSeconds(1);
    const LaserBeam& beam = *TheDrone().GetComponentInChildren<LaserBeam>();
    ASSERT_TRUE(beam.IsFiring());
    EXPECT_LT(beam.Owner().Forward().y, -0.3f) << "It should slope down to the zombie";

    Kill(zombie);
    RunSeconds(0.5);
    EXPECT_FALSE(beam.IsFiring());
    EXPECT_EQ(Audio::PlayingCount("Laser_Loop"), 0);
}

TEST_F(DroneModulesTest, AShieldMountedInALevelWaitsItsCooldownWhichRestartsWhenItBreaks) {
    Drones().EquipModule(SHIELD);
    RunSeconds(3.9);
    EXPECT_FALSE(Player().IsShielded());
    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    RunSeconds(3);
    Shortcuts::Get<PauseManager>()->RemovePauseToken(this);
    EXPECT_FALSE(Player().IsShielded());
    ASSERT_TRUE(RunUntil([] { return Player().IsShielded(); }, 2));

    RunSeconds(6);
    Player().TakeDamage(EZombieType::NORMAL, 1, 0);
    EXPECT_EQ(DamageTaken(), 0);
    RunSeconds(3.9);
    EXPECT_FALSE(Player().IsShielded());
    EXPECT_TRUE(RunUntil([] { return Player().IsShielded(); }, 2));
}

TEST_F(DroneModulesTest, TheLobbyBringsAShieldAtOnceAndSwappingTakesItAway) {
    Drones().EquipModule(SHIELD);
    RunFrames(2);
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
    EXPECT_TRUE(RunUntil([] { return Player().IsShielded(); }, 2));
    Drones().EquipModule(RIFLE);
    EXPECT_FALSE(Player().IsShielded());
}

TEST_F(DroneModulesTest, ABreakingShieldThrowsZombiesBackButNotThroughAWall) {
    Drones().EquipModule(SHIELD);
    ASSERT_TRUE(RunUntil([] { return Player().IsShielded(); }, 6));
    const ZombiePtr zombie = AddZombie(EZombieType::NORMAL, {0, 0, 2});
    const ZombiePtr cornered = AddZombie(EZombieType::NORMAL, {2, 0, 0});
    Spawn(R"({"layer": "Obstacle", "position": [2.6, 1, 0], "BoxCollider": {"size": [0.4, 4, 3]}})");
    RunFrames(3);
    Player().DestroyShield();
    RunSeconds(0.1);
    EXPECT_GT(zombie->Position().z, 3);
    EXPECT_LT(cornered->Position().x, 2.4f);
}

TEST_F(DroneModulesTest, SwappingTheShieldOutInMidFlightRestoresTheSpeed) {
    const float speed = TheDrone().Speed;
    Drones().EquipModule(SHIELD);
    ASSERT_TRUE(RunUntil([&] { return TheDrone().Speed > speed; }, 5));
    Drones().EquipModule(RIFLE);
    EXPECT_EQ(TheDrone().Speed, speed);
}

TEST_F(DroneModulesTest, AModuleEquippedWhileTheDroneIsAwayWorksWhenItReturns) {
    Drones().UnspawnDrone();
    RunSeconds(0.5);
    Drones().EquipModule(TESLA);
    Drones().EquipModule(SHIELD);
    Drones().SpawnDrone();
    RunSeconds(3.9);
    EXPECT_FALSE(Player().IsShielded());
    EXPECT_TRUE(RunUntil([] { return Player().IsShielded(); }, 2));
}

} // namespace
