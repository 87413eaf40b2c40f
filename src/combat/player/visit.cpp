/*
 * Decides in each physics step whether a spot may serve the player touching it. A contact makes
 * the visit due, a good moment turns it into served, and a bad one into missed until he returns.
 * Begins and Counts both go through IsServable, which also keeps the clock, so a spot should ask
 * once per step.
 */
#include "combat/player/visit.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "engine/base/time.h"
#include "world/base/section.h"
#include "world/tutorial/ftue_guide.h"

namespace {

constexpr float kSecondsBeforePaying = 0.5f;

} // namespace

void Visit::OnContact(const Collider& other) {
    if (IsPlayer(other))
        Renew();
}

void Visit::Renew() {
    m_stage = Stage::Due;
    m_seconds = 0;
}

bool Visit::Begins(const Collider& other, bool isOnOffer) {
    // The stage changes only if the spot can serve him, so true comes once per visit.
    return IsServable(other, isOnOffer) && std::exchange(m_stage, Stage::Served) == Stage::Due;
}

bool Visit::Counts(const Collider& other, bool isOnOffer) {
    if (!IsServable(other, isOnOffer))
        return false;
    m_stage = Stage::Served;
    return true;
}

bool Visit::IsServable(const Collider& other, bool isOnOffer) {
    if (!IsPlayer(other))
        return false;
    const bool isLed = FTUEGuide::HasLedTo(Shortcuts::Get<PlayerController>()->CurrentPosition());
    // Renews only in the step in which the tutorial starts to lead here, which revives a missed
    // visit.
    if (isLed && !m_isLed)
        Renew();
    m_isLed = isLed;

    if (!isOnOffer || !IsGoodMoment() || IsSpringingUp()) {
        // A led player or a payment interrupted by a lobby screen keeps its stage, but the clock
        // restarts either way.
        if (!isLed && !IsPaymentOnHold())
            m_stage = Stage::Missed;
        m_seconds = 0;
        return false;
    }
    m_seconds += Time::Delta();
    return m_stage != Stage::Missed && (m_what != To::Till || m_seconds > kSecondsBeforePaying);
}

bool Visit::IsPaymentOnHold() const {
    return m_what == To::Till && m_stage == Stage::Served && LobbyFloor::IsTaken();
}

bool Visit::IsGoodMoment() const {
    const PlayerController& player = *Shortcuts::Get<PlayerController>();
    const bool isFighting = Shortcuts::GameStateManager().State() == EGameState::INGAME;
    const bool isShooting = isFighting && player.CurrentInfo() && !player.PreventShoot.HasToken();
    return LobbyFloor::IsPlayerFree() && (m_what == To::Sign || !isShooting);
}

bool Visit::IsSpringingUp() const {
    const Ref<Section> section = m_spot.GetComponentInParent<Section>();
    return section && section->IsSpringingUp();
}
