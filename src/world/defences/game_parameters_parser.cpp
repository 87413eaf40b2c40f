#include "world/defences/game_parameters_parser.h"

#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"

// Before the world, whose turrets read the lists as they are made.
REGISTER_COMPONENT(GameParametersParser, -110);

namespace {

using Factors = std::vector<float>;

/// "0_10,1,1,1_50,1.1,1.1,1.1": a piece that is ignored, then a cost and three factors for each level. What was read
/// before an error is kept.
bool ParseTable(std::string_view text, std::vector<int>& costs, Factors& damages, Factors& fireRates, Factors& ranges) {
    const std::array columns{&damages, &fireRates, &ranges};
    costs.clear();
    for (Factors* column : columns)
        column->clear();

    const std::vector<std::string> rows = Strings::Split(text, '_');
    for (std::size_t row = 1; row < rows.size(); ++row) {
        std::vector<std::string> fields = Strings::Split(rows[row], ',');
        fields.resize(columns.size() + 1);
        const std::optional<int> cost = Strings::ParseInt(fields[0]);
        if (!cost)
            return false;
        costs.push_back(*cost);
        for (std::size_t i = 0; i < columns.size(); ++i) {
            const std::optional<float> factor = Strings::ParseFloat(fields[i + 1]);
            if (!factor)
                return false;
            columns[i]->push_back(*factor);
        }
    }
    return true;
}

} // namespace

float TurretStats::Factor(const std::vector<float>& column, int level) {
    return column.empty() ? 1 : column[std::clamp(level, 0, static_cast<int>(column.size()) - 1)];
}

bool GameParametersParser::AreValuesParsed() {
    const Ref<GameParametersParser> parser = Shortcuts::Get<GameParametersParser>();
    return parser && parser->TurretValuesParsed;
}

TurretStats GameParametersParser::StatsOf(TurretType type) {
    const GameParametersParser& lists = *Shortcuts::Get<GameParametersParser>();
    if (type == TurretType::Bullet)
        return {lists.BulletTurretCosts, lists.BulletTurretDamages, lists.BulletTurretFireRates,
                lists.BulletTurretRanges};
    return {lists.LaserTurretCosts, lists.LaserTurretDamages, lists.LaserTurretFireRates, lists.LaserTurretRanges};
}

bool GameParametersParser::IsTurretEnabled(TurretType type) {
    const GameParametersParser& parser = *Shortcuts::Get<GameParametersParser>();
    return (type == TurretType::Bullet && parser.IsBulletTurretEnabled) ||
           (type == TurretType::Laser && parser.IsLaserTurretEnabled);
}

void GameParametersParser::ParseBulletTurretValues() {
    IsBulletTurretEnabled = ParseTable(Shortcuts::GameParameters().BulletTurretStats.Value(), BulletTurretCosts,
                                       BulletTurretDamages, BulletTurretFireRates, BulletTurretRanges);
}

void GameParametersParser::ParseLaserTurretValues() {
    IsLaserTurretEnabled = ParseTable(Shortcuts::GameParameters().LaserTurretStats.Value(), LaserTurretCosts,
                                      LaserTurretDamages, LaserTurretFireRates, LaserTurretRanges);
}

void GameParametersParser::OnCreate() {
    Shortcuts::InitSingleton(this);
    ParseBulletTurretValues();
    ParseLaserTurretValues();
    OnTurretValueParsed();
    TurretValuesParsed = true;
}
