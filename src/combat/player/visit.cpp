#include "combat/player/visit.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "screens/popups/lobby_floor.h"

namespace {

EGameState State() {
    return Shortcuts::GameStateManager().State();
}

} // namespace

bool Visit::BeginsWith(const Collider& other) {
    if (!IsPlayer(other))
        return false;
    m_awaitsStop = State() == EGameState::INGAME;
    return !m_awaitsStop;
}

bool Visit::BeginsDuring(const Collider& other) {
    // The fight may have ended meanwhile, and then the lobby's own screens come first.
    const bool isFree = State() == EGameState::INGAME || (State() == EGameState::LOBBY && !LobbyFloor::IsTaken());
    if (!m_awaitsStop || !isFree || !IsPlayer(other) || !Shortcuts::Get<PlayerController>()->HasStopped())
        return false;
    m_awaitsStop = false;
    return true;
}
