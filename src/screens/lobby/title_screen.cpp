#include "screens/lobby/title_screen.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/level/q_level_manager.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(TitleScreen);

namespace {

constexpr int kFirstLevelWithMap = 2;

/// The world that begins with this level, unless the player is in it already.
Ref<WorldDefinition> WorldToJoin(int levelIndex) {
    const auto worlds = Shortcuts::Get<WorldManager>();
    // At start-up the first world may be yet to load, and it will be the right one.
    if (!worlds || !worlds->CurrentWorldDefinition())
        return nullptr;
    const WorldDefinitionDictionary& definitions = Shortcuts::Get<WorldList>()->WorldDefinitions;
    const auto entry = definitions.find(levelIndex);
    return entry != definitions.end() && entry->second != worlds->CurrentWorldDefinition() ? entry->second : nullptr;
}

} // namespace

void TitleScreen::Describe(Fields& fields) {
    fields.Required("m_levelMap", m_levelMap);
}

void TitleScreen::OnCreate() {
    Shortcuts::InitSingleton(this);
    if (const auto worlds = Shortcuts::Get<WorldManager>())
        worlds->OnLoadNewWorld.Add({this, &TitleScreen::OnLoadNewWorld});
}

void TitleScreen::OnShow() {
    const int levelIndex = Shortcuts::LevelManager().CurrentLevelIndex();
    m_levelMap->SetActive(levelIndex >= kFirstLevelWithMap);

    if (const Ref<WorldDefinition> world = WorldToJoin(levelIndex)) {
        Shortcuts::Get<WorldManager>()->SetAboutToJoinWorld(world);
        UIViewManager::HideView("RepairButton", true);
        UIViewManager::HideView("StartButton");
        UIViewManager::ShowView("NextWorldButton");
    } else {
        UIViewManager::HideView("NextWorldButton", true);
        UIViewManager::ShowView("RepairButton");
    }
}

void TitleScreen::OnLoadNewWorld() {
    UIViewManager::HideView("NextWorldButton");
    UIViewManager::ShowView("StartButton");
}
