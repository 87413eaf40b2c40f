/*
 * Carries pooled effects from spawning to their return. A particle effect is told its template and
 * instance as it is spawned, and the stop event of its particle system hands that instance back.
 * An animated object goes back when its clip calls the registered operation, with its template
 * looked up by name.
 */
#include "combat/effects/return_to_pool.h"

#include "core/pools/master_pool.h"
#include "engine/animation/animator.h"
#include "engine/assets/asset.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"

REGISTER_COMPONENT(ReturnToPoolVFX);
REGISTER_COMPONENT(ReturnToPoolAnimation);

Ref<ParticleSystem> PlayPooledEffect(const Ref<Object>& effectTemplate, Vec3 position, const Quat& rotation) {
    const Ref<Object> instance = MasterPool::SpawnObject(effectTemplate, position, rotation);
    // Both are set before Play, so that the stop event finds them.
    if (const auto returner = instance->GetComponent<ReturnToPoolVFX>()) {
        returner->SetTemplate(effectTemplate);
        returner->SetInstance(instance);
    }
    const auto particles = instance->GetComponentInChildren<ParticleSystem>();
    particles->Play();
    return particles;
}

Ref<ParticleSystem> ReturnToPoolVFX::ParticleSystem() const {
    return GetComponentInChildren<::ParticleSystem>();
}

void ReturnToPoolVFX::OnCreate() {
    ParticleSystem()->OnStopped.Add(this, &ReturnToPoolVFX::OnParticleSystemStopped);
}

void ReturnToPoolVFX::OnParticleSystemStopped() {
    // The instance is null until PlayPooledEffect sets it, so an effect played in another way is
    // not returned.
    if (m_instance)
        MasterPool::ReturnObject(m_template, m_instance);
}

void ReturnToPoolAnimation::Describe(Fields& fields) {
    fields.Required("m_template", m_template);
    fields.Required("animator", animator);
    fields.Operation("OnAnimationEnd", this, &ReturnToPoolAnimation::OnAnimationEnd);
}

void ReturnToPoolAnimation::OnEnable() {
    animator->Rebind();
    // A step of no time applies the clip's opening pose at once, instead of leaving the last one
    // showing.
    animator->Update(0);
}

void ReturnToPoolAnimation::OnAnimationEnd() {
    MasterPool::ReturnObject(Assets::Template(m_template), this);
}
