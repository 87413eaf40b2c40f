/*
 * Exercises the powerups through the player in a running level, with whatever ends or interrupts
 * them: death, revival, the lobby or a tank. A test selects a powerup from the manager, runs
 * frames, and then reads zombies, projectiles, saved counters or the player's own state. Much of
 * it concerns what has to be given back afterwards: the weapon in hand, the permission to shoot,
 * speed, scale and visibility. Shooting is blocked by tokens on PreventShoot, and several tests
 * take one so that the rifle adds no damage of its own.
 */
#include "combat/player/player_movement.h"
#include "combat/powerups/powerup.h"
#include "combat/powerups/powerup_effects.h"
#include "combat/powerups/powerups_manager.h"
#include "combat/powerups/tank.h"
#include "combat/projectiles/bell_bullets.h"
#include "combat/weapons/weapon_base.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene.h"
#include "support/player_test.h"

namespace {

using enum PowerupType;

/// A running level, in which the player stands on open ground that its zombies do not reach.
class Powerups : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        EnterState(EGameState::INGAME);
    }

    static PowerupsManager& Manager() { return *Shortcuts::Get<PowerupsManager>(); }
    static Object& Shield() { return *Player().Owner().FindDescendant("Shield"); }

    // UsePowerup names no type and acts on what was selected, so the selection has to come first.
    void Use(PowerupType type) {
        Player().OnPowerupSelect(Manager().GetPowerup(type));
        RunFrames(2);
        Player().UsePowerup();
    }
    void HoldFire() { Player().PreventShoot.AddToken(this); }
    static void Die() { Player().Die(EZombieType::NORMAL, 0); }

    void Revive() {
        Player().Revive();
        EnterState(EGameState::INGAME);
    }

    // HasToken names no owner here, so a token left over from HoldFire fails this too. The last
    // check is a real shot.
    void ExpectToFireTheRifle() {
        EXPECT_FALSE(Player().PreventShoot.HasToken());
        ASSERT_EQ(Player().CurrentWeapon()->WeaponType(), WeaponType::RIFLE);
        EXPECT_EQ(Save().CurrentWeapon, WeaponType::RIFLE);
        EXPECT_TRUE(Player().CurrentWeapon()->WeaponObject().IsActive());
        EXPECT_FALSE(Player().Animator()->HasState("Throw"));
        // After the revive's shock wave.
        RunSeconds(1.5);
        const ZombiePtr target = AddZombie({0, 0, -2.5f});
        EXPECT_TRUE(RunUntil([&] { return target->Health < target->MaxHealth; }, 2));
    }
};

TEST_F(Powerups, LevelsOfferThemByTheListAndThenByTheFrequency) {
    // The listed levels come first, in any order, then steps of the frequency from the highest
    // one. With "2_5" and 3 that gives 2, 5, 5 + 3 = 8 and 11. A frequency of 0 adds nothing, and
    // the sign is ignored, so 8 with -2 leads to 10. A list with a gap, as in "5__10", offers
    // nothing and logs one error.
    const struct {
        const char* levels;
        int frequency;
        std::vector<int> offered;
    } kCases[] = {{"2_5", 3, {2, 5, 8, 11}}, {"9_3", 0, {3, 9}}, {"8", -2, {8, 10}}, {"5__10", 1, {}}, {"", 1, {}}};
    for (const auto& [levels, frequency, offered] : kCases) {
        Manager().Owner().Destroy();
        RunFrames();
        Parameters().PowersLevels.SetValueFromABTest(levels);
        Parameters().PowersFrequency.SetValueFromABTest(frequency);
        Spawn(R"({"PowerupsManager": {"m_PowerupTexture": "star", "m_powerupsList": ["fury"]}})");
        std::vector<int> found;
        for (int index = 0; index < 12; ++index) {
            Shortcuts::LevelManager().SetCurrentLevelIndex(index);
            if (Manager().IsCurrentLevelPowerup())
                found.push_back(index);
        }
        EXPECT_EQ(found, offered) << levels;
        EXPECT_EQ(TakeErrors().size(), offered.empty() ? 1u : 0u) << levels;
    }
    // The spawned manager lists only fury, so it answers even NONE with it.
    EXPECT_EQ(Manager().GetPowerup(NONE)->PowerupType, FURY);
}

