#include "world/traps/fire_trap.h"

#include "combat/zombies/ragdoll.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"

REGISTER_COMPONENT(FireTrap);

void FireTrap::Describe(Fields& fields) {
    Trap::Describe(fields);
    fields.Required("m_fireFX", m_fireFX);
}

void FireTrap::OnUpdate() {
    Trap::OnUpdate();
    // The timer runs down in every state, so that the first burn comes with the first flame.
    if (State != TrapState::ACTIVATED || m_damageTimer >= 0) {
        m_damageTimer -= Time::Delta();
        return;
    }
    m_damageTimer = 1;
    Hurt(CollidersInBox(), Shortcuts::GameParameters().FireTrapDamageFactorPerSecond.Value(),
         [](const ZombieInfo& zombie) { Ragdoll::Spawn(zombie, Ragdoll::RagdollMaterial::FIRE); });
}

void FireTrap::OnDestroy() {
    Audio::StopAllOn(Owner());
}

void FireTrap::OnReady() {
    SetArmed(true);
    // The lobby can cut a fire short; its timer must not then send an armed trap into a cooldown.
    m_burning.Stop();
    PutOut();
}

void FireTrap::ActivateTrap() {
    if (CollidersInBox().empty())
        return SetState(TrapState::READY);
    m_fireFX->Play();
    Audio::PlayOn(m_trapSound, Owner());
    m_burning = BehaviourExt::InvokeAfter(this, Shortcuts::GameParameters().FireTrapDuration.Value(),
                                          [this] { SetState(TrapState::COOLING_DOWN); });
}

float FireTrap::ActivationDelay() const {
    return Shortcuts::GameParameters().FireTrapActivationDelay.Value();
}

float FireTrap::BaseCooldownDuration() const {
    return Shortcuts::GameParameters().FireTrapCooldown.Value();
}

void FireTrap::PutOut() {
    Audio::StopAllOn(Owner());
    m_fireFX->Stop();
}
