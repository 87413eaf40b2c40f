#include "world/defences/turret_stats.h"

#include "core/shortcuts.h"
#include "world/defences/game_parameters_parser.h"

TurretStats TurretStats::Of(TurretType type) {
    const GameParametersParser& lists = *Shortcuts::Get<GameParametersParser>();
    if (type == TurretType::Bullet)
        return {lists.IsBulletTurretEnabled, lists.BulletTurretCosts, lists.BulletTurretDamages,
                lists.BulletTurretFireRates, lists.BulletTurretRanges};
    return {lists.IsLaserTurretEnabled, lists.LaserTurretCosts, lists.LaserTurretDamages, lists.LaserTurretFireRates,
            lists.LaserTurretRanges};
}

float TurretStats::Factor(const std::vector<float>& column, int level) {
    return column.empty() ? 1 : column[std::clamp(level, 0, static_cast<int>(column.size()) - 1)];
}
