#pragma once

#include "engine/scene/component.h"

/// Reads the tables of the two kinds of turret from the game parameters, when the scene starts and after every edit.
/// `TurretStats` has the lists of one kind. What was read before a mistake in a table is kept.
class GameParametersParser : public Component {
public:
    static inline Event<> OnTurretValueParsed;
    /// Adds a listener to `OnTurretValueParsed`, and calls it at once when the lists are there already.
    static void FollowTurretValues(const Delegate<>& listener);

    void ParseBulletTurretValues();
    void ParseLaserTurretValues();

    bool TurretValuesParsed = false;
    // A mistake in its table takes a turret off the market.
    bool IsBulletTurretEnabled = true;
    bool IsLaserTurretEnabled = true;
    // By turret level.
    std::vector<int> BulletTurretCosts;
    std::vector<float> BulletTurretDamages;
    std::vector<float> BulletTurretFireRates;
    std::vector<float> BulletTurretRanges;
    std::vector<int> LaserTurretCosts;
    std::vector<float> LaserTurretDamages;
    std::vector<float> LaserTurretFireRates;
    std::vector<float> LaserTurretRanges;

private:
    void OnCreate() override;
    void ParseTurretValues();
};
