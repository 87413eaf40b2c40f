#include "combat/projectiles/bullet_provider.h"
#include "combat/weapons/weapon_level_visual_handler.h"
#include "core/pools/master_pool.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/particles/particle_system.h"
#include "support/weapon_test.h"
#include "ui_framework/localisation/i18n.h"
#include "world/modes/infinite_mode.h"

using enum WeaponType;
using WeaponBaseTest = WeaponTest;

TEST_F(WeaponBaseTest, LevelsSetTheFactorsAndEachWeaponsPerk) {
    const struct {
        WeaponType type;
        int level;
        float damage, rate;
    } rows[] = {
        {RIFLE, 0, 1, 4.8f},      {RIFLE, 15, 5.5f, 7.05f}, {RIFLE, 16, 1, 1}, // Beyond the lists.
        {CROSSBOW, 5, 27, 4.15f}, // Its bonus of 0.5 rounds to the even neighbour.
        {CROSSBOW, 6, 32, 5.8f},  {UZI, 2, 2.5f, 10.4f},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(fmt::format("{} {}", EnumName(row.type), row.level));
        const Ref<WeaponBase> weapon = Equip(row.type, row.level);
        EXPECT_FLOAT_EQ(weapon->GetBaseDamage(), row.damage);
        EXPECT_FLOAT_EQ(weapon->GetBaseFireRate(), row.rate);
    }
    EXPECT_FLOAT_EQ(Equip(FLAME_THROWER, 3)->ShootRange, 8);
}

TEST_F(WeaponBaseTest, ThePreviewFollowsTheTemplateAndItsOwnPercentages) {
    Parameters().KatanaDamageUpgradePercentage.SetValueFromABTest(0.5f);
    Parameters().KatanaFireRateUpgradePercentage.SetValueFromABTest(0.1f);
    const Ref<WeaponBase> katana = Equip(KATANA, 9);
    EXPECT_FLOAT_EQ(katana->GetDamageForLevel(2), 1.5f * 2);
    EXPECT_FLOAT_EQ(katana->GetFireRateForLevel(2), 0.75f * 1.2f);
    EXPECT_EQ(katana->GetUnlockCost(), 120);

    EXPECT_EQ(Manager().GetWeaponTemplate(DYNAMITE)->GetUnlockCost(), 1);
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"No unlock cost specified for: DYNAMITE"});
}

TEST_F(WeaponBaseTest, EveryHandWeaponIsCompleteAndFiresAtEveryTierAndInGold) {
    for (const WeaponType type : EnumValues<WeaponType>()) {
        if (!HandWeapon::Find(type))
            continue;
        SCOPED_TRACE(EnumName(type));
        ASSERT_TRUE(Manager().WeaponPlaceholders[type] && Manager().WeaponGoldenPlaceholders[type]);
        const Ref<WeaponBase> source = Manager().GetWeaponTemplate(type);
        EXPECT_EQ(source->WeaponType(), type);
        EXPECT_EQ(source->WeaponRarity, Manager().WeaponRarity[type]);
        EXPECT_TRUE(I18n::HasKey(source->UINameKey) && I18n::HasKey(source->UIDescriptionKey));

        for (const int level : {0, 7, 15}) {
            Save().AllWeaponData[type].IsGolden = level == 15;
            const Ref<WeaponBase> weapon = Equip(type, level);
            EXPECT_FALSE(weapon->Shoot({}, 1, 1));
            EXPECT_EQ(weapon->GoldVFX()->IsEmitting(), level == 15);

            const ZombiePtr zombie = AddZombie({0, 0, 3}, EZombieType::NORMAL, 0.4f);
            Player().PreventShoot.RemoveToken(this);
            EXPECT_TRUE(RunUntil([&] { return zombie->IsDead(); }, 6)) << level;
            Player().PreventShoot.AddToken(this);
            if (weapon)
                weapon->Shoot({}, 1, 1);
            EXPECT_TRUE(RunUntil([] { return InFlight().empty(); }, 6)) << level;
        }
    }
}

TEST_F(WeaponBaseTest, TheModelChangesEveryFiveLevelsUpToTheThird) {
    const Ref<WeaponBase> rifle = Equip(RIFLE, 9);
    const auto shown = [&] {
        std::string names;
        for (const Ref<Object>& tier : rifle->WeaponObject().Find("Model")->Children())
            names += tier->IsActive() ? tier->Name() : "";
        return names;
    };
    EXPECT_EQ(shown(), "Tier2");
    Manager().UpgradeWeapon(RIFLE);
    EXPECT_EQ(shown(), "Tier3");

    Save().AllWeaponData[RIFLE].Level = 19;
    Manager().UpgradeWeapon(RIFLE);
    EXPECT_EQ(shown(), "Tier3");
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_FALSE(errors.empty());
    EXPECT_EQ(errors.front(), "INVALID WEAPON VISUAL INDEX FOR WEAPON TYPE: RIFLE");
}

