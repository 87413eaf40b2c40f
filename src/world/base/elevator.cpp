/*
 * Carries the player between two platforms in steps chained by callbacks: the walk onto the
 * platform leads to Descend, the screen transition or a timer to TeleportPlayer, and a tween
 * sequence to OpenAtDestination and WalkOut. The elevator that was stepped on runs the whole trip
 * and works its partner's door and trigger too. Its m_playerInElevator marks the trip as under
 * way, and tokens held in its name stop the player from moving and shooting. A trip that is cut
 * short must give back all of these.
 */
#include "world/base/elevator.h"

#include "combat/player/is_player.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "core/camera/h_camera_follower.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/physics/collider.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"

REGISTER_COMPONENT(Elevator);
REGISTER_COMPONENT(ElevatorTrigger, -1);

namespace {

constexpr float kDoorSeconds = 0.5f;
constexpr float kOpenDoorHeight = -3;
constexpr float kShaftBottom = -2;
constexpr float kRideSeconds = 1;
constexpr float kWalkOutDelay = 0.15f;
constexpr float kExitDistance = 2.5f;
constexpr float kClearDistance = 1.7f; ///< From where the door no longer shuts him in.
constexpr float kPlatformReach = 1.1f; ///< Of its trigger, and the player's own girth.
constexpr float kPatience = 1;         ///< Of a rider whose way in or out is blocked.

bool InLobby() {
    return Shortcuts::GameStateManager().State() == EGameState::LOBBY;
}

// Starts at the shaft's bottom wherever the object is now, and ends at height 0, so elevators have
// to stand on a floor at that height.
Tween Rise(const Ref<Object>& object) {
    return Tween::Y(object, 0, kRideSeconds).From(kShaftBottom);
}

void ReleaseZombies() {
    Shortcuts::Get<CrowdController>()->ResetAllZombiesState();
    // Only arriving at a barricade starts an attack, and these have arrived already.
    for (const Ref<Barricade>& barricade : Shortcuts::Get<BarricadeManager>()->Barricades)
        barricade->ResumeAttacks();
}

} // namespace

void Elevator::Describe(Fields& fields) {
    fields.Required("m_connectedTo", m_connectedTo);
    fields.Required("m_elevatorTrigger", m_elevatorTrigger);
    fields.Required("m_door", m_door);
    fields.Optional("m_screenTransition", m_screenTransition);
    fields.Optional("m_moveSound", m_moveSound);
    fields.Optional("m_arrivalSound", m_arrivalSound);
    fields.Optional("m_doorSound", m_doorSound);
}

void Elevator::OnCreate() {
    SetLocked(!InLobby() || !IsConnected());
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &Elevator::OnLobby});
    m_screenTransition.OnFullyAppearedAction = Delegate<>(this, &Elevator::TeleportPlayer);
}

// A partner that came alive alone had no connection and locked itself, so the end that joins it
// opens both. The partner follows only if it points back here; otherwise it belongs to another
// pair.
void Elevator::OnEnable() {
    if (!IsConnected() || !m_connectedTo->m_locked)
        return;
    SetLocked(false);
    if (m_connectedTo->m_connectedTo.Get() == this)
        m_connectedTo->SetLocked(false);
}

// Every elevator hears of the player's teleports, so the handler first checks that it has a rider
// of its own.
void Elevator::OnStart() {
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>())
        player->OnTeleport.Add(this, &Elevator::OnRiderTeleported);
}

void Elevator::OnLobby(EGameState /*state*/, EGameState oldState) {
    if (oldState == EGameState::LOADING || !IsConnected())
        return;
    // Only the flag is cleared at this point, since SetLocked would also move the door and switch
    // the trigger on during a ride.
    m_locked = false;
    // A ride that outlasts its level opens the doors itself.
    if (IsUnderWay())
        return;
    SetLocked(false);
    StartRoutine(ServeOnceClear());
}

