#include "combat/player/visit.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "screens/popups/lobby_floor.h"

void Visit::OnContact(const Collider& other) {
    m_isDue |= IsPlayer(other);
}

bool Visit::Begins(const Collider& other) {
    if (!m_isDue || !IsPlayer(other))
        return false;
    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    const EGameState state = Shortcuts::GameStateManager().State();
    if (state == EGameState::INGAME) {
        if (m_what == To::Screen && player.HasTarget())
            CallOff();
        else if (player.HasStopped())
            return std::exchange(m_isDue, false);
    } else if (state == EGameState::LOBBY && !LobbyFloor::IsTaken()) {
        if (m_what == To::Panel || player.IsStandingStill())
            return std::exchange(m_isDue, false);
    }
    return false;
}