TEST_F(Powerups, EveryShippedOneCanBeUsed) {
    for (const PowerupType type : {STUN, STRIKE, SHIELD, TANK, DYNAMITE, FURY, MINE, METEOR, NONE}) {
        const Powerup& powerup = *Manager().GetPowerup(type);
        ASSERT_EQ(powerup.PowerupType, type);
        EXPECT_EQ(powerup.PowerupRange > 0, type != METEOR && type != NONE) << EnumName(type);
        EXPECT_EQ(powerup.WeightedProbability > 0, type != NONE) << EnumName(type);
        EXPECT_EQ(powerup.IsTimerEnabled && powerup.PowerupTime > 0, type == TANK || type == FURY) << EnumName(type);
    }
    EXPECT_LE(Manager().GetPowerup(DYNAMITE)->PowerupRange,
              Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(WeaponType::DYNAMITE)->ShootRange);
}

TEST_F(Powerups, AMissileTakesAThirdOfAToughZombieButNothingOnceThePlayerIsDead) {
    HoldFire();
    const ZombiePtr zombie = AddZombie({4, 0, 0}, EZombieType::NORMAL, 9000);
    Use(STRIKE);
    ASSERT_TRUE(RunUntil([&] { return zombie->Health < 9000; }, 2));
    // One missile takes 9000 / 3 = 3000. Whatever is left of the strike after the death must not
    // touch the other 6000.
    EXPECT_EQ(zombie->Health, 6000);
    Player().ForceDeath();
    EXPECT_TRUE(RunUntil([] { return Scenes::FindAll<AirStrike>().empty(); }, 5));
    EXPECT_EQ(zombie->Health, 6000);
}

TEST_F(Powerups, TheGrenadeReplacesALongerStunAndSparesTheDistant) {
    const ZombiePtr near = AddZombie({4, 0, 0});
    const ZombiePtr far = AddZombie({-20, 0, 0});
    // This stun is there to be replaced: had the 100 seconds survived the grenade, near would
    // still be stunned after ApplyStun is given StunDuration at the end.
    near->SetStunDuration(100);
    Use(STUN);
    RunSeconds(1.5);
    EXPECT_FALSE(far->IsStunned());
    near->ApplyStun(Parameters().StunDuration);
    EXPECT_FALSE(near->IsStunned());
}

TEST_F(Powerups, MinesAvoidWallsArmOnTheGroundAndAreClearedHarmlessly) {
    HoldFire();
    AddWall({1.7f, 0, 0});
    Use(MINE);
    RunSeconds(1.5);
    const auto mines = Scenes::FindAll<Mine>();
    ASSERT_EQ(std::ssize(mines), Parameters().MaximumMinesToPlace.Value());
    const float radius = Parameters().MineSpawnRadius;
    for (const Ref<Mine>& mine : mines) {
        EXPECT_NEAR(glm::distance(mine->Position(), kField), radius, 0.1f);
        // The wall lies toward +X. A mine on the circle within about 26 degrees of that direction
        // would reach 0.9 of the radius in x and fail here.
        EXPECT_LT(mine->Position().x - kField.x, radius * 0.9f);
    }

    // One unit outside the ring, so a mine catches it quickly. Fire is held, so the wound comes
    // from a mine, and others must remain for the lobby to clear.
    const ZombiePtr zombie = AddZombie({-radius - 1, 0, 0});
    RunSeconds(0.3);
    EXPECT_LT(zombie->Health, zombie->MaxHealth);
    EXPECT_FALSE(Scenes::FindAll<Mine>().empty());
    EnterState(EGameState::LOBBY);
    RunFrames();
    EXPECT_TRUE(Scenes::FindAll<Mine>().empty());
}

