#include "combat/player/visit.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"

void Visit::OnContact(const Collider& other) {
    if (IsPlayer(other))
        m_isDue = m_hasJustCome = true;
}

void Visit::Renew() {
    m_isDue = true;
    m_hasJustCome = false;
}

bool Visit::Begins(const Collider& other) {
    if (!IsPlayer(other))
        return false;
    const EGameState state = Shortcuts::GameStateManager().State();
    // His fall closes every panel, and he may be revived on the spot.
    if (state == EGameState::GAMEOVER)
        Renew();
    if (!m_isDue)
        return false;
    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    if (state == EGameState::INGAME) {
        if (m_what == To::Screen && player.HasTarget())
            m_isDue = false;
        else if (m_what == To::Sign || player.HasStopped())
            return std::exchange(m_isDue, false);
    } else if (state == EGameState::LOBBY && !LobbyFloor::IsTaken()) {
        if ((m_what != To::Screen && m_hasJustCome) || player.IsStandingStill())
            return std::exchange(m_isDue, false);
    }
    return false;
}
