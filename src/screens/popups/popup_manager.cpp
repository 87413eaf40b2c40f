#include "screens/popups/popup_manager.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "screens/popups/dynamic_popup_manager.h"

REGISTER_COMPONENT(PopupManager, -1000);

void PopupManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &PopupManager::OnEnterLobby});
}

void PopupManager::OnEnterLobby(EGameState /*newState*/, EGameState oldState) {
    if (oldState == EGameState::VICTORY)
        Shortcuts::Get<DynamicPopupManager>()->CheckDynamicPopupAvailable();
}