TEST_F(Powerups, MeteorsFallUntilADeathAndAgainAfterTheRevive) {
    const auto isFalling = [] { return !Scenes::FindAll<MeteorShower>().empty(); };
    // Meteors need no UsePowerup, as selecting starts them. The revive has to start them again
    // without a new selection.
    Player().OnPowerupSelect(Manager().GetPowerup(METEOR));
    ASSERT_TRUE(RunUntil(isFalling, 1));
    Player().ForceDeath();
    ASSERT_TRUE(RunUntil(std::not_fn(isFalling), 5.2));
    Player().Revive();
    ASSERT_TRUE(RunUntil(isFalling, 1));
    EnterState(EGameState::LOBBY);
    EXPECT_TRUE(RunUntil(std::not_fn(isFalling), 5.2));
}

TEST_F(Powerups, OneCountsAsUsedOnceAlsoWithoutAButton) {
    Player().OnPowerupSelect(Manager().GetPowerup(METEOR));
    Player().Revive();
    EXPECT_EQ(Save().PowerupUsedCount, 1);
    Use(SHIELD);
    EXPECT_EQ(Save().PowerupUsedCount, 2);
    Player().OnPowerupSelect(Manager().GetPowerup(NONE));
    EXPECT_EQ(Save().PowerupUsedCount, 2);
}

TEST_F(Powerups, AGrenadeIsThrownByTheBareHand) {
    const ZombiePtr zombie = AddZombie({0, 0, 2}, EZombieType::NORMAL, 1e6f);
    const auto isHurt = [&] { return zombie->Health < zombie->MaxHealth; };
    for (const WeaponType blade : {WeaponType::KATANA, WeaponType::LIGHT_SABER}) {
        Player().SwitchToWeapon(blade, true);
        // Proves that the blade reaches the zombie, as otherwise the check after the throw would
        // mean nothing. The second after HoldFire lets a blow under way finish before the health
        // is restored.
        ASSERT_TRUE(RunUntil(isHurt, 3));
        HoldFire();
        RunSeconds(1);
        zombie->Health = zombie->MaxHealth;
        Use(STUN);
        RunSeconds(1.5);
        EXPECT_FALSE(isHurt()) << EnumName(blade);
        Player().PreventShoot.RemoveToken(this);
    }
}

class InterruptedThrow : public Powerups, public testing::WithParamInterface<PowerupType> {};

TEST_P(InterruptedThrow, DeathGivesTheWeaponBack) {
    AddZombie({4, 0, 0});
    Use(GetParam());
    // Still inside the throw, which holds a token on PreventShoot. Death must drop that token, or
    // the revived player could not fire.
    RunSeconds(0.3);
    ASSERT_TRUE(Player().PreventShoot.HasToken());
    Die();
    RunSeconds(1);
    Revive();
    ExpectToFireTheRifle();
}

INSTANTIATE_TEST_SUITE_P(Of, InterruptedThrow, testing::Values(STUN, MINE, DYNAMITE));

TEST_F(Powerups, DynamiteThatFindsNoTargetGivesTheWeaponBack) {
    const ZombiePtr zombie = AddZombie({4, 0, 0});
    Use(DYNAMITE);
    // The target disappears between the use and the throw, so the dynamite has nobody to fly to
    // and must still free the hand.
    Shortcuts::Get<CrowdController>()->UnregisterZombie(*zombie, true);
    RunSeconds(0.5);
    ExpectToFireTheRifle();
}

TEST_F(Powerups, AShieldTakesOneHitAndANewOneOutlastsTheFadeOfTheLast) {
    Use(SHIELD);
    RunSeconds(1);
    Player().TakeDamage(EZombieType::NORMAL, 1, 0);
    EXPECT_EQ(Player().Health(), Player().MaxHealth());
    EXPECT_FALSE(Player().IsShielded());
    // The broken shield is still fading when the new one is applied. The end of that fade must not
    // switch off the Shield object they share.
    RunSeconds(0.2);
    Player().ApplyShield();
    RunSeconds(1);
    EXPECT_TRUE(Shield().IsActive());

    // This one was not the powerup's.
    EnterState(EGameState::LOBBY);
    EXPECT_TRUE(Player().IsShielded());
}

