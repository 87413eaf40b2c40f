#pragma once

#include "core/save/game_enums.h"

#include <map>
#include <optional>
#include <string_view>
#include <vector>

class Fields;

/// The prices and the stats of every hand weapon, from the game parameter of the same name.
class WeaponConfiguration {
public:
    struct Weapon {
        int unlockCost = 0;            ///< Gems.
        int goldCost = 0;              ///< Gems.
        std::vector<int> upgradeCosts; ///< Coins, to leave each level.
        std::vector<float> fireRates;  ///< At each level.
        std::vector<float> damages;

        void Describe(Fields& fields);
    };

    /// Logs an error for a text that cannot be read. That and the empty text give no records.
    static WeaponConfiguration Parse(std::string_view text);

    /// Null for the turrets, and for a weapon that the text leaves out.
    const Weapon* Find(WeaponType type) const;

    void Describe(Fields& fields);

private:
    std::map<WeaponType, std::optional<Weapon>> m_weapons;
};
