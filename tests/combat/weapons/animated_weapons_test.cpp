/*
 * Tests blades and thrown weapons, which act through an animation: Fire starts an attack, and the
 * blow or the projectile follows some frames later. The tests therefore run until a wound, a
 * bullet in flight or the idle arm state shows up. They cover the pace, the choice of target, what
 * ends an attack, and what has to live on after the weapon that launched it is gone.
 */
#include "combat/projectiles/bell_bullets.h"
#include "combat/weapons/throwable_weapons.h"
#include "economy/skins/player_skin.h"
#include "engine/animation/animator.h"
#include "engine/particles/particle_system.h"
#include "support/weapon_test.h"

using enum WeaponType;

namespace {

class AnimatedWeaponTest : public WeaponTest {
protected:
    // Layer 1 of the animator carries the arm, which is in Idle_Upper when no attack is left.
    static std::string ArmState() { return std::string(Player().Animator()->CurrentState(1).name); }
};

TEST_F(AnimatedWeaponTest, TheKatanaCutsTheFrontRowOfItsConeAndRestsWhenNothingIsLeft) {
    const ZombiePtr nearest = AddZombie({0, 0, 1.8f}, EZombieType::NORMAL, 1);
    const ZombiePtr aside = AddZombie({2, 0, 2}, EZombieType::NORMAL, 1);
    const ZombiePtr secondRow = AddZombie({0, 0, 3.7f}, EZombieType::NORMAL, 1);
    const ZombiePtr outsideTheCone = AddZombie({-2.6f, 0, -0.6f});
    const Ref<WeaponBase> katana = Equip(KATANA);
    EXPECT_THROW(katana->ShootNPC(nearest, 1), std::logic_error);

    // One call has to be enough: the first cut takes nearest and aside together, and the katana
    // goes on to secondRow by itself before the arm rests.
    Fire(katana, nearest);
    ASSERT_TRUE(RunUntil([&] { return nearest->IsDead(); }, 2));
    EXPECT_TRUE(aside->IsDead());
    EXPECT_FALSE(secondRow->IsDead());

    EXPECT_TRUE(RunUntil([] { return ArmState() == "Idle_Upper"; }, 4));
    EXPECT_TRUE(secondRow->IsDead());
    EXPECT_EQ(Wound(outsideTheCone), 0);
}

TEST_F(AnimatedWeaponTest, BlowsComeAtTheFireRateHoweverOftenItIsAsked) {
    const ZombiePtr zombie = AddZombie({0, 0, 2.5f}, EZombieType::NORMAL, 1e4f);
    for (const WeaponType type : {KATANA, SHURIKEN}) {
        SCOPED_TRACE(EnumName(type));
        const Ref<WeaponBase> weapon = Equip(type, 13);
        Manager().UpgradeWeapon(type); // Felt at once.
        zombie->Health = zombie->MaxHealth;
        // Fire is asked in each of 300 frames, 5 seconds at 60 a second, yet the damage divided by
        // that of one blow must come to about 5 * FireRateFactor. The tolerance leaves room for
        // one blow more or less.
        for (int frame = 0; frame < 5 * 60; ++frame) {
            Fire(weapon, zombie);
            RunFrames();
        }
        EXPECT_NEAR(Wound(zombie) / weapon->GetBaseDamage(), 5 * weapon->FireRateFactor(), 1.1);
    }
}

TEST_F(AnimatedWeaponTest, ANewSkinSetsThePaceOfTheWeaponInHand) {
    const auto pace = [](EPlayerSkinType skin) {
        Shortcuts::Get<PlayerSkin>()->ApplySkin(skin);
        return Player().Animator()->GetFloat("AttackSpeedMult");
    };
    for (const WeaponType type : {KATANA, SHURIKEN}) {
        Equip(type);
        const float usual = pace(EPlayerSkinType::ALIEN);
        EXPECT_FLOAT_EQ(pace(EPlayerSkinType::NINJA), usual * Player().GetFireRate()) << EnumName(type);
        // At a rate of 1 the comparison above would also pass for a skin that changes nothing.
        EXPECT_GT(Player().GetFireRate(), 1);
    }
}

TEST_F(AnimatedWeaponTest, ALockOnMovingOrShootingEndsTheAttack) {
    for (const WeaponType type : {KATANA, LIGHT_SABER, SHURIKEN}) {
        for (TokenStack* lock : {&Player().PreventMove, &Player().PreventShoot}) {
            SCOPED_TRACE(fmt::format("{} {}", EnumName(type), lock == &Player().PreventMove));
            Equip(type);
            const ZombiePtr zombie = AddZombie({0, 0, 2}, EZombieType::NORMAL, 1e6f);
            // Shooting is free only within a round: the token comes off here and goes back on at
            // the end. Fire is not called, so the player attacks by himself.
            Player().PreventShoot.RemoveToken(this);
            ASSERT_TRUE(RunUntil([&] { return Wound(zombie) > 0; }, 3));
            lock->AddToken(this);
            // What has left the hand still flies.
            RunSeconds(1);
            const float wound = Wound(zombie);
            RunSeconds(2);
            EXPECT_EQ(Wound(zombie), wound);
            Shortcuts::Get<CrowdController>()->UnregisterZombie(*zombie, true);
            lock->RemoveToken(this);
            Player().PreventShoot.AddToken(this);
        }
    }
}

TEST_F(AnimatedWeaponTest, AGoldenBladeHasOneGoldenSlashThatGoesWithIt) {
    const auto slashes = [] {
        auto systems = Player().GetAnchor()->GetComponentsInChildren<ParticleSystem>();
        // Other particle systems may hang on the anchor, so only those named Slash are counted.
        std::erase_if(systems, [](const auto& system) { return system->Owner().Name() != "Slash"; });
        return systems;
    };
    Save().AllWeaponData[KATANA].IsGolden = true;
    Fire(Equip(KATANA, 15), AddZombie({0, 0, 2.5f}));
    RunSeconds(0.5);
    ASSERT_EQ(slashes().size(), 1u);
    EXPECT_EQ(slashes()[0]->StartColor(), Color::Named("gold"));
    Equip(RIFLE);
    EXPECT_TRUE(slashes().empty());
}

TEST_F(AnimatedWeaponTest, AThrowGoesToTheLatestTargetAndTheHandIsRefilledAfterwards) {
    const ZombiePtr first = AddZombie({-6, 0, 5});
    const ZombiePtr latest = AddZombie({6, 0, 5});
    const Ref<WeaponBase> hammer = Equip(THUNDER_HAMMER);
    const Ref<Object> held = hammer->WeaponObject().Find("Model/Tier1");
    Fire(hammer, first);
    // This comes before the hand lets go, so the throw has to turn to latest and spare first.
    Fire(hammer, latest);
    ASSERT_TRUE(RunUntil([] { return !InFlight().empty(); }, 1));
    // The held model is scaled to nothing while the hammer flies and has to be back at full size
    // afterwards, even though Shoot is called without a target in between.
    EXPECT_EQ(held->LocalScale(), Vec3(0));
    EXPECT_EQ(InFlight()[0]->Info().Hits, 3);

    hammer->Shoot({}, 1, 1);
    RunSeconds(2);
    EXPECT_EQ(held->LocalScale(), Vec3(1));
    EXPECT_EQ(Wound(first), 0);
    EXPECT_FLOAT_EQ(Wound(latest), 3);
}

TEST_F(AnimatedWeaponTest, HoldingThePlayerStillEndsHisThrowsButNotThatOfTheDynamite) {
    const ZombiePtr zombie = AddZombie({0, 0, 6});
    Fire(Equip(SHURIKEN), zombie);
    ASSERT_TRUE(RunUntil([&] { return Wound(zombie) > 0; }, 2));
    Player().PreventMove.AddToken(this);
    const float wound = Wound(zombie);
    RunSeconds(3);
    EXPECT_EQ(Wound(zombie), wound);

    // The PreventMove token is still held, so the dynamite has to be thrown despite it.
    Fire(Equip(DYNAMITE), zombie);
    EXPECT_TRUE(RunUntil([] { return !InFlight<BellExplosiveBullet>().empty(); }, 2));
}

TEST_F(AnimatedWeaponTest, TheDynamiteIsGoneAsItIsThrownButItsChargeFliesOn) {
    // This is the weapon to fall back on, as the dynamite is gone once it is thrown.
    Manager().UnlockWeapon(SHURIKEN);
    Equip(SHURIKEN);
    Shortcuts::Get<CrowdController>()->InitLevel(5, 1);
    const float health = Shortcuts::Get<CrowdController>()->BaseZombieHealth();
    const std::vector zombies{AddZombie({0, 0, 5}), AddZombie({12, 0, 0}, EZombieType::NORMAL, health),
                              AddZombie({12, 0, 3}, EZombieType::NORMAL, health)};
    const auto dynamite = Equip(DYNAMITE).As<ThrowableDynamite>();
    // The slot stays readable after the weapon is gone, which is how the test learns of the throw.
    const ThrowableDynamite::BulletSlot thrown = dynamite->WatchLastBullet();
    // The override wins over the list, so the charge goes to x = 12 and spares zombies[0], while
    // zombies[2], 3 units from that spot, is caught too.
    dynamite->OverrideTargetPosition(zombies[1]->Position());
    dynamite->UseAsPowerup(zombies, 1, 0);

    ASSERT_TRUE(RunUntil([&] { return bool(*thrown); }, 1));
    EXPECT_FALSE(dynamite);
    EXPECT_EQ(Player().CurrentWeapon()->WeaponType(), SHURIKEN);
    RunSeconds(1);
    EXPECT_EQ(Wound(zombies[0]), 0);
    EXPECT_TRUE(zombies[1]->IsDead() && zombies[2]->KilledByDynamite);
    EXPECT_EQ(Save().AllWeaponData[DYNAMITE].KillCount, 2);
    EXPECT_EQ(ArmState(), "Idle_Upper");
}

TEST_F(AnimatedWeaponTest, TheDynamiteOfTheFirstLevelHurtsNobody) {
    // At level index 0 the charge still flies and ends but must take no health.
    Shortcuts::LevelManager().SetCurrentLevelIndex(0);
    const ZombiePtr zombie = AddZombie({0, 0, 5});
    Fire(Equip(DYNAMITE), zombie);
    ASSERT_TRUE(RunUntil([] { return !InFlight().empty(); }, 1));
    ASSERT_TRUE(RunUntil([] { return InFlight().empty(); }, 1));
    EXPECT_EQ(Wound(zombie), 0);
}

TEST_F(AnimatedWeaponTest, ABananaLandsShortAndSplitsOnceEvenWithoutItsWeapon) {
    const ZombiePtr zombie = AddZombie({0, 0, 8});
    Fire(Equip(BANANA, 1), zombie);
    ASSERT_TRUE(RunUntil([] { return !InFlight().empty(); }, 1));
    const Ref<BulletBase> banana = InFlight()[0];
    Player().SwitchToWeapon(RIFLE, true);
    ASSERT_TRUE(RunUntil([&] { return Wound(zombie) > 0; }, 1));
    // The zombie is at 8, and the banana has to come down one unit before it.
    EXPECT_NEAR(glm::distance(banana->Position(), kField + Vec3(0, 0, 7)), 0, 0.1f);

    int tinyBananas = 0;
    std::vector<Ref<BulletBase>> before{banana};
    // A bullet is new if it was not in flight one frame earlier. Frames advance after the body, so
    // those born in the frame of the first wound are counted too. Four in all means that the small
    // ones do not split again.
    for (int frame = 0; frame < 90; ++frame, RunFrames()) {
        for (const Ref<BulletBase>& bullet : InFlight()) {
            if (std::ranges::find(before, bullet) == before.end()) {
                ++tinyBananas;
                EXPECT_FLOAT_EQ(bullet->Info().Damage, 5.85f / 2);
            }
        }
        before = InFlight();
    }
    EXPECT_EQ(tinyBananas, 4);
    EXPECT_TRUE(InFlight().empty());
}

} // namespace
