#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"

class ParticleSystem;

/// A spitter's pooled shot. It flies a fixed arc to a spot that it marks on the floor, and leaves a puddle there.
class AcidBall : public Component {
public:
    void Setup(const ZombiePtr& instigator, Vec3 start, Vec3 end);
    Vec3 Landing() const { return m_end; }

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void Land();

    Ref<Object> m_targetIcon;
    Ref<Object> m_visual; ///< Hidden from the landing on, while the trail fades.
    SoundName m_splashSound;

    Vec3 m_start{0};
    Vec3 m_bezier{0};
    Vec3 m_end{0};
    float m_lifeTime = 0;
    float m_arrivalTime = 0;
    bool m_reachedTarget = false;
    ZombiePtr m_instigator;
};

/// A pooled patch of acid that hurts the player once a second while he stands in it. A new level or a revive
/// dries it up.
class AcidPuddle : public Component {
public:
    void Setup(float instigatorAttackDamage);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnTriggerStay(Collider& other) override;
    void DryUp();
    Routine Bubble(float seconds);

    Ref<ParticleSystem> m_puddleFX; ///< Authored to last ten seconds.
    std::vector<Ref<ParticleSystem>> m_childParticles;

    float m_damageCooldown = 0;
    float m_lifespan = 0;
    float m_attackDamage = 0;
};
