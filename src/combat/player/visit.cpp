#include "combat/player/visit.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"

namespace {

bool IsFighting() {
    return Shortcuts::GameStateManager().State() == EGameState::INGAME;
}

} // namespace

bool Visit::BeginsWith(const Collider& other) {
    if (!IsPlayer(other))
        return false;
    m_awaitsStop = IsFighting();
    return !m_awaitsStop;
}

bool Visit::BeginsDuring(const Collider& other) {
    if (!m_awaitsStop || !IsPlayer(other) || !IsFighting() || !Shortcuts::Get<PlayerController>()->HasStopped())
        return false;
    m_awaitsStop = false;
    return true;
}
