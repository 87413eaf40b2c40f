#include "core/time/pause_manager.h"
#include "engine/audio/audio.h"
#include "support/weapon_test.h"
#include "world/drones/drone.h"

using enum WeaponType;

namespace {

class GunTest : public WeaponTest {
protected:
    /// Of each bullet in flight, in degrees to the right of the target, from left to right.
    static std::vector<float> Angles(const ZombiePtr& target) {
        std::vector<float> angles;
        for (const Ref<BulletBase>& bullet : InFlight())
            angles.push_back(Math::SignedAngle(Math::Flat(target->Position() - bullet->Position()),
                                               bullet->Owner().Forward(), Math::kUp));
        std::ranges::sort(angles);
        return angles;
    }

    void Hold(const Ref<WeaponBase>& weapon, const ZombiePtr& target, double seconds) {
        Fire(weapon, target);
        RunSeconds(seconds);
    }

    /// What one more shot of a beam takes.
    float NextHit(const Ref<WeaponBase>& laser, const ZombiePtr& target) {
        const float before = Wound(target);
        Fire(laser, target);
        Fire(laser, target);
        RunFrames(2);
        return Wound(target) - before;
    }
};

TEST_F(GunTest, EachFamilySpendsItsAmountInItsOwnWay) {
    const std::vector zombies{AddZombie({0, 0, 8}), AddZombie({3, 0, 8}), AddZombie({-3, 0, 8})};
    for (const auto& [type, bullets] : {std::pair{RIFLE, 2u}, {SHOTGUN, 10u}, {MINIGUN, 2u}, {ROCKET_LAUNCHER, 1u}}) {
        SCOPED_TRACE(EnumName(type));
        const Ref<WeaponBase> weapon = Equip(type);
        EXPECT_FALSE(weapon->Shoot(zombies, 0, 1));
        EXPECT_TRUE(weapon->Shoot(zombies, 2, 1));
        EXPECT_EQ(InFlight().size(), bullets);
        RunSeconds(1.5);
    }
}

TEST_F(GunTest, TheShotgunFansItsPellets) {
    const ZombiePtr zombie = AddZombie({0, 0, 6});
    Fire(Equip(SHOTGUN), zombie);
    const std::vector<float> angles = Angles(zombie);
    ASSERT_EQ(angles.size(), 5u);
    for (int i = 0; i < 5; ++i) {
        const float even = -10.0f + 4.0f * static_cast<float>(i);
        EXPECT_NEAR(angles[i], even, std::abs(even) * 0.2f + 0.05f);
    }
}

TEST_F(GunTest, TheUzisSpreadNarrowsAndStaysNarrow) {
    const ZombiePtr zombie = AddZombie({0, 0, 7});
    for (const auto& [level, spread] : {std::pair{2, 14.0f}, {15, 4.0f}}) {
        const Ref<WeaponBase> uzi = Equip(UZI, level);
        for (int i = 0; i < 60; ++i)
            Fire(uzi, zombie);
        const std::vector<float> angles = Angles(zombie);
        EXPECT_NEAR(angles.back() - angles.front(), spread * 0.9f, spread * 0.11f);
    }
}

TEST_F(GunTest, TheMinigunSpinsUpAndAPauseLetsItRunDown) {
    const ZombiePtr zombie = AddZombie({0, 0, 7});
    const Ref<WeaponBase> minigun = Equip(MINIGUN);
    RunSeconds(3); // Idling does not count against the next burst.
    const float cold = minigun->FireRateFactor();
    EXPECT_GT(cold, 0);
    Hold(minigun, zombie, 5.1);
    EXPECT_FLOAT_EQ(minigun->FireRateFactor(), 14);

    Shortcuts::Get<PauseManager>()->AddPauseToken(this);
    Shortcuts::Get<PauseManager>()->RemovePauseToken(this);
    RunSeconds(2.9);
    EXPECT_FLOAT_EQ(minigun->FireRateFactor(), cold);

    // At level 5 the charge time is 0, and beyond it negative.
    EXPECT_FLOAT_EQ(Equip(MINIGUN, 5)->FireRateFactor(), 17);
    EXPECT_FLOAT_EQ(Equip(MINIGUN, 10)->FireRateFactor(), 20);
}

TEST_F(GunTest, TheLaserHitsOnceAShotByItsChargeAndOnlyTheFirstThing) {
    const ZombiePtr first = AddZombie({0, 0, 4});
    const ZombiePtr second = AddZombie({0, 0, 6});
    const Ref<WeaponBase> laser = Equip(LASERGUN);
    EXPECT_NEAR(NextHit(laser, first), 0.3f * 1.5f, 1e-3);

    RunSeconds(5);
    laser->Shoot({}, 1, 1);
    EXPECT_EQ(Audio::PlayingCount("Laser_Loop"), 0);
    RunSeconds(1);
    EXPECT_NEAR(NextHit(laser, first), (5 - 1.8f) / 6 * 1.5f, 0.03f);
    EXPECT_EQ(Wound(second), 0);

    const Ref<WeaponBase> instant = Equip(LASERGUN, 6); // A charge time of 0.
    EXPECT_NEAR(NextHit(instant, first), 16.5f, 1e-3);
    AddWall({0, 0, 2});
    EXPECT_EQ(NextHit(instant, first), 0);
}

TEST_F(GunTest, TheFlameBurnsItsConeAndGoesOutWithThePlayer) {
    const std::vector inside{AddZombie({0, 0, 4.9f}), AddZombie({1, 0, 3})};
    const std::vector outside{AddZombie({-1, 0, 5.1f}), AddZombie({-1.3f, 0, 3}), AddZombie({0, 0, -2})};
    Fire(Equip(FLAME_THROWER), inside[0]);
    for (const ZombiePtr& zombie : inside)
        EXPECT_NEAR(Wound(zombie), 0.8f, 1e-3);
    for (const ZombiePtr& zombie : outside)
        EXPECT_EQ(Wound(zombie), 0);

    EXPECT_EQ(Audio::PlayingCount("Flame_Loop"), 1);
    Player().ForceDeath();
    EXPECT_EQ(Audio::PlayingCount("Flame_Loop"), 0);
}

TEST_F(GunTest, ABeamGoesOutWhileThePlayerIsHeldStill) {
    AddZombie({0, 0, 4});
    Equip(LASERGUN);
    Player().PreventShoot.RemoveToken(this);
    RunSeconds(0.5);
    EXPECT_EQ(Audio::PlayingCount("Laser_Loop"), 1);
    Player().PreventMove.AddToken(this);
    RunFrames();
    EXPECT_EQ(Audio::PlayingCount("Laser_Loop"), 0);
}

TEST_F(GunTest, TheFreezerChillsTheDronesConeByModuleLevelAndStopsByItself) {
    const ZombiePtr ahead = AddZombie({3, 0, 0});
    const ZombiePtr beforeThePlayer = AddZombie({0, 0, 3});
    const Ref<WeaponBase> freezer = Mount("freezer");
    const Ref<Object> drone = Instantiate(Assets::Template("drones/drone"), Player().Position(), Math::Euler(0, 90, 0));
    drone->GetComponent<Drone>()->SetEnabled(false);
    freezer->ApplyDroneLevelStats(2);

    EXPECT_TRUE(freezer->ShootNPC(ahead, 5));
    EXPECT_FLOAT_EQ(ahead->FreezePercentage(), 0.5f);
    EXPECT_EQ(Wound(ahead), 0);
    EXPECT_EQ(beforeThePlayer->FreezePercentage(), 0);
    RunSeconds(0.25);
    EXPECT_EQ(Audio::PlayingCount("Freeze_Loop"), 1);
    RunSeconds(0.1);
    EXPECT_EQ(Audio::PlayingCount("Freeze_Loop"), 0);
}

TEST_F(GunTest, ALauncherWithoutLevelStatsHasTheBlastOfLevelZero) {
    for (const char* name : {"rocket_launcher", "grenade_launcher"}) {
        SCOPED_TRACE(name);
        const std::vector zombies{AddZombie({0, 0, 6}), AddZombie({2, 0, 6}), AddZombie({3.6f, 0, 6})};
        Mount(name)->ShootNPC(zombies[0], 1);
        RunSeconds(1.5);
        EXPECT_FLOAT_EQ(Wound(zombies[0]), 1);
        EXPECT_FLOAT_EQ(Wound(zombies[1]), 1);
        EXPECT_EQ(Wound(zombies[2]), 0);
        for (const ZombiePtr& zombie : zombies)
            Shortcuts::Get<CrowdController>()->UnregisterZombie(*zombie, true);
    }
}

TEST_F(GunTest, TheSalvoLeavesRocketByRocketAndEndsWithItsLauncher) {
    const ZombiePtr zombie = AddZombie({0, 0, 8});
    const Ref<WeaponBase> launcher = Equip(QUAD_ROCKET_LAUNCHER, 10); // Wide enough for all four to reach.
    Hold(launcher, zombie, 1.2);
    EXPECT_FLOAT_EQ(Wound(zombie), 4 * 5.5f);

    Hold(launcher, zombie, 0.15);
    Equip(RIFLE);
    RunSeconds(1);
    EXPECT_FLOAT_EQ(Wound(zombie), 6 * 5.5f);
}

} // namespace
