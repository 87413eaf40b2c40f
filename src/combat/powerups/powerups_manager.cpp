/*
 * Decides whether the current level opens with a powerup choice, and holds the flow back until the
 * player has made it. The level list comes from a text parameter and is parsed into numbers that
 * IsCurrentLevelPowerup reads. SelectPowerup hands the choice to the player controller, and
 * ProcessPowerups waits on that same controller before it calls back.
 */
#include "combat/powerups/powerups_manager.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerup.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(PowerupsManager, -100);

void PowerupsManager::Describe(Fields& fields) {
    fields.Required("m_PowerupTexture", m_PowerupTexture);
    fields.Required("m_powerupsList", m_powerupsList);
}

void PowerupsManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameParameters().PowersLevels.OnChangedWithCall(this, &PowerupsManager::ParsePowerupLevelData);
}

void PowerupsManager::ParsePowerupLevelData() {
    powerupLevels.clear();
    powerupParsingError = false;
    // Parsing stops at the first bad piece and keeps the numbers before it, so readers must test
    // the error flag before they use the list.
    for (const auto& piece : Strings::Split(Shortcuts::GameParameters().PowersLevels.Value(), '_')) {
        const std::optional<int> level = Strings::ParseInt(piece);
        if (!level) {
            Log::Error("Powerup Level Parsing Error! Details: \"{}\" is not a whole number", piece);
            powerupParsingError = true;
            return;
        }
        powerupLevels.push_back(*level);
    }
}

Ref<Powerup> PowerupsManager::GetPowerup(PowerupType powerupType) const {
    const auto found = std::ranges::find(m_powerupsList, powerupType,
                                         [](const Ref<Powerup>& powerup) { return powerup->PowerupType; });
    return found != m_powerupsList.end() ? *found : m_powerupsList.at(0);
}

bool PowerupsManager::IsCurrentLevelPowerup() const {
    if (powerupParsingError || Shortcuts::Get<LevelLogic>()->IsInAlternateMode())
        return false;
    const int level = Shortcuts::LevelManager().CurrentLevelIndex();
    const int lastListed = std::ranges::max(powerupLevels);
    // Up to the last listed level only the list counts; beyond it, every frequency-th level has a
    // powerup. With 3_7_12 and a frequency of 5, level 7 qualifies by the list, 17 by (17 - 12) %
    // 5 == 0, and 15 does not. A frequency of 0 ends the series and avoids a division by zero.
    if (level <= lastListed)
        return std::ranges::count(powerupLevels, level) > 0;
    const int frequency = Shortcuts::GameParameters().PowersFrequency;
    return frequency != 0 && (std::int64_t{level} - lastListed) % frequency == 0;
}

bool PowerupsManager::IsChoiceOffered() const {
    return Shortcuts::GameParameters().PowerupsEnabled && IsCurrentLevelPowerup();
}

void PowerupsManager::SelectPowerup(const Ref<Powerup>& powerup) {
    Shortcuts::Get<PlayerController>()->OnPowerupSelect(powerup);
    UIViewManager::HideView(kSelectionView);
}

Routine PowerupsManager::ProcessPowerups(std::function<void(EGameState)> onComplete, EGameState oldState) {
    // The wait polls the player controller, not the view, so hiding the view alone does not end
    // it. oldState is only passed through.
    if (IsChoiceOffered())
        co_await Until([] { return Shortcuts::Get<PlayerController>()->IsPowerupSelected(); });
    if (onComplete)
        onComplete(oldState);
}