TEST_F(Powerups, FuryQuickensThePlayerForItsTime) {
    const float speed = Player().PlayerMovement()->MaxSpeed;
    Use(FURY);
    // Full strength has to last for the whole FuryDuration; the way back to normal may take up to
    // 1.2 seconds more.
    RunSeconds(Parameters().FuryDuration);
    EXPECT_FLOAT_EQ(Player().GetFireRate(), Parameters().FuryFireRateMultiplier);
    EXPECT_FLOAT_EQ(Player().PlayerMovement()->MaxSpeed, speed * Parameters().FuryMovementMultiplier);
    RunSeconds(1.2);
    EXPECT_EQ(Player().GetFireRate(), 1);
    EXPECT_EQ(Player().PlayerMovement()->MaxSpeed, speed);
}

TEST_F(Powerups, TheLobbyAndDeathCancelAFuryThatIsStillGrowing) {
    // The lobby goes first because the level can simply be entered again from it, while a death
    // would need a revive. After 0.2 seconds the fury is still building up, and no leftover step
    // of it may raise the rate or the scale later.
    for (const bool dies : {false, true}) {
        Use(FURY);
        RunSeconds(0.2);
        if (dies)
            Die();
        else
            EnterState(EGameState::LOBBY);
        RunSeconds(2.5);
        EXPECT_EQ(Player().GetFireRate(), 1) << dies;
        EXPECT_EQ(Player().CharacterVisual()->LocalScale(), Vec3(1)) << dies;
        if (!dies)
            EnterState(EGameState::INGAME);
    }
}

TEST_F(Powerups, ATankOfAnOfferWaitsForALevelAndOutlastsItsEnd) {
    Use(TANK);
    RunSeconds(1);
    EnterState(EGameState::LOBBY);
    EXPECT_FALSE(Player().IsTankEquipped());

    // This tank is equipped in the lobby, where its time stands still, so 2 seconds later it is at
    // full health. In the level the health runs down over TankEquippedDuration, and half of that
    // leaves 0.5.
    Player().EquipTank(true);
    RunSeconds(2);
    const Ref<Tank> tank = Player().GetComponentInChildren<Tank>();
    EXPECT_EQ(tank->GetHealthPercent(), 1);
    EnterState(EGameState::INGAME);
    RunSeconds(Parameters().TankEquippedDuration / 2);
    EXPECT_NEAR(tank->GetHealthPercent(), 0.5f, 0.01f);
    Player().TakeDamage(EZombieType::NORMAL, 1, 0);
    EXPECT_EQ(Player().Health(), Player().MaxHealth());
    Player().RequestSwitch(WeaponType::KATANA);
    EnterState(EGameState::LOBBY);
    EXPECT_TRUE(Player().IsTankEquipped());

    ASSERT_TRUE(RunUntil([&] { return !tank; }, Parameters().TankEquippedDuration));
    EXPECT_TRUE(Player().CharacterVisual()->IsActive());
    EXPECT_TRUE(Player().HealthBar());
    EXPECT_TRUE(Player().CurrentWeapon()->WeaponWielder);
}

TEST_F(Powerups, ATankShootsWhileItStandsAndCrushesOnlyWhenItMoves) {
    Player().EquipTank(false);
    RunSeconds(0.5);
    // With a million health the boss does not fall to the shots, so its death has to come from
    // being run over. That kill must not be credited to the rifle.
    const ZombiePtr zombie = AddZombie({0, 0, -1}, EZombieType::BOSS, 1e6f);
    RunSeconds(1.5);
    EXPECT_LT(zombie->Health, zombie->MaxHealth);
    EXPECT_FALSE(zombie->IsDead());
    Player().MoveTo(kField + Vec3(0, 0, -3));
    EXPECT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 1));
    EXPECT_EQ(Save().AllWeaponData[WeaponType::RIFLE].KillCount, 0);
}

