#pragma once

#include "engine/scene/component.h"

/// Reads the turrets' prices and stats.
// TODO: the stats themselves; nothing creates or registers this yet.
class GameParametersParser : public Component {
public:
    static inline Event<> OnTurretValueParsed;

    bool TurretValuesParsed = false;
    bool IsBulletTurretEnabled = false;
    bool IsLaserTurretEnabled = false;
    std::vector<int> BulletTurretCosts;
    std::vector<int> LaserTurretCosts;
};
