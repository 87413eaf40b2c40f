#pragma once

#include "core/states/game_state.h"
#include "engine/scene/component.h"

/// Decides what follows the scheduled popup after a won level: the hunt, a live-ops offer or, as the last resort, the
/// coin multiplier gauge. Refusing an offer leads on to the gauge too. `LobbyFloor` gives each its turn.
class DynamicPopupManager : public Component {
public:
    void CheckDynamicPopupAvailable();
    /// Offers the gauge, if it is due: once at most, and only in the lobby after a victory.
    void ShowEndOfLevelScreen();
    Routine ShowEndOfLevelScreenWithDelay();

private:
    void OnCreate() override;
    void OnExitVictory(EGameState newState, EGameState oldState);
    void OnExitLobby() { m_isGaugeOwed = false; }

    bool m_isGaugeOwed = false;
};
