/*
 * Loads the looks of the map and finds those for a level by its tag. The level manager turns an
 * index into a level, whose tag is then the key into the dictionary.
 */
#include "ui_framework/level_map/level_map_settings.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "ui_framework/level_map/level_map_slot.h"

REGISTER_SETTINGS(LevelMapSettings, "level_map");

void LevelMapTagSettings::Describe(Fields& fields) {
    fields.Required("TodoSlotTemplate", TodoSlotTemplate);
    fields.Required("CurrentSlotTemplate", CurrentSlotTemplate);
    fields.Required("DoneSlotTemplate", DoneSlotTemplate);
    fields.Optional("StartButtonColor", StartButtonColor);
    fields.Optional("StartButtonIcon", StartButtonIcon);
}

void LevelMapSettings::Describe(Fields& fields) {
    fields.Optional("LevelCount", LevelCount);
    fields.Optional("HideLevelText", HideLevelText);
    fields.Optional("TagDictionnary", TagDictionnary);
}

void LevelMapSettings::OnLoaded() {
    // LevelMapUI divides by this count to find where a page starts, so zero has to be refused at
    // load.
    if (LevelCount < 1)
        throw AssetError("LevelCount is less than 1");
    SettingsAssetSingleton::OnLoaded();
}

const LevelMapTagSettings* LevelMapSettings::ForLevel(int levelIndex) const {
    const Ref<BaseLevel> level = QuillLibShortcuts::LevelManager().GetLevelForIndex(levelIndex);
    // A missing level is treated like an unknown tag, so both end in null. The pointer returned
    // otherwise points into the dictionary and lasts as long as its entry.
    const auto entry = level ? TagDictionnary.find(level->LevelTag()) : TagDictionnary.end();
    return entry == TagDictionnary.end() ? nullptr : &entry->second;
}