TEST_F(Powerups, AWeaponThatIsTakenAndImprovedInTheTankComesOutAsItWasMade) {
    Player().EquipTank(false);
    // The visual is hidden once the player is inside, so the grenade launcher is taken and
    // upgraded without having been shown in his hand.
    ASSERT_TRUE(RunUntil([] { return !Player().CharacterVisual()->IsActive(); }, 1));
    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    weapons.UnlockWeapon(WeaponType::GRENADE_LAUNCHER);
    Player().SwitchToWeapon(WeaponType::GRENADE_LAUNCHER, true);
    ASSERT_NO_THROW(weapons.UpgradeWeapon(WeaponType::GRENADE_LAUNCHER));
    weapons.GoldenUpWeapon(WeaponType::GRENADE_LAUNCHER);

    // A throw from in there puts it away before it has ever been in hand.
    Use(MINE);
    Player().DisableTank();
    EXPECT_TRUE(Player().CurrentWeapon()->WeaponObject().IsActive());
    RunSeconds(1);
    EXPECT_EQ(Player().CurrentWeapon()->GetBaseDamage(), Player().CurrentWeapon()->GetUpgradeDamage(1));
}

TEST_F(Powerups, ARocketOutlivesItsTank) {
    const ZombiePtr zombie = AddZombie({0, 0, 7.5f});
    // Silences the rifle but not the tank, so the damage after DisableTank has to come from a
    // rocket already in flight.
    HoldFire();
    Player().EquipTank(false);
    ASSERT_TRUE(RunUntil([] { return !Player().CharacterVisual()->IsActive(); }, 1));
    RunFrames(2);
    Player().DisableTank();
    ASSERT_TRUE(RunUntil([&] { return zombie->Health < zombie->MaxHealth; }, 2));
    EXPECT_FALSE(Player().GetComponentInChildren<Tank>(Inactive::Include));
}

TEST_F(Powerups, WhatIsBeingThrownFliesAlthoughATankComesDown) {
    for (const PowerupType type : {STUN, MINE, DYNAMITE}) {
        for (const float delay : {0.05f, 0.2f}) {
            SCOPED_TRACE(fmt::format("{} after {} s", EnumName(type), delay));
            AddZombie({4, 0, 0}, EZombieType::NORMAL, 9000);
            Use(type);
            RunSeconds(delay);
            Player().EquipTank(false);
            // No frame has run since EquipTank. If the throw had not left the hand by then,
            // boarding has to launch it rather than drop it.
            EXPECT_FALSE(Scenes::FindAll<StunGrenade>().empty() && Scenes::FindAll<Mine>().empty() &&
                         Scenes::FindAll<BellExplosiveBullet>().empty());
            Player().DisableTank();
            EnterState(EGameState::LOBBY);
            EnterState(EGameState::INGAME);
            ExpectToFireTheRifle();
        }
    }
}

TEST_F(Powerups, ATankThatIsDisabledAsItDropsNeverLands) {
    int landings = 0;
    Player().OnTankEquipped.Add(this, [&] { ++landings; });
    Player().EquipTank(true);
    RunSeconds(0.2);
    // The landing still pending has to be cancelled too, as a late one would report a tank to a
    // player who is on foot again.
    Player().DisableTank();
    EXPECT_FALSE(Player().HasPreventMove());
    RunSeconds(1);
    EXPECT_EQ(landings, 0);
    EXPECT_TRUE(Player().CharacterVisual()->IsActive());
}

TEST_F(Powerups, ATankThatIsLeavingSparesTheNext) {
    Parameters().TankEquippedDuration.SetValueFromABTest(2.0f);
    Player().EquipTank(true);
    // IsTankEquipped turns false while the old tank is still on its way out. Its removal must take
    // only itself, so a second later exactly one Tank remains, counting inactive ones.
    ASSERT_TRUE(RunUntil([] { return !Player().IsTankEquipped(); }, 3));
    Player().EquipTank(true);
    RunSeconds(1);
    EXPECT_TRUE(Player().IsTankEquipped());
    EXPECT_EQ(Player().GetComponentsInChildren<Tank>(Inactive::Include).size(), 1u);
}

} // namespace
