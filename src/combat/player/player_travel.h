#pragma once

#include "engine/scene/component.h"
#include "ui_framework/transitions/screen_transition_handler.h"

class PlayerController;

/// The player's flight from one world to the next; a part of `PlayerController`. Delays, the events of the model's
/// clips and two screen transitions each hand over to the next step.
class PlayerTravel {
public:
    explicit PlayerTravel(PlayerController& player) : m_player(player) {}
    void Describe(Fields& fields);

    bool IsTravelling() const { return m_isTravelling; }
    /// While there is one, it and the clips decide which way the character faces.
    bool HasHelicopter() const { return static_cast<bool>(m_endWorldHelicopter); }

    void StartExitWorldAnimation();
    void GoToNextWorldFromWorldRecapScreen();
    void OnHelicopterAttached();
    void OnHelicopterDeparted();
    void OnHelicopterDetached();

private:
    Routine CallHelicopter();
    void TakeBackVisual();
    void ShowWorldRecap();
    void LoadNextWorld();
    void StartLanding();
    Routine FinishLanding();

    PlayerController& m_player;
    ScreenTransitionDefinition m_enterHelicoWorldTransition;
    ScreenTransitionDefinition m_exitHelicoWorldTransition;

    bool m_isTravelling = false;
    Ref<Object> m_endWorldHelicopter;
};
