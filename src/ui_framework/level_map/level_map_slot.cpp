/*
 * Shows a level's number and remembers its index, which LevelMapUI later uses to find the slot of
 * the current level.
 */
#include "ui_framework/level_map/level_map_slot.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "ui_framework/level_map/level_map_settings.h"

REGISTER_COMPONENT(LevelMapSlot);

void LevelMapSlot::Describe(Fields& fields) {
    fields.Required("m_text", m_text);
}

void LevelMapSlot::RefreshSlot(int levelIndex) {
    m_levelIndex = levelIndex;
    // Without such a level the text stays as it was, though the index is already stored.
    if (Shortcuts::LevelManager().GetLevelForIndex(levelIndex))
        m_text->SetText(Shortcuts::Get<LevelMapSettings>()->HideLevelText ? "" : std::to_string(levelIndex + 1));
}

bool LevelMapSlot::IsCurrentLevel() const {
    return m_levelIndex == Shortcuts::LevelManager().CurrentLevelIndex();
}
