#pragma once

#include "combat/projectiles/bullet_base.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/physics.h"

/// The ordinary bullet. It flies straight, sweeps its path every frame, hits each zombie at most once, and is spent by
/// its last penetration, an obstacle or its range.
class PhysicBullet : public BulletBase {
public:
    void Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) override;
    void Setup(Vec3 direction, const BulletInfo& bulletInfo) override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    /// Fills `m_raycastHits`, and returns how many there are.
    virtual int ColliderCast(Vec3 prevPosition, Vec3 addedTrajectory);
    virtual Vec3 MoveBullet(Vec3& prevPosition, Vec3& addedTrajectory);
    /// Returns whether the bullet flies on.
    virtual bool OnTargetReached(ZombieInfo& zombie);
    virtual void OnObstacleReached() { ReturnBullet(); }
    virtual void OnMaxDistanceReached() { OnObstacleReached(); }
    virtual void ZombieDeath(ZombieInfo& zombie);

    static constexpr float kRagdollImpulse = 15;

    float m_speed = 0;
    LayerMask m_bulletHitMask;
    float m_hitRadius = 0;
    float m_damage = 0; ///< Of the next hit.
    Vec3 m_direction{0};
    float m_knockbackForce = 0;
    std::array<CastHit, 10> m_raycastHits;
    Vec3 m_currentPosition{0};

private:
    void ShowImpact(Vec3 position) const;

    float m_maxDistance = 0;
    float m_damageReductionFactor = 1;
    Ref<Object> m_impactFX; ///< The template of the sparks where it strikes a wall.

    float m_originalSpeed = 0;
    float m_sqrMaxDistance = 0;
    Vec3 m_spawnPos{0};
    int m_remainingPenetration = 0;
    std::vector<ZombiePtr> m_hitZombies;
};

/// The light saber's flying slash: a wide sweep that burns through a row of zombies.
class LightArcBullet : public PhysicBullet {
private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    int ColliderCast(Vec3 prevPosition, Vec3 addedTrajectory) override;
    bool OnTargetReached(ZombieInfo& zombie) override;
    void ZombieDeath(ZombieInfo& zombie) override;

    SoundName m_arcHitSound;
    Vec3 m_currentHitCenter{0};
    Vec3 m_currentHitHalfExtent{0};
    float m_hitSoundCooldown = 0;
};
