/*
 * Supplies the spikes for the state machine in Trap. Activation raises them and deals the damage
 * once; the end of that movement starts the cooldown, during which they wait and then sink.
 * Becoming ready cuts any movement short and puts them back down.
 */
#include "world/traps/spike_trap.h"

#include "combat/player/player_controller.h"
#include "combat/zombies/ragdoll.h"
#include "core/camera/camera_shake.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"

REGISTER_COMPONENT(SpikeTrap);

namespace {

constexpr float kLoweredHeight = -0.4f;
constexpr float kMoveSeconds = 0.3f;
constexpr float kShakeReach = 11; ///< Metres from the player.
constexpr float kTossImpulse = 2.5f;
constexpr float kTossTorque = 4;

float RandomSide() {
    const float bias = Random::Range(0.9f, 1.1f);
    // The result is exactly 1 or -1. The bias only shifts the threshold: a roll of 0.5 gives 1 at
    // a bias of 0.9 (0.45), but -1 at 1.1 (0.55).
    return bias * Random::Value() < 0.5f ? 1.0f : -1.0f;
}

void TossBody(const ZombieInfo& zombie) {
    const Ref<Ragdoll> body = Ragdoll::Spawn(zombie);
    // Sideways the impulse is 2.5 along both axes, so bodies fly off diagonally; upward it lies
    // between 6.25 and 7.5.
    body->ApplyImpulse(Vec3{RandomSide(), Random::Range(2.5f, 3.0f), RandomSide()} * kTossImpulse);
    body->ApplyTorque((Vec3{Random::Value(), Random::Value(), Random::Value()} - 0.5f) * kTossTorque);
}

} // namespace

void SpikeTrap::Describe(Fields& fields) {
    Trap::Describe(fields);
    fields.Required("m_cameraShakeProfile", m_cameraShakeProfile);
    fields.Required("m_smokeFX", m_smokeFX);
    fields.Required("m_spikes", m_spikes);
    fields.Optional("m_spikeOnWaitTime", m_spikeOnWaitTime);
}

void SpikeTrap::OnCreate() {
    Trap::OnCreate();
    LowerSpikes();
}

void SpikeTrap::OnReady() {
    SetArmed(true);
    // A rise still in progress would go on lifting the spikes, and its end would send the ready
    // trap into a cooldown.
    m_currentTween.Kill();
    LowerSpikes();
}

void SpikeTrap::ActivateTrap() {
    // This views a buffer that all traps share, so no trap may run another query before Hurt has
    // used it.
    const auto victims = CollidersInBox();
    if (victims.empty())
        return SetState(TrapState::READY);

    m_smokeFX->Play();
    const float distance = glm::distance(BoxCentre(), Shortcuts::Get<PlayerController>()->CurrentPosition());
    // Full shake at the player's feet, half at 5.5 metres, none from 11 on.
    m_cameraShakeProfile->AddTrauma(Math::Clamp01(1 - distance / kShakeReach));
    Audio::PlayAt(m_trapSound, BoxCentre());
    // ACTIVATED has no timer in Trap, so the completed rise is what moves the trap on.
    m_currentTween = Tween::LocalY(m_spikes, 0, kMoveSeconds).Ease(Ease::OutBack).Link(this).OnComplete([this] {
        SetState(TrapState::COOLING_DOWN);
    });
    Hurt(victims, Shortcuts::GameParameters().SpikeTrapDamageFactor.Value(), TossBody);
}

void SpikeTrap::OnCoolingDown() {
    // The cooldown clock is already running while the spikes wait. By default they are down after
    // 1.3 seconds; if the cooldown ends sooner, OnReady drops them at once.
    m_currentTween = Tween::LocalY(m_spikes, kLoweredHeight, kMoveSeconds).Delay(m_spikeOnWaitTime).Ease(Ease::InBack);
}

float SpikeTrap::ActivationDelay() const {
    return Shortcuts::GameParameters().SpikeTrapActivationDelay.Value();
}

float SpikeTrap::BaseCooldownDuration() const {
    return Shortcuts::GameParameters().SpikeTrapCooldown.Value();
}

void SpikeTrap::LowerSpikes() {
    m_spikes->SetLocalPosition(Math::WithY(m_spikes->LocalPosition(), kLoweredHeight));
}
