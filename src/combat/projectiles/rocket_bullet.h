#pragma once

#include "combat/projectiles/physic_bullet.h"
#include "core/fwd.h"
#include "engine/animation/tween.h"

class Rigidbody;

/// Leaves the tube slowly, speeds up, and explodes at the first zombie, the first wall or the end of its range.
class RocketBullet : public PhysicBullet {
public:
    using PhysicBullet::Setup;
    void Setup(Vec3 direction, const BulletInfo& info, float explosionRadius);
    void Explode();

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    float m_explosionRadius = 0;
    float m_effectScale = 1; ///< A small blast is drawn larger, or the crowd that it hits would hide it.

private:
    void OnUpdate() override;
    bool OnTargetReached(ZombieInfo& zombie) override;
    void OnObstacleReached() override { Explode(); }

    LayerMask m_zombieLayerMask;
    SoundName m_explosionSound;
    Ref<CameraShakeProfile> m_shakeProfile;
    float m_maxSpeed = 0;
};

/// A tumbling body that explodes on a zombie, or a moment after it first touches anything else.
class GrenadeBullet : public RocketBullet {
public:
    using RocketBullet::Setup;
    void Setup(const ZombiePtr& target, Vec3 direction, const BulletInfo& info, float explosionRadius);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnContactBegin(const Contact& contact) override;

    float m_armDuration = 0;
    float m_propulsionForce = 0; ///< Its start speed, for each metre to the target unless distance is ignored.
    bool m_isDistanceIndependent = false;
    SoundName m_bounceSound;

    float m_timeBeforeExplode = 0;
    bool m_isArmed = false;
    Ref<Rigidbody> m_rigidbody;
};

/// One rocket of a salvo: it arcs over everything and explodes where it was told to land.
class QuadRocketBullet : public RocketBullet {
public:
    using RocketBullet::Setup;
    void Setup(const BulletInfo& info, float explosionRadius, Vec3 targetPoint);

private:
    void OnUpdate() override {}
    void OnDisable() override { m_flight.Kill(); }

    Tween m_flight;
};
