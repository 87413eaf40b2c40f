#pragma once

#include "combat/projectiles/bullet_base.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"

/// A bolt held between the weapon, or one zombie, and another zombie. It hurts as it appears, and a moment later forks
/// to the zombies nearby, weaker with each generation.
class ElectricArcBullet : public BulletBase {
public:
    /// Neither end of an arc is lower than this.
    static constexpr float PreferredHeight = 1.5f;

    using BulletBase::Setup;
    /// `fromTarget` is empty for the weapon's own arc, which starts at the record's `SpawnTransform`.
    void Setup(const ZombiePtr& target, const BulletInfo& bulletInfo, const Ref<BulletProvider>& bulletProvider,
               const ZombiePtr& fromTarget);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;
    Routine SpawnArcs();
    void FollowAnchors();
    void Stretch();

    LayerMask m_zombieLayerMask;
    SoundName m_hitSound;
    float m_nextTargetRadius = 0;
    float m_lifeDuration = 0;
    float m_damageReductionFactor = 1;
    int m_maxArcShot = 0;
    Ref<Object> m_fxTransform; ///< One metre long, and centred.

    ZombiePtr m_currentTarget;
    ZombiePtr m_fromTarget;
    /// The zombie that it is drawn from. A record, since the object of one that dies goes to another.
    ZombiePtr m_startAnchor;
    Ref<BulletProvider> m_bulletProvider;
    float m_lifeCooldown = 0;
    Vec3 m_baseFxScale{1};
    Vec3 m_prevTargetPosition{0};
    Vec3 m_prevSpawnPosition{0};
};
