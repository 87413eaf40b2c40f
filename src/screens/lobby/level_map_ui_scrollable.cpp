#include "screens/lobby/level_map_ui_scrollable.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "ui_framework/level_map/level_map_settings.h"
#include "world/level/level_logic.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(LevelMapUIScrollable);

void LevelMapUIScrollable::Describe(Fields& fields) {
    LevelMapUI::Describe(fields);
    fields.Required("m_currentWorldIcon", m_currentWorldIcon);
    fields.Required("m_nextWorldIcon", m_nextWorldIcon);
    fields.Optional("m_offsetIndex", m_offsetIndex);
}

void LevelMapUIScrollable::OnStart() {
    LevelMapUI::OnStart();
    Shortcuts::Get<WorldManager>()->OnLoadNewWorld.Add({this, &LevelMapUIScrollable::RefreshSlots});
}

void LevelMapUIScrollable::RefreshSlots() {
    LevelMapUI::RefreshSlots();
    const WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    const Ref<WorldDefinition> next = worlds.NextWorldDefinition();
    m_currentWorldIcon->SetSprite(worlds.CurrentWorldDefinition()->Icon);
    m_nextWorldIcon->SetSprite((next ? next : worlds.CurrentWorldDefinition())->Icon);
}

int LevelMapUIScrollable::GetStartLevel() const {
    const WorldManager& worlds = *Shortcuts::Get<WorldManager>();
    const int first = worlds.GetWorldStartLevel(worlds.CurrentWorldDefinition());
    const int last = worlds.GetWorldEndLevel(worlds.CurrentWorldDefinition());
    const int level = LevelInFocus();
    if (level >= last - m_offsetIndex)
        return last - Shortcuts::Get<LevelMapSettings>()->LevelCount + 1;
    return level - first < m_offsetIndex ? first : level - m_offsetIndex + 1;
}

std::optional<std::string> LevelMapUIScrollable::ShownTag(int levelIndex) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // From the list, since most of these levels are not loaded.
    const Ref<BaseLevel> level = Shortcuts::LevelManager().GetLevelForIndex(levelIndex);
    if (!level)
        return std::nullopt;
    const bool isTagged = level->HasTag("bonus");
    const bool isArena =
        parameters.ArenaNewPlacement ? Shortcuts::Get<LevelLogic>()->IsLevelBonus(levelIndex) : isTagged;
    if (isArena && !parameters.EnableBonusLevel)
        return std::nullopt;
    // The arena then comes at its own intervals, whatever the list's tags say.
    if (parameters.ArenaNewPlacement && (isArena || isTagged))
        return isArena ? "bonus" : "";
    return level->LevelTag();
}

const LevelMapTagSettings* LevelMapUIScrollable::TagSettings(int levelIndex) const {
    const StringTagSettingsDictionnary& tags = Shortcuts::Get<LevelMapSettings>()->TagDictionnary;
    const std::optional<std::string> tag = ShownTag(levelIndex);
    const auto entry = tag ? tags.find(*tag) : tags.end();
    return entry == tags.end() ? nullptr : &entry->second;
}
