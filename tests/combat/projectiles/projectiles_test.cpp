/*
 * Fires projectile templates and mounted weapons at small groups of zombies and compares the
 * health that each has lost. Provide spawns a pool for one template and hands out its bullet,
 * Setup launches it in a direction or at a target, and ExpectWounds waits until nothing is in
 * flight. Straight bullets wound on their way, while homing bullets and the arc weapon already
 * wound their first target at launch.
 */
#include "combat/projectiles/bullet_provider.h"
#include "combat/projectiles/rocket_bullet.h"
#include "engine/audio/audio.h"
#include "support/weapon_test.h"

namespace {

class ProjectileTest : public WeaponTest {
protected:
    /// A projectile of that template at the height of a muzzle, facing +Z.
    Ref<BulletBase> Provide(std::string_view name, Vec3 offset = {0, 1, 1}) {
        const Ref<Object> source = Spawn(
            fmt::format(R"({{"BulletProvider": {{"m_bulletTemplate": "@projectiles/{}", "m_poolSize": 1}}}})", name));
        return source->GetComponent<BulletProvider>()->ProvideBullet(kField + offset);
    }

    static std::vector<ZombiePtr> AddLine(int count, float gap) {
        std::vector<ZombiePtr> zombies;
        for (int i = 0; i < count; ++i)
            zombies.push_back(AddZombie({0, 0, 4 + gap * static_cast<float>(i)}));
        return zombies;
    }

