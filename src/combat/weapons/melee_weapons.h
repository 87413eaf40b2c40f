#pragma once

#include "combat/weapons/animated_weapon.h"
#include "engine/math/color.h"
#include "engine/physics/layers.h"

class BulletProvider;
class Camera;
class Collider;
class LightSaberLevelVisualHandler;
struct StrikeCone;

/// A blade. It swings forehand and backhand in turn until nothing is left in reach.
class MeleeWeaponBase : public AnimatedWeapon {
public:
    MeleeWeaponBase();

    /// Leaves a swing that is under way alone.
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    void OnWeaponAnimHit() override;
    void OnWeaponAnimPlayFX() override;
    void MakeGolden() override;
    void MakeNotGolden() override;

protected:
    void Describe(Fields& fields) override;
    virtual void OnHitTrigger(float baseDamage) = 0;
    /// The next swing goes the other way.
    void SwingBack() { m_invertFX = !m_invertFX; }

private:
    void OnDestroy() override { UseSlashFX(nullptr); }
    void UseSlashFX(const Ref<ParticleSystem>& effectTemplate);
    void RotateSlashFX() const;

    Ref<ParticleSystem> m_slashFXTemplate;
    Ref<ParticleSystem> m_slashGoldFXTemplate;

    Ref<ParticleSystem> m_currentSlashTemplate;
    Ref<ParticleSystem> m_slashFX; ///< Made under the wielder's anchor by the first swing.
    bool m_invertFX = false;
};

/// The katana: it cuts the front row of the zombies in a cone. Levels widen the cone.
class ConeSlasher : public MeleeWeaponBase {
public:
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void OnWeaponAnimCheckNeedHit() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnHitTrigger(float baseDamage) override;
    StrikeCone Cone() const;
    static void ZombieDeath(const ZombieInfo& zombie);

    LayerMask m_detectionLayer;
    float m_katanaRangeOffset = 0; ///< How far a cut goes past the nearest zombie.

    float m_angleRange = 0;
    float m_augmentedRange = 0;
    std::array<Ref<Collider>, 50> m_slashColliders;
};

/// Each swing sends an arc of light at its target. Levels make the arc faster.
class LightSaber : public MeleeWeaponBase {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void OnWeaponAnimCheckNeedHit() override;
    void MakeGolden() override;
    void MakeNotGolden() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnHitTrigger(float baseDamage) override;

    Ref<Material> m_goldBladeBlurMaterial;
    Ref<Object> m_lightArcSpawnTransform;
    int m_bulletPenetration = 0;
    Ref<ParticleSystem> m_lightSaberTrails;
    Color m_saberTrailsGoldColor;
    Ref<LightSaberLevelVisualHandler> m_visualHandler;

    Color m_saberTrailsBaseColor;
    Ref<BulletProvider> m_bulletProvider;
    ZombiePtr m_currentTarget;
    float m_speedFactor = 0;
};

/// Turns the flat glow of a blade about the blade, to face the camera.
class LightSaberBillboard : public Component {
private:
    void Describe(Fields& fields) override;
    void OnLateUpdate() override;

    float m_yRotationOffset = 90;
    Ref<Camera> m_camera;
};