Routine Elevator::ServeOnceClear() {
    // Whom the level's end finds on the platform has not come to ride.
    const auto isClear = [this] {
        return glm::distance(Shortcuts::Get<PlayerController>()->Position(), Platform().Position()) > kPlatformReach;
    };
    if (isClear())
        co_return;
    // SetLocked has just switched the trigger on, and it could take a player who already stands
    // there for a new rider. It stays off until he is more than 1.1 away.
    m_elevatorTrigger->SetTriggerEnabled(false);
    co_await Until(isClear);
    // The wait may have run into a level whose one ride is taken, or into a trip from the other
    // end. Both need the trigger off.
    if (!m_locked && !IsUnderWay())
        m_elevatorTrigger->SetTriggerEnabled(true);
}

bool Elevator::IsConnected() const {
    return m_connectedTo && m_connectedTo->IsActiveAndEnabled();
}

Object& Elevator::Platform() const {
    return m_elevatorTrigger->Owner();
}

void Elevator::SetLocked(bool locked) {
    m_locked = locked;
    m_elevatorTrigger->SetTriggerEnabled(!locked);
    SetDoorOpen(!locked, 0);
}

// The layer changes at once, even when the tween is delayed or still running, so who may pass
// depends on the call and not on where the door is seen. The old tween is killed lest two of them
// pull at the door.
void Elevator::SetDoorOpen(bool open, float delay) {
    m_doorTween.Kill();
    m_doorTween = Tween::LocalPosition(m_door, {0, open ? kOpenDoorHeight : 0, 0}, kDoorSeconds).Delay(delay);
    m_door->SetLayer(open ? ZOMBIE_OBSTACLE_LAYER : OBSTACLE_LAYER);
}

void Elevator::OnPlayerEnterElevator(PlayerController& player) {
    if (player.IsDead() || !IsConnected())
        return;
    // Outside the lobby, boarding uses up the ride for both ends. SetLocked would shut the door on
    // a player who is still walking in, so only the flags are set.
    if (!InLobby())
        m_locked = m_connectedTo->m_locked = true;
    m_elevatorTrigger->SetTriggerEnabled(false);
    m_connectedTo->m_elevatorTrigger->SetTriggerEnabled(false);
    m_playerInElevator = player;
    player.MoveTo(Platform().Position(), Delegate<>(this, &Elevator::Descend), kPatience);
}

// Without a rider the trip was given up during the walk, by a teleport, and the doors are open
// again.
void Elevator::Descend() {
    if (!m_playerInElevator)
        return;
    PlayerController& player = *m_playerInElevator;
    // Death ends his walk to the platform as arriving does.
    if (player.IsDead())
        return GiveUpTrip();
    player.PreventMove.AddToken(this);
    player.PreventShoot.AddToken(this);
    player.SetColliderEnabled(false);
    Shortcuts::Get<CrowdController>()->SetAllZombiesToIdle();
    SetDoorOpen(false, 0);
    m_connectedTo->SetDoorOpen(false, 0);

    Audio::Play(m_moveSound);
    Tween::Y(Platform(), kShaftBottom, kRideSeconds);
    m_ride = Tween::Y(player.Owner(), kShaftBottom, kRideSeconds).Link(this);
    // While another transition has the screen, the trip goes on in plain sight.
    ScreenTransitionHandler& transitions = *Shortcuts::Get<ScreenTransitionHandler>();
    // The transition reaches TeleportPlayer through the delegate set in OnCreate. If it cannot be
    // shown, the timer does the same after one second, when the descent is over.
    if (transitions.IsVisible() || !transitions.Show(m_screenTransition))
        BehaviourExt::InvokeAfter(this, kRideSeconds, [this] { TeleportPlayer(); });
}

void Elevator::OnRiderTeleported() {
    // The arena and an infinite run may take him away in the middle of a ride.
    if (!m_playerInElevator)
        return;
    // How much there is to undo depends on the step: nothing is held during the walk in, both
    // tokens during the ride, and only the one on movement once the doors have opened. The zombies
    // stand still exactly as long as that one is held.
    if (m_playerInElevator->PreventMove.IsHeldBy(this)) {
        m_playerInElevator->PreventMove.RemoveToken(this);
        ReleaseZombies();
    }
    if (m_playerInElevator->PreventShoot.IsHeldBy(this))
        m_playerInElevator->PreventShoot.RemoveToken(this);
    m_ride.Kill();
    // A killed tween leaves its platform somewhere in the shaft, so both are put back to floor
    // level.
    for (Object* platform : {&Platform(), &m_connectedTo->Platform()}) {
        Tween::KillAll(*platform);
        platform->SetPosition(Math::Flat(platform->Position()));
    }
    GiveUpTrip();
}

