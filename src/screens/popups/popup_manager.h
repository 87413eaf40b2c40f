#pragma once

#include "core/states/game_state.h"
#include "engine/scene/component.h"

/// Picks the popup that is due on a return to the lobby.
// TODO: there are no scheduled popups yet, so a victory leads straight on to `DynamicPopupManager`.
class PopupManager : public Component {
public:
    /// Shows the reminder unless it has ever been shown. False when nothing came up, also when showing was declined.
    // TODO: `ShowPopup(GetPopup(PLANE_MODE_REMINDER))` while its record's `TodayAppearanceCount` is 0.
    bool TryShowPlaneModeReminder() { return false; }

private:
    void OnCreate() override;
    void OnEnterLobby(EGameState newState, EGameState oldState);
};
