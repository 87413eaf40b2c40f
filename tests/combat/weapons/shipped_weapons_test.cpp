// What the weapons' cards tell the player, held against the shipped tuning.

#include "support/tuning.h"
#include "support/weapon_test.h"

using enum WeaponType;

class ShippedWeapons : public WeaponTest {
protected:
    void SetUp() override {
        UseShippedTuning(Options());
        RestartGame();
        WeaponTest::SetUp();
    }
};

TEST_F(ShippedWeapons, EveryCardShowsTheRealStatsAndNoneReadsBelowTheRifleInBoth) {
    const WeaponBase& rifle = *Manager().GetWeaponTemplate(RIFLE);
    for (const WeaponType type : Manager().InventoryWeaponOrder) {
        const WeaponBase& card = *Manager().GetWeaponTemplate(type);
        if (card.HideInInventory())
            continue;
        for (int level = 0; level <= WeaponManager::kMaxLevel; ++level) {
            SCOPED_TRACE(fmt::format("{} at level {}", EnumName(type), level));
            const float damage = card.GetDamageForLevel(level);
            const float rate = card.GetFireRateForLevel(level);
            EXPECT_NEAR(damage / card.GetUpgradeDamage(level), 1, 0.01f);
            EXPECT_NEAR(rate / card.GetUpgradeFireRate(level), 1, 0.01f);
            EXPECT_TRUE(damage >= rifle.GetDamageForLevel(level) || rate >= rifle.GetFireRateForLevel(level));
        }
    }
}

TEST_F(ShippedWeapons, NoneThatIsMadeForCrowdsIsHelplessAgainstOneZombie) {
    for (const int level : {0, WeaponManager::kMaxLevel}) {
        const auto damageASecond = [level](WeaponType type) {
            const WeaponBase& weapon = *Manager().GetWeaponTemplate(type);
            return weapon.GetUpgradeDamage(level) * weapon.GetUpgradeFireRate(level);
        };
        for (const WeaponType type :
             {DESERT_EAGLE, ROCKET_LAUNCHER, KATANA, SHURIKEN, CROSSBOW, GRENADE_LAUNCHER, FLAME_THROWER})
            EXPECT_GT(damageASecond(type), 0.4f * damageASecond(RIFLE)) << EnumName(type) << " at level " << level;
    }
}

TEST_F(ShippedWeapons, TheRifleStuns) {
    const ZombiePtr zombie = AddZombie({0, 0, 5});
    Fire(Equip(RIFLE, 5), zombie);
    EXPECT_TRUE(RunUntil([&] { return zombie->StunTimer > 0; }, 1));
}
