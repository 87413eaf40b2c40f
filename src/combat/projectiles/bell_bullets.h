#pragma once

#include "combat/projectiles/bullet_base.h"
#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"

class Renderer;
class WeaponLevelVisualHandler;

/// A projectile that is lobbed at a point on the ground, over whatever stands in between.
class BellTrajectoryBullet : public BulletBase {
public:
    using BulletBase::Setup;
    void Setup(const BulletInfo& info, Vec3 targetPoint, float pathDuration, float projectileHeight);

    /// The height of a landing point.
    static constexpr float kGroundHeight = 0.001f;

protected:
    void Describe(Fields& fields) override;
    virtual void OnTargetReached() = 0;

private:
    void OnDisable() override { m_flight.Kill(); }

    Ease m_easeType = Ease::Linear;
    float m_pathDuration = 0;
    Tween m_flight;
};

/// A lobbed charge that explodes where it lands: the dynamite.
class BellExplosiveBullet : public BellTrajectoryBullet {
public:
    using BellTrajectoryBullet::Setup;
    void Setup(WeaponType weaponType, const BulletInfo& info, Vec3 targetPoint, float pathDuration,
               float explosionRadius, float explosionVFXRadius, float projectileHeight);
    virtual void Explode();

protected:
    void Describe(Fields& fields) override;

    WeaponType m_weaponType = WeaponType::DYNAMITE;
    float m_explosionRadius = 0;
    float m_explosionVFXRadius = 0;
    LayerMask m_zombieLayerMask;
    SoundName m_explosionSound;

private:
    void OnTargetReached() override { Explode(); }

    Ref<CameraShakeProfile> m_shakeProfile;
};

/// Explodes, then scatters as many tiny bananas as its record has hits, which explode in turn.
class BananaBullet : public BellExplosiveBullet {
public:
    void SetBulletProvider(const Ref<BulletProvider>& provider) { m_bulletProvider = provider; }
    void SetIsMainBanana(bool isMainBanana);
    void Explode() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    Routine SpawnTinyBananas();

    float m_tinyBananaDamageFactor = 1;
    float m_tinyBananaExplosionRadiusFactor = 1;
    SoundName m_mainExplosionSound;
    Ref<WeaponLevelVisualHandler> m_visualHandler;

    Ref<Renderer> m_renderer;
    Ref<BulletProvider> m_bulletProvider;
    Vec3 m_baseScale{1};
    bool m_isMainBanana = false;
};
