#pragma once

#include "world/defences/turret_type.h"

#include <vector>

/// One kind of turret's price and factors, by turret level. After a mistake in its table the columns may differ in
/// length, so they are read through these: a level past the end of a column gets its last factor, and an empty column
/// gives 1.
struct TurretStats {
    bool isEnabled = false; ///< A table with a mistake takes the turret off the market.
    std::vector<int> costs;
    std::vector<float> damages;
    std::vector<float> fireRates;
    std::vector<float> ranges;

    /// From the table in the game parameters; the laser's for anything but a bullet turret.
    static const TurretStats& Of(TurretType type);
    static bool IsTurretEnabled(TurretType type) { return type != TurretType::None && Of(type).isEnabled; }

    int LastLevel() const { return static_cast<int>(costs.size()) - 1; }
    float Damage(int level) const { return Factor(damages, level); }
    float FireRate(int level) const { return Factor(fireRates, level); }
    float Range(int level) const { return Factor(ranges, level); }
    static float Factor(const std::vector<float>& column, int level);
};
