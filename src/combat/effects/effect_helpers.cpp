/*
 * Puts particle systems, sounds and objects to work with a scene's shared singletons. The floor
 * registers itself as it is created, and collision components look it up at their own creation to
 * bounce their particles on it. The follower instead looks the player up anew in each update.
 * Where a lookup finds nothing, that component does nothing.
 */
#include "combat/effects/effect_helpers.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/time/behaviour_ext.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"

// Before the pools are filled.
REGISTER_COMPONENT(ParticleFloor, -1000);
REGISTER_COMPONENT(ParticleCollisionOnFloor);
REGISTER_COMPONENT(FollowPlayer);
REGISTER_COMPONENT(HelicopterSound);
REGISTER_COMPONENT(DiggerHoleFade);

namespace {

constexpr float kRotorSeconds = 3;
constexpr float kRotorFadeSeconds = 1;

} // namespace

void ParticleFloor::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void ParticleCollisionOnFloor::Describe(Fields& fields) {
    fields.Required("m_particleSystem", m_particleSystem);
}

void ParticleCollisionOnFloor::OnCreate() {
    // The floor is looked up once, here, so one that appears later is not picked up by this
    // system.
    if (const auto floor = Shortcuts::Get<ParticleFloor>())
        m_particleSystem->AddCollisionPlane(floor->CachedTransform());
}

void FollowPlayer::OnUpdate() {
    if (const auto player = Shortcuts::Get<PlayerController>())
        Owner().SetPosition(player->Position());
}

void HelicopterSound::Describe(Fields& fields) {
    fields.Required("m_sound", m_sound);
}

void HelicopterSound::Play() {
    // The handle is kept because both the timer set here and OnDestroy fade the sound through it.
    m_playSoundResult = Audio::Play(m_sound);
    BehaviourExt::InvokeAfterRealtime(this, kRotorSeconds, [this] { m_playSoundResult.FadeOut(kRotorFadeSeconds); });
}

void HelicopterSound::OnDestroy() {
    // The sound is a loop, and would otherwise outlast a helicopter that is removed early.
    m_playSoundResult.FadeOut(kRotorFadeSeconds);
}

void DiggerHoleFade::Describe(Fields& fields) {
    fields.Optional("m_meshToFade", m_meshToFade);
    fields.Optional("m_fadeStartTime", m_fadeStartTime);
    fields.Optional("m_fadeDuration", m_fadeDuration);
}
