#pragma once

#include "core/states/game_state.h"
#include "engine/audio/sound_name.h"
#include "ui_framework/transitions/screen_transition_handler.h"

class ElevatorTrigger;
class PlayerController;

/// One end of a pair of lifts that carry the player across the base while the zombies stand still. In the lobby a pair
/// can be ridden at will; in a level, once. Its door is on its -Z side.
class Elevator : public Component {
public:
    static constexpr int OBSTACLE_LAYER = 12;        ///< A closed door stops everything,
    static constexpr int ZOMBIE_OBSTACLE_LAYER = 21; ///< and an open one zombies only.

    bool IsLocked() const { return m_locked; }
    void SetLocked(bool locked);
    void SetDoorOpen(bool open, float delay);
    void OnPlayerEnterElevator(PlayerController& player);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnLobby(EGameState state, EGameState oldState);

    bool IsConnected() const;
    bool IsUnderWay() const { return m_playerInElevator || m_connectedTo->m_playerInElevator; }
    Object& Platform() const;
    Routine ServeOnceClear();
    void GiveUpTrip();
    void OnRiderTeleported();

    // A trip, in order.
    void Descend();
    void TeleportPlayer();
    void OpenAtDestination();
    void WalkOut();
    Routine CloseBehind(Ref<PlayerController> rider);

    Ref<Elevator> m_connectedTo;
    Ref<ElevatorTrigger> m_elevatorTrigger;
    Ref<Object> m_door;
    ScreenTransitionDefinition m_screenTransition;
    SoundName m_moveSound;
    SoundName m_arrivalSound;
    SoundName m_doorSound;

    bool m_locked = false;
    Ref<PlayerController> m_playerInElevator; ///< Until he walks out.
    Tween m_doorTween;
    Tween m_ride; ///< Of the player, down and then up.
};

/// An elevator's platform, somewhere below it, which starts a trip when the player steps on.
class ElevatorTrigger : public Component {
public:
    void SetTriggerEnabled(bool enabled);

private:
    void Describe(Fields& fields) override;
    void OnTriggerEnter(Collider& other) override;
};
