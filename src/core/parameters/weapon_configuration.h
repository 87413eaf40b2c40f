#pragma once

#include "core/fwd.h"
#include "core/parameters/game_parameter.h"
#include "core/save/game_enums.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

class Fields;

/// A row of `weapon_types.inc`.
struct HandWeapon {
    using Percentage = GameParameter<float> GameParameterList::*;
    static constexpr float kDefaultPercentage = 0.1f; ///< Built in. The shipped stats replace it.

    WeaponType type;
    std::string_view key; ///< In `WeaponConfiguration`.
    Percentage damageUpgradePercentage;
    Percentage fireRateUpgradePercentage;

    static std::span<const HandWeapon> All();
    /// Null for the turrets.
    static const HandWeapon* Find(WeaponType type);
};

/// The prices and the stats of every hand weapon, from the game parameter of the same name.
class WeaponConfiguration {
public:
    static constexpr int kMaxLevel = 15;

    struct Weapon {
        int unlockCost = 0;            ///< Gems.
        int goldCost = 0;              ///< Gems.
        std::vector<int> upgradeCosts; ///< Coins, to leave each level.
        std::vector<float> fireRates;  ///< At each level.
        std::vector<float> damages;

        void Describe(Fields& fields);
    };

    /// As the settings have it, whatever a server has sent. Throws `AssetError` if a hand weapon or one of its figures
    /// is missing.
    static WeaponConfiguration Shipped();
    /// Has the percentages that the settings do not give follow from the shipped stats.
    static void FillUpgradePercentages();

    /// Null for the turrets, and for a weapon that the text leaves out.
    const Weapon* Find(WeaponType type) const;

    void Describe(Fields& fields);

private:
    std::map<WeaponType, std::optional<Weapon>> m_weapons;
};