TEST_F(WeaponBaseTest, TurningGoldKeepsThePoolOfAnotherRifleAndMixesNoBullets) {
    const ZombiePtr zombie = AddZombie({0, 0, 9});
    const Ref<WeaponBase> mine = Equip(RIFLE);
    const Ref<WeaponBase> other = Mount("rifle");
    const Ref<BulletBase> plain = other->GetComponent<BulletProvider>()->CurrentTemplate();
    const std::size_t pooled = MasterPool::GetAllObjectsInPool(plain).size();
    Fire(mine, zombie);
    const Ref<BulletBase> early = InFlight().at(0);

    Manager().GoldenUpWeapon(RIFLE);
    EXPECT_EQ(mine->GetComponentInChildren<Renderer>()->GetMaterial(), Manager().GoldenWeaponMaterial());
    EXPECT_NE(mine->GetComponent<BulletProvider>()->CurrentTemplate(), plain);
    other->ShootNPC(zombie, 1);
    Fire(mine, zombie);
    RunSeconds(1);

    EXPECT_FLOAT_EQ(Wound(zombie), 3);
    const auto idle = MasterPool::GetAllObjectsInPool(plain);
    EXPECT_EQ(idle.size(), pooled);
    EXPECT_NE(std::ranges::find(idle, early), idle.end());
}

TEST_F(WeaponBaseTest, ABulletWhosePoolWasClosedInFlightStillHitsAndThenGoes) {
    const ZombiePtr zombie = AddZombie({0, 0, 9});
    Fire(Equip(DESERT_EAGLE), zombie);
    const Ref<BulletBase> bullet = InFlight().at(0);
    Manager().GoldenUpWeapon(DESERT_EAGLE);
    RunSeconds(1);
    EXPECT_FLOAT_EQ(Wound(zombie), 4);
    EXPECT_FALSE(bullet);
}

TEST_F(WeaponBaseTest, AWeaponThatIsTakenUpAgainDuringARunIsNoBetterThanBefore) {
    const ZombiePtr zombie = AddZombie({0, 0, 5});
    Equip(SHOTGUN, 12);
    const auto pellets = [&] {
        RunSeconds(2);
        Fire(Player().CurrentWeapon(), zombie);
        return InFlight().size();
    };
    const std::size_t usual = pellets();
    Shortcuts::Get<InfiniteMode>()->SetIsInInfiniteMode(true);
    Player().SwitchInfiniteMode(true);
    const std::size_t first = pellets();
    EXPECT_LT(first, usual);
    Player().SwitchToWeapon(DYNAMITE, true);
    Player().SwitchToWeapon(SHOTGUN, true);
    EXPECT_EQ(pellets(), first);
}

TEST_F(WeaponBaseTest, ARunsUpgradesGoOnPastTheListsAlsoForANewWeapon) {
    Shortcuts::Get<InfiniteMode>()->SetIsInInfiniteMode(true);
    UpgradeSystem& upgrades = *Shortcuts::Get<UpgradeSystem>();
    upgrades.SetUpgradeLevel(EUpgradeType::FIRE_RATE, 5);
    const Ref<WeaponBase> upgraded = Equip(RIFLE, 12);
    EXPECT_FLOAT_EQ(upgraded->GetBaseDamage(), 1);
    EXPECT_FLOAT_EQ(upgraded->GetBaseFireRate(), 5.55f);

    upgrades.SetUpgradeLevel(EUpgradeType::DAMAGE, 17);
    upgraded->UpgradeFireDamage();
    EXPECT_FLOAT_EQ(upgraded->GetBaseDamage(), 6.1f);
    EXPECT_FLOAT_EQ(Equip(RIFLE, 12)->GetBaseDamage(), 6.1f);

    // These two work out their rate themselves.
    Parameters().MinigunChargeDurationFormula.SetValueFromABTest("0");
    for (const auto& [type, rate] : {std::pair{UZI, 13.2f}, {MINIGUN, 17.6f}}) {
        SCOPED_TRACE(EnumName(type));
        upgrades.SetUpgradeLevel(EUpgradeType::FIRE_RATE, 5);
        const Ref<WeaponBase> weapon = Equip(type, 5);
        upgrades.SetUpgradeLevel(EUpgradeType::FIRE_RATE, 6);
        RunFrames(2);
        EXPECT_FLOAT_EQ(weapon->FireRateFactor(), rate);
        EXPECT_FLOAT_EQ(Equip(type, 5)->FireRateFactor(), rate);
    }
}
