#include "screens/inventory/open_inventory_button.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"
#include "screens/inventory/inventory_tab.h"
#include "ui_framework/tutorial/ftue_highlight.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "world/drones/drone_manager.h"

REGISTER_COMPONENT(OpenInventoryButton);

namespace {

constexpr Insets kHighlightPadding{80, 80, 80, 80};

bool IsIntroduced() {
    return Shortcuts::SaveData().FirstInventoryFTUE ||
           Shortcuts::LevelManager().CurrentLevelIndex() >= Shortcuts::GameParameters().ShowInventroyLevelIndex.Value();
}

bool HasUnseenItems() {
    const GameSaveData& save = Shortcuts::SaveData();
    // Parts can come before the drone, when there is no tab in which to look at them.
    return (save.DroneData.IsUnlocked && DroneManager::HasUnseenModule()) ||
           std::ranges::any_of(save.PlayerSkinData,
                               [](const auto& entry) { return !entry.second.Seen && entry.second.Unlocked; });
}

} // namespace

void OpenInventoryButton::Describe(Fields& fields) {
    fields.Required("m_button", m_button);
    fields.Required("m_unseenMarker", m_unseenMarker);
    fields.Operation("OpenInventory", this, &OpenInventoryButton::OpenInventory);
    fields.Operation("CheckFTUE", this, &OpenInventoryButton::CheckFTUE);
}

void OpenInventoryButton::OnCreate() {
    AwayInDefeat::OnCreate();
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &OpenInventoryButton::CheckFTUE});
}

void OpenInventoryButton::VisibleUpdate() {
    // The last kill of the level before already counts, but its close-up is no place for a new button.
    const bool canAppear = m_button->IsActiveSelf() || Shortcuts::SaveData().FirstInventoryFTUE ||
                           Shortcuts::GameStateManager().State() == EGameState::LOBBY;
    m_button->SetActive(IsIntroduced() && canAppear);
    m_unseenMarker->SetActive(HasUnseenItems());
}

void OpenInventoryButton::OpenInventory() {
    const bool isGuided = std::exchange(m_isShowingFTUE, false);
    if (isGuided)
        Shortcuts::Get<FTUEHighlight>()->Hide();
    // Without the tab buttons there would be no way back from the skins.
    if (isGuided || !Shortcuts::GameParameters().EnableInventoryTabs)
        Shortcuts::Get<InventoryTab>()->ShowTab(InventoryTab::ETabType::WEAPON);
    UIViewManager::ShowView(InventoryTab::kViewName);
}

void OpenInventoryButton::CheckFTUE() {
    LobbyFloor::Ask(
        LobbyFloor::Turn::InventoryGuide, this,
        [this] { return IsIntroduced() && !Shortcuts::SaveData().FirstInventoryFTUE && IsActiveAndEnabled(); },
        [this] { PointOut(); });
}

void OpenInventoryButton::PointOut() {
    m_isShowingFTUE = true;
    Shortcuts::Get<FTUEHighlight>()->ShowOn(RectTransform::Of(Owner()), kHighlightPadding, true, "", true);
}
