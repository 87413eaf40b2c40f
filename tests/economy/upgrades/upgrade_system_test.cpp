/*
 * Checks what upgrades cost, what they change and when they are refused, using the player's coins
 * and the live game parameters. Prices and values come from editable formulas, so the tests
 * compare fixed levels first and then swap the texts while the game runs. The last test follows
 * one upgrade from too few coins to the cap and through a restart.
 */
#include "economy/upgrades/upgrade_system.h"

#include "combat/player/player_movement.h"
#include "combat/weapons/weapon_base.h"
#include "core/items/inventory.h"
#include "core/parameters/game_parameters_manager.h"
#include "support/player_test.h"
#include "world/worlds/world_manager.h"

using enum EUpgradeType;
using enum EUpgradePurchaseResponse;

class UpgradeSystemTest : public PlayerTest {
protected:
    static UpgradeSystem& Upgrades() { return *Shortcuts::Get<UpgradeSystem>(); }
    static float Coins() { return Shortcuts::Inventory().GetMoney(Shortcuts::MainCurrency()); }
    // Empties the balance before adding, so the amount is absolute and earlier coins don't count.
    static void SetCoins(float coins) {
        Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), Coins());
        Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), coins);
    }
};

TEST_F(UpgradeSystemTest, PricesFollowTheirFormulasAndFactors) {
    const std::tuple<EUpgradeType, int, int> prices[] = {
        {DAMAGE, 0, 0},         {DAMAGE, 10, 50},      {DAMAGE, 11, 110},           {FIRE_RATE, 11, 110},
        {PLAYER_HEALTH, 0, 20}, {PLAYER_SPEED, 2, 40}, {BARRICADE_HEALTH, 10, 120}, {TRAP, 11, 65},
    };
    for (const auto& [type, level, price] : prices)
        EXPECT_EQ(Upgrades().GetUpgradePrice(type, level), price) << EnumName(type) << " " << level;
    EXPECT_THROW(Upgrades().GetUpgradePrice(REVIVE), std::out_of_range);
    // Being free does not help a type that has no price: the call still throws.
    EXPECT_THROW(Upgrades().Upgrade(REVIVE, true), std::out_of_range);
}

TEST_F(UpgradeSystemTest, AnEditedTextCountsInTheRunningGame) {
    const auto edit = [](std::string_view name, std::string text) {
        // The parameter is looked up by its exact registered name, so the spellings below matter.
        GameParametersManager::FindParameter(name)->SetValue(name, std::move(text), true);
    };
    edit("HealtUpgradePriceFormula", "[level] * 100 + 7");
    // The text gives 1 * 100 + 7 = 107 and the price is twice that, so the factor also applies to
    // an edited formula.
    EXPECT_EQ(Upgrades().GetUpgradePrice(PLAYER_HEALTH, 1), 214);
    edit("SpeedUpgradeValueFormula", "[level] + 9");
    // The player is at level 0, so the value is 0 + 9, and it reaches him without a frame being
    // run.
    EXPECT_EQ(Player().PlayerMovement()->MaxSpeed, 9);
    edit("HealthUpgradeValueFormula", "[level] + 12");
    EXPECT_EQ(Player().MaxHealth(), 12);
    edit("WeaponConfiguration", R"({"rifle": {"damages": [3]}})");
    EXPECT_EQ(Player().CurrentWeapon()->GetUpgradeDamage(0), 3);
}

TEST_F(UpgradeSystemTest, ALevelNeedsItsPriceOrToBeFreeAndStopsAtTheWorldsCap) {
    Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->MaxHealthLevel = 2;
    int changes = 0;
    Upgrades().OnUpgrade.Add(this, [&] { ++changes; });

    SetCoins(19);
    EXPECT_EQ(Upgrades().CanUpgrade(PLAYER_HEALTH), NOT_ENOUGH_MONEY);
    Upgrades().Upgrade(PLAYER_HEALTH, false);
    EXPECT_EQ(changes, 0);

    SetCoins(21);
    // The first level costs 20, which leaves 1 of 21 coins. The free one after it takes nothing,
    // and together they reach the cap of 2.
    Upgrades().Upgrade(PLAYER_HEALTH, false);
    Upgrades().Upgrade(PLAYER_HEALTH, true);
    EXPECT_EQ(Coins(), 1);
    EXPECT_EQ(Upgrades().CanUpgrade(PLAYER_HEALTH), MAX_LEVEL);
    // Even a free level stops at the cap, and no change is announced.
    Upgrades().Upgrade(PLAYER_HEALTH, true);
    EXPECT_EQ(changes, 2);

    RestartGame();
    BootGame();
    // Both levels, the paid and the free, must have been saved to give 3 here.
    EXPECT_EQ(Player().MaxHealth(), 3);
}
