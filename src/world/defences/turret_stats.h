#pragma once

#include "world/defences/turret_type.h"

#include <vector>

/// One kind of turret's price and factors, by turret level, out of the lists of `GameParametersParser`. After a mistake
/// in its table the columns may differ in length, so they are read through these: a level past the end of a column gets
/// its last factor, and an empty column gives 1.
struct TurretStats {
    bool isEnabled;
    const std::vector<int>& costs;
    const std::vector<float>& damages;
    const std::vector<float>& fireRates;
    const std::vector<float>& ranges;

    /// The laser's for anything but a bullet turret.
    static TurretStats Of(TurretType type);
    static bool IsTurretEnabled(TurretType type) { return type != TurretType::None && Of(type).isEnabled; }

    int LastLevel() const { return static_cast<int>(costs.size()) - 1; }
    float Damage(int level) const { return Factor(damages, level); }
    float FireRate(int level) const { return Factor(fireRates, level); }
    float Range(int level) const { return Factor(ranges, level); }
    static float Factor(const std::vector<float>& column, int level);
};
