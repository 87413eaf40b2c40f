/*
 * Switches the lobby between two sets of named views, by whether the WorldManager has a world for
 * the player to join. OnShow picks the set each time, and OnLoadNewWorld, called through the
 * manager's event, swaps the next-world button for the start button.
 */
#include "screens/lobby/title_screen.h"

#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(TitleScreen);

namespace {

constexpr int kFirstLevelWithMap = 2;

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
    // At index 1 the map is still hidden; from index 2 on it is shown.
    m_levelMap->SetActive(levelIndex >= kFirstLevelWithMap);

    const auto worlds = Shortcuts::Get<WorldManager>();
    // Having no WorldManager counts as having no world to join, so the else branch runs.
    if (const Ref<WorldDefinition> world = worlds ? worlds->WorldToJoin() : nullptr) {
        worlds->SetAboutToJoinWorld(world);
        UIViewManager::HideView("RepairButton", true);
        // OnLoadNewWorld brings this view back; the else branch below does not show it.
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
