#include "world/defences/game_parameters_parser.h"

#include "core/parameters/game_parameter_list.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"

REGISTER_COMPONENT(GameParametersParser);

namespace {

using Factors = std::vector<float>;

/// "0_10,1,1,1_50,1.1,1.1,1.1": a piece that is ignored, then a cost and three factors for each level. False when it
/// stopped at a mistake.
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

void GameParametersParser::FollowTurretValues(const Delegate<>& listener) {
    OnTurretValueParsed.Add(listener);
    const Ref<GameParametersParser> parser = Shortcuts::Get<GameParametersParser>();
    if (parser && parser->TurretValuesParsed)
        listener();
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
    ParseTurretValues();
    GameParametersManager::OnEdited.Add(this, &GameParametersParser::ParseTurretValues);
}

void GameParametersParser::ParseTurretValues() {
    ParseBulletTurretValues();
    ParseLaserTurretValues();
    OnTurretValueParsed();
    TurretValuesParsed = true;
}
