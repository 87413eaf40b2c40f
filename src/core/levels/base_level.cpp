/*
 * Registers the level list, settings and previewer, and maps the fields of the level types to
 * their names in the asset. The list's Levels and both ends of a state pair are required; the
 * other fields are optional.
 */
#include "core/levels/base_level.h"

#include "core/items/currency.h"
#include "core/levels/level_settings.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "ui_framework/themes/base_theme.h"

inline namespace QuillLib {

REGISTER_ASSET(LevelList);
REGISTER_SETTINGS(LevelSettings, "levels");
REGISTER_COMPONENT(LevelPreviewer);

// Compares the whole tag: "Boss" matches "boss", but "miniboss" does not.
bool BaseLevel::HasTag(std::string_view tag) const {
    return Strings::EqualsIgnoringCase(m_levelTag, tag);
}

void BaseLevel::Describe(Fields& fields) {
    fields.Optional("m_theme", m_theme);
    fields.Optional("m_levelTag", m_levelTag);
}

void LevelList::Describe(Fields& fields) {
    fields.Required("Levels", Levels);
}

void EGameStatePair::Describe(Fields& fields) {
    fields.Required("from", from);
    fields.Required("to", to);
}

// The level manager checks each list of state pairs separately, so one change of state may stand
// in several lists and then has all their effects.
void LevelSettings::Describe(Fields& fields) {
    fields.Optional("UseLevelSystem", UseLevelSystem);
    fields.Optional("LevelList", LevelList);
    fields.Optional("LoopLevelIndex", LoopLevelIndex);
    fields.Optional("CurrenciesToTrack", CurrenciesToTrack);
    fields.Optional("LevelStartStates", LevelStartStates);
    fields.Optional("LoadLevelStates", LoadLevelStates);
    fields.Optional("UnloadLevelStates", UnloadLevelStates);
    fields.Optional("LevelVictoryStates", LevelVictoryStates);
    fields.Optional("LevelDefeatStates", LevelDefeatStates);
    fields.Optional("ThemeRotationTickStates", ThemeRotationTickStates);
}

} // namespace QuillLib
