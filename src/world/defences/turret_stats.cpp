#include "world/defences/turret_stats.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/base/strings.h"

namespace {

/// "0_10,1,1,1_50,1.1,1.1,1.1": a piece that is ignored, then a cost and three factors for each level. What was read
/// before a mistake is kept.
TurretStats ParseTable(std::string_view text) {
    TurretStats stats;
    const std::array columns{&stats.damages, &stats.fireRates, &stats.ranges};
    const std::vector<std::string> rows = Strings::Split(text, '_');
    for (std::size_t row = 1; row < rows.size(); ++row) {
        std::vector<std::string> fields = Strings::Split(rows[row], ',');
        fields.resize(columns.size() + 1);
        const std::optional<int> cost = Strings::ParseInt(fields[0]);
        if (!cost)
            return stats;
        stats.costs.push_back(*cost);
        for (std::size_t i = 0; i < columns.size(); ++i) {
            const std::optional<float> factor = Strings::ParseFloat(fields[i + 1]);
            if (!factor)
                return stats;
            columns[i]->push_back(*factor);
        }
    }
    stats.isEnabled = true;
    return stats;
}

} // namespace

const TurretStats& TurretStats::Of(TurretType type) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const GameParameter<std::string>& table =
        type == TurretType::Bullet ? parameters.BulletTurretStats : parameters.LaserTurretStats;
    return table.Remember([&table] { return ParseTable(table.Value()); });
}

float TurretStats::Factor(const std::vector<float>& column, int level) {
    return column.empty() ? 1 : column[std::clamp(level, 0, static_cast<int>(column.size()) - 1)];
}