    // Needs one wound for each zombie, in the same order. Restoring the health afterwards lets the
    // same zombies serve for the next shot.
    void ExpectWounds(const std::vector<ZombiePtr>& zombies, const std::vector<float>& wounds) {
        ASSERT_TRUE(RunUntil([] { return InFlight().empty(); }, 5));
        for (std::size_t i = 0; i < zombies.size(); ++i) {
            EXPECT_NEAR(Wound(zombies[i]), wounds[i], 1e-3) << "zombie " << i;
            zombies[i]->Health = zombies[i]->MaxHealth;
        }
    }
};

TEST_F(ProjectileTest, AStraightBulletPiercesEachZombieOnceWithLessAndLessDamage) {
    // Penetration is the number of zombies that can be hit, each for 85 percent of the one before:
    // 100, 85, 85 * 0.85 = 72.25, then nothing for the fourth.
    const std::vector zombies = AddLine(4, 1);
    Provide("slug")->Setup(Math::kForward, {.Owner = Player(), .Damage = 100, .Penetration = 3});
    ExpectWounds(zombies, {100, 85, 72.25f, 0});
    Provide("slug")->Setup(Math::kForward, {.Owner = Player(), .Damage = 100});
    ExpectWounds(zombies, {100, 0, 0, 0});
    // So slow that every zombie is in many sweeps.
    Provide("slug")->Setup(Math::kForward, {.Owner = Player(), .Damage = 100, .Penetration = 2, .SpeedFactor = 0.05f});
    ExpectWounds(zombies, {100, 85, 0, 0});
}

TEST_F(ProjectileTest, AWallOrItsRangeEndsItButNotTheWallThatItStartsIn) {
    // The zombies stand at 4, 11 and 18. A penetration of 9 cannot run out on three, so the
    // pellet's range has to end it before 11, and the wall at 8 has to end the slug. The slug also
    // starts inside the wall at 1, which must not hold it.
    const std::vector zombies = AddLine(3, 7);
    Provide("pellet")->Setup(Math::kForward, {.Owner = Player(), .Damage = 1, .Penetration = 9});
    ExpectWounds(zombies, {1, 0, 0});

    AddWall({0.2f, 0, 1});
    AddWall({0, 0, 8});
    Provide("slug")->Setup(Math::kForward, {.Owner = Player(), .Damage = 100, .Penetration = 9});
    ExpectWounds(zombies, {100, 0, 0});
}

TEST_F(ProjectileTest, ALightArcMowsARowThatABulletWouldPassBetween) {
    const std::vector zombies{AddZombie({-0.8f, 0, 5}), AddZombie({0.8f, 0, 5.5f}), AddZombie({2, 0, 5})};
    Provide("bullet")->Setup(Math::kForward, {.Owner = Player(), .Damage = 100, .Penetration = 5});
    // Both fly down the middle. A hit by the bullet would show as 100 more; the arc takes 10, then
    // 90 percent of that, and misses the zombie at x = 2.
    Provide("light_arc")->Setup(Math::kForward, {.Owner = Player(), .Damage = 10, .Penetration = 5, .SpeedFactor = 4});
    ExpectWounds(zombies, {10, 9, 0});
}

TEST_F(ProjectileTest, AGrenadeExplodesOnceOnZombiesOrAfterItsFuseOnTheFloor) {
    const std::vector zombies{AddZombie({-0.36f, 0, 4}), AddZombie({0.36f, 0, 4})};
    Provide("grenade").As<GrenadeBullet>()->Setup(zombies[0], Math::kForward, {.Owner = Player(), .Damage = 10}, 3);
    ExpectWounds(zombies, {10, 10});

    // The top of this floor is at 0, as its centre is at -1 and it is 2 high. The second grenade
    // gets no direction and drops beside the zombies, so it has to bounce before it explodes.
    Spawn(R"({"layer": "Ground", "position": [200, -1, 200], "BoxCollider": {"size": [40, 2, 40]}})");
    Audio::TakePlayedNames();
    Provide("grenade", {2, 1, 4}).As<GrenadeBullet>()->Setup(zombies[0], Vec3(0), {.Owner = Player(), .Damage = 10}, 3);
    ASSERT_TRUE(RunUntil([] { return Audio::PlayingCount("Grenade_Bounce") > 0; }, 2));
    RunSeconds(0.1);
    EXPECT_EQ(Wound(zombies[0]), 0);
    ExpectWounds(zombies, {10, 10});
}

TEST_F(ProjectileTest, AHomingBulletCommitsAtLaunchAndStunsOrKillsOnArrival) {
    const ZombiePtr strong = AddZombie({5, 0, 5});
    const ZombiePtr weak = AddZombie({-5, 0, 5}, EZombieType::NORMAL, 1);
    Provide("homing_bullet")->Setup(strong, {.Owner = Player(), .Damage = 10, .StunDuration = 3});
    Mount("homing_rifle")->ShootNPC(weak, 10);
    // No frame has run yet, so the damage was taken at launch. The weak zombie is doomed but alive
    // until the bullet arrives, and two shots at it must give a single kill.
    EXPECT_FLOAT_EQ(Wound(strong), 10);
    EXPECT_TRUE(weak->WillDie() && !weak->IsDead());
    Mount("homing_rifle")->ShootNPC(weak, 10);

    const int kills = Save().AllWeaponData[WeaponType::RIFLE].KillCount;
    ExpectWounds({strong}, {10});
    EXPECT_GT(strong->StunTimer, 2);
    EXPECT_EQ(Save().AllWeaponData[WeaponType::RIFLE].KillCount, kills + 1);

    const Ref<BulletBase> bullet = Provide("homing_bullet");
    EXPECT_THROW(bullet->Setup(Math::kForward, {}), std::logic_error);
}

TEST_F(ProjectileTest, AShurikenBouncesToTheNearestOtherZombie) {
    // The second zombie is 1 away from the first and 2 from the third, so the last bounce goes
    // back and the first takes 10 + 10. A lone target is hit once, whatever is left of Hits.
    const std::vector zombies{AddZombie({0, 0, 4}), AddZombie({1, 0, 4}), AddZombie({3, 0, 4})};
    Provide("shuriken")->Setup(zombies[0], {.Owner = Player(), .Damage = 10, .Hits = 3});
    ExpectWounds(zombies, {20, 10, 0});

    const ZombiePtr alone = AddZombie({-9, 0, 4});
    Provide("shuriken")->Setup(alone, {.Owner = Player(), .Damage = 10, .Hits = 3});
    ExpectWounds({alone}, {10});
}

TEST_F(ProjectileTest, AHammerStrikesOnlySoManyBoltsAndSparesItsOwnTarget) {
    const std::vector zombies = AddLine(4, 1);
    // Two hits allow two bolts of 60 percent, which go to the second and third zombie, so the
    // fourth gets none.
    Provide("thunder_hammer")->Setup(zombies[0], {.Owner = Player(), .Damage = 10, .Hits = 2});
    ExpectWounds(zombies, {10, 6, 6, 0});
}

TEST_F(ProjectileTest, TheArcWeaponChainsWeakerWithEachGeneration) {
    const std::vector zombies{AddZombie({0, 0, 4}), AddZombie({0, 0, 6.5f}), AddZombie({0, 0, 9.5f}),
                              AddZombie({0, 0, 12.5f})};
    const Ref<WeaponBase> tesla = Mount("tesla");
    EXPECT_TRUE(tesla->ShootNPC(zombies[0], 100));
    EXPECT_FLOAT_EQ(Wound(zombies[0]), 100);
    // The chain must outlive its weapon. It carries 100, 60 and 36, so the first zombie ends at
    // 100 + 36.
    tesla->WeaponObject().Destroy();
    // The second generation also forks back to the first zombie.
    ExpectWounds(zombies, {136, 60, 36, 0});
}

TEST_F(ProjectileTest, AnArcGoesOnFromAZombieThatItKillsButNotFromADoomedOne) {
    const ZombiePtr doomed = AddZombie({0, 0, 3}, EZombieType::NORMAL, 1);
    const ZombiePtr weak = AddZombie({1, 0, 3}, EZombieType::NORMAL, 1);
    const ZombiePtr bystander = AddZombie({0, 0, 5});
    const Ref<WeaponBase> tesla = Mount("tesla");
    // A launched shot of 5 against 1 health dooms this zombie, so the arc must neither kill it nor
    // go on from it. The weak one dies of the arc itself, which then passes 60 percent to the
    // bystander.
    doomed->ShotLaunched(5);
    tesla->ShootNPC(doomed, 100);
    ExpectWounds({bystander}, {0});
    EXPECT_FALSE(doomed->IsDead());

    tesla->ShootNPC(weak, 100);
    EXPECT_TRUE(weak->IsDead());
    ExpectWounds({bystander}, {60});
}

} // namespace
