#pragma once

#include "engine/scene/component.h"

class Animator;
class ParticleSystem;

/// Where flat effects lie, clear of the floor.
inline constexpr float kFloorEffectHeight = 0.1f;

/// Takes a particle effect from the pool of `effectTemplate`, places it and plays it from its start. One that has a
/// `ReturnToPoolVFX` goes back by itself.
Ref<ParticleSystem> PlayPooledEffect(const Ref<Object>& effectTemplate, Vec3 position, const Quat& rotation = {});

/// Sends a pooled particle effect back to its pool when its last particle has gone.
class ReturnToPoolVFX : public Component {
public:
    Ref<::ParticleSystem> ParticleSystem() const;

    /// The pool's key, and the object that goes back to it. `PlayPooledEffect` sets both.
    const Ref<Object>& Template() const { return m_template; }
    void SetTemplate(const Ref<Object>& source) { m_template = source; }
    const Ref<Object>& Instance() const { return m_instance; }
    void SetInstance(const Ref<Object>& instance) { m_instance = instance; }

private:
    void OnCreate() override;
    void OnParticleSystemStopped();

    Ref<Object> m_template;
    Ref<Object> m_instance;
};

/// Plays a pooled object's clip from its start each time, and sends it back when the clip calls `OnAnimationEnd`.
class ReturnToPoolAnimation : public Component {
public:
    void OnAnimationEnd();

private:
    void Describe(Fields& fields) override;
    void OnEnable() override;

    std::string m_template; ///< By name, since a template's reference to itself would be remapped to each copy.
    Ref<Animator> animator;
};