// Opens both ends again in a level too, so a trip that was broken off does not count as its one
// ride.
void Elevator::GiveUpTrip() {
    m_playerInElevator = nullptr;
    SetLocked(false);
    m_connectedTo->SetLocked(false);
}

void Elevator::TeleportPlayer() {
    // The transition or the timer still calls after a trip was given up on the way down.
    if (!m_playerInElevator)
        return;
    PlayerController& player = *m_playerInElevator;
    player.Owner().SetPosition(m_connectedTo->Platform().Position());
    // The door is on the -Z side, so he faces the way he will walk out.
    player.SetTargetRotation(Math::LookRotation(-m_connectedTo->Owner().Forward()));
    // The screen may be covered before the descent ends, and its tween would then work against the
    // rise.
    Tween::KillAll(Platform());
    Rise(Platform());
    Rise(m_connectedTo->Platform());
    m_ride.Kill();
    // The doors open after 1 second and he walks out after 1.15.
    m_ride = Tween::Sequence(this)
                 .Append(Rise(player.Owner()))
                 .AppendCallback([this] { OpenAtDestination(); })
                 .AppendInterval(kWalkOutDelay)
                 .AppendCallback([this] { WalkOut(); });
    Shortcuts::Get<HCameraFollower>()->SetForceUpdate(true);
}

void Elevator::OpenAtDestination() {
    Audio::Play(m_arrivalSound);
    Audio::Play(m_doorSound);
    m_connectedTo->SetDoorOpen(true, 0);
    m_playerInElevator->PreventShoot.RemoveToken(this);
    // In the lobby this end can be boarded again at once. The other end's trigger waits for
    // CloseBehind, because the player is still standing on it.
    if (InLobby()) {
        SetDoorOpen(true, 0);
        m_elevatorTrigger->SetTriggerEnabled(true);
    }
}

void Elevator::WalkOut() {
    // The rider is let go before Teleport, so that OnRiderTeleported does not take this teleport
    // for an interruption. The local reference keeps him for the callback below.
    const Ref<PlayerController> rider = std::exchange(m_playerInElevator, nullptr);
    PlayerController& player = *rider;
    const Vec3 platform = m_connectedTo->Platform().Position();
    player.PreventMove.RemoveToken(this);
    ReleaseZombies();
    player.Teleport(platform);
    // The goal lies 2.5 out from the platform, past the 1.7 at which CloseBehind lets the door
    // shut.
    player.MoveTo(platform - m_connectedTo->Owner().Forward() * kExitDistance,
                  Delegate<>(this, [this, rider] { StartRoutine(CloseBehind(rider)); }), kPatience);
}

Routine Elevator::CloseBehind(Ref<PlayerController> rider) {
    // Zombies at the door may have held him up inside.
    co_await Until([this, rider] {
        return glm::distance(rider->Position(), m_connectedTo->Platform().Position()) > kClearDistance;
    });
    // Switched on any earlier, the trigger could send him straight back. In a level the door shuts
    // instead, and both triggers stay off.
    if (InLobby())
        m_connectedTo->m_elevatorTrigger->SetTriggerEnabled(true);
    else
        m_connectedTo->SetDoorOpen(false, 0);
}

void ElevatorTrigger::Describe(Fields& fields) {
    fields.Operation("SetTriggerEnabled", this, &ElevatorTrigger::SetTriggerEnabled);
}

void ElevatorTrigger::SetTriggerEnabled(bool enabled) {
    GetComponent<Collider>()->SetEnabled(enabled);
}

void ElevatorTrigger::OnTriggerEnter(Collider& other) {
    if (IsPlayer(other))
        GetComponentInParent<Elevator>()->OnPlayerEnterElevator(*other.GetComponent<PlayerController>());
}
