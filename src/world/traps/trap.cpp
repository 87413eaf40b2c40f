/*
 * Runs the cycle shared by the floor traps. A zombie entering the trigger starts a delay, OnUpdate
 * then activates the trap, and the subclass decides when the strike is over and the cooldown
 * begins, or goes straight back to ready if nobody is there. SetState is the one way between
 * states: it sets the deadlines, calls the subclass hook and then tells the listeners. Returning
 * to the lobby resets the cycle.
 */
#include "world/traps/trap.h"

#include "combat/layer_helper.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

namespace {

constexpr std::size_t kMaxVictims = 100;
constexpr float kGrowSeconds = 0.5f;
constexpr float kSeedScale = 0.01f;

} // namespace

void Trap::SetState(TrapState state) {
    // Entering the current state again does nothing, so a second zombie doesn't prolong the delay.
    // State changes before the hook runs, because a hook may itself call SetState.
    if (std::exchange(State, state) == state)
        return;
    switch (state) {
    case TrapState::READY:
        OnReady();
        break;
    case TrapState::ABOUT_TO_ACTIVATE:
        NextStateTime = Time::Now() + ActivationDelay();
        OnAboutToActivate();
        break;
    case TrapState::ACTIVATED:
        ActivateTrap();
        break;
    case TrapState::COOLING_DOWN:
        // Must come before the deadline, which is computed from the refreshed duration.
        RefreshCooldownDuration();
        NextStateTime = Time::Now() + m_cooldownDuration;
        OnCoolingDown();
        break;
    default:
        throw std::out_of_range("state");
    }
    OnStateChanged(*this, TrapState{State});
}

float Trap::GetCooldownRatio() const {
    // With 3 seconds left of 12 this gives 0.25, and 0 once the deadline has passed. It describes
    // a cooldown only in COOLING_DOWN, as the activation delay uses the same deadline.
    return m_cooldownDuration > 0 ? Math::Clamp01((NextStateTime - Time::Now()) / m_cooldownDuration) : 0;
}

void Trap::RefreshCooldownDuration() {
    // Leaves NextStateTime alone, so a cooldown already under way still ends when planned.
    m_cooldownDuration = BaseCooldownDuration() * Shortcuts::Get<UpgradeSystem>()->GetUpgradeValue(EUpgradeType::TRAP);
}

void Trap::Despawn() {
    if (std::exchange(m_isDespawning, true))
        return;
    // Stops the growth from OnStart, which would otherwise pull the scale the other way.
    Tween::KillAll(Owner());
    Tween::Scale(Owner(), 0, kGrowSeconds).Ease(Ease::InBack).OnComplete([this] { Owner().Destroy(); });
}

void Trap::OnKillZombie(ZombieInfo& /*zombie*/) {
    ++Shortcuts::SaveData().TrapKillCount;
}

void Trap::Describe(Fields& fields) {
    fields.Optional("m_trapSound", m_trapSound);
}

void Trap::OnCreate() {
    // Must be read before the scale is shrunk below, since OnStart grows the trap back to it.
    m_baseScale = Owner().LocalScale();
    m_trigger = GetComponent<BoxCollider>();
    // It may be drawn once before it starts.
    Owner().SetLocalScale(kSeedScale);
}

void Trap::OnUpdate() {
    // READY and ACTIVATED pass this check too once the deadline is over, but neither moves on by
    // time.
    if (Time::Now() < NextStateTime)
        return;
    if (State == TrapState::ABOUT_TO_ACTIVATE)
        SetState(TrapState::ACTIVATED);
    else if (State == TrapState::COOLING_DOWN)
        SetState(TrapState::READY);
}

void Trap::SetArmed(bool armed) {
    if (armed)
        m_trigger->SetEnabled(true);
    // The size is read while the trigger is on: after switching it on, or before switching it off.
    // The reading at disarming matters, because the first arming happens in OnStart, when the trap
    // is still at its seed scale.
    if (m_trigger->IsEnabled())
        m_extents = m_trigger->WorldBounds().Size() * 0.5f;
    m_trigger->SetEnabled(armed);
}

Vec3 Trap::BoxCentre() const {
    return m_trigger->WorldCentre();
}

std::span<const Ref<Collider>> Trap::CollidersInBox() const {
    // One query yields at most 100 colliders.
    static std::array<Ref<Collider>, kMaxVictims> found;
    return std::span(found).first(Physics::OverlapBox(BoxCentre(), m_extents, Owner().Rotation(), found,
                                                      LayerHelper::ALL_ZOMBIE, Triggers::Ignore));
}

void Trap::Hurt(std::span<const Ref<Collider>> colliders, float healthFactor, void (*leaveBody)(const ZombieInfo&)) {
    const CrowdController& crowd = *Shortcuts::Get<CrowdController>();
    for (const Ref<Collider>& collider : colliders) {
        // Looked up in its turn: an earlier victim may have blown it up.
        const ZombiePtr zombie = crowd.Find(*collider);
        if (!zombie)
            continue;
        // The damage is a multiple of the base health, not of the victim's own: a factor of 0.5 at
        // a base of 40 deals 20.
        zombie->ShotLaunched(crowd.BaseZombieHealth() * healthFactor);
        zombie->Hit(this);
        if (zombie->WillDie())
            leaveBody(*zombie);
    }
}

void Trap::OnStart() {
    // A trap despawned before its start must not grow against its own shrinking.
    if (!m_isDespawning)
        Tween::Scale(Owner(), m_baseScale, kGrowSeconds).Ease(Ease::OutBack);
    RefreshCooldownDuration();
    Shortcuts::Get<UpgradeSystem>()->OnUpgrade.Add(this, &Trap::OnUpgrade);
    // Called directly, because State is READY from the beginning and SetState would return without
    // arming the trap.
    OnReady();
}

void Trap::OnEnable() {
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &Trap::OnLobby});
}

void Trap::OnDisable() {
    // Either service may be gone by the time a trap is disabled, so both are checked.
    if (Shortcuts::IsSingletonSet<GameStateManager>())
        Shortcuts::GameStateManager().UnregisterOnEnterState(EGameState::LOBBY, {this, &Trap::OnLobby});
    if (const Ref<UpgradeSystem> upgrades = Shortcuts::Get<UpgradeSystem>())
        upgrades->OnUpgrade.Remove(this, &Trap::OnUpgrade);
}

void Trap::OnTriggerEnter(Collider& other) {
    if (LayerHelper::IsZombieLayer(other.Layer()))
        SetState(TrapState::ABOUT_TO_ACTIVATE);
}

void Trap::OnUpgrade(EUpgradeType type) {
    if (type == EUpgradeType::TRAP)
        RefreshCooldownDuration();
}

void Trap::OnLobby(EGameState /*newState*/, EGameState oldState) {
    // This cuts short a strike or cooldown left over from play. Arriving from LOADING leaves the
    // state as it is.
    if (oldState != EGameState::LOADING)
        SetState(TrapState::READY);
}
