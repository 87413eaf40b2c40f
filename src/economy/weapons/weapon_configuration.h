#pragma once

#include "core/save/game_enums.h"

#include <map>
#include <optional>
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

    /// Null for the turrets, and for a weapon that the text leaves out.
    const Weapon* Find(WeaponType type) const;

    void Describe(Fields& fields);

private:
    std::map<WeaponType, std::optional<Weapon>> m_weapons;
};
