#pragma once

#include "engine/scene/component.h"
#include "world/defences/turret_type.h"

/// One kind of turret's price and factors, by turret level. After a parse error the columns may differ in length, so
/// they are read through these: a level past the end of a column gets its last factor, and an empty column gives 1.
struct TurretStats {
    const std::vector<int>& costs;
    const std::vector<float>& damages;
    const std::vector<float>& fireRates;
    const std::vector<float>& ranges;

    int LastLevel() const { return static_cast<int>(costs.size()) - 1; }
    float Damage(int level) const { return Factor(damages, level); }
    float FireRate(int level) const { return Factor(fireRates, level); }
    float Range(int level) const { return Factor(ranges, level); }
    static float Factor(const std::vector<float>& column, int level);
};

/// Reads the two turret tables from the game parameters, once for each game scene.
class GameParametersParser : public Component {
public:
    static inline Event<> OnTurretValueParsed;

    /// False until the scene's parser has read both lists.
    static bool AreValuesParsed();
    /// The laser's for anything but a bullet turret.
    static TurretStats StatsOf(TurretType type);
    static bool IsTurretEnabled(TurretType type);

    void ParseBulletTurretValues();
    void ParseLaserTurretValues();

    bool IsBulletTurretEnabled = true;
    bool IsLaserTurretEnabled = true;
    std::vector<int> BulletTurretCosts;
    std::vector<float> BulletTurretDamages;
    std::vector<float> BulletTurretFireRates;
    std::vector<float> BulletTurretRanges;
    std::vector<int> LaserTurretCosts;
    std::vector<float> LaserTurretDamages;
    std::vector<float> LaserTurretFireRates;
    std::vector<float> LaserTurretRanges;
    bool TurretValuesParsed = false;

private:
    void OnCreate() override;
};
