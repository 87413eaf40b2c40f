/*
 * Pauses a fight while the application is out of focus, and lets go when focus returns, a press
 * arrives or the fight's state ends.
 */
#include "core/time/away_pause.h"

#include "core/holder.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "engine/platform/input.h"

REGISTER_COMPONENT(AwayPause);

void AwayPause::RunOnStart() {
    CreateHolder<AwayPause>("AwayPause");
}

void AwayPause::OnApplicationFocus(bool focused) {
    m_pressesOnLeaving = focused ? std::nullopt : std::optional(Input::PressCount());
}

void AwayPause::OnLateUpdate() {
    // With focus the optional is empty and equals no count.
    const bool isAway = m_pressesOnLeaving == Input::PressCount();
    const bool holds = isAway && Shortcuts::GameStateManager().State() == EGameState::INGAME;
    // Acts only on a change, so one token is added and later removed, not one per frame.
    if (std::exchange(m_isHolding, holds) == holds)
        return;
    PauseManager& pause = *Shortcuts::Get<PauseManager>();
    holds ? pause.AddPauseToken(this) : pause.RemovePauseToken(this);
}
