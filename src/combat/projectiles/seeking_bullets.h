#pragma once

#include "combat/projectiles/bullet_base.h"
#include "combat/zombies/ragdoll.h"
#include "core/fwd.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"

class Renderer;
class WeaponLevelVisualHandler;

/// A projectile that cannot miss. It takes its target's health at launch, so that nobody wastes shots on a doomed
/// zombie, and lands the hit when it arrives.
class SeekingBullet : public BulletBase {
public:
    using BulletBase::Setup;
    /// Throws: it needs a zombie.
    void Setup(Vec3 direction, const BulletInfo& bulletInfo) final;

protected:
    void Describe(Fields& fields) override;
    /// This frame's step. Returns whether it has arrived.
    bool FlyToward(Vec3 point);
    bool FlyLevelToward(const ZombieInfo& target);
    /// Pushes the zombie on along the flight, alive or dead.
    void Strike(ZombieInfo& target, Ragdoll::RagdollMaterial material) const;

private:
    float m_speed = 10;
    Vec3 m_flightDirection{0};
};

/// Flies to one zombie and stuns it.
class HomingBullet : public SeekingBullet {
public:
    using SeekingBullet::Setup;
    void Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) override;

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    Vec3 AimPoint() const;

    Ragdoll::RagdollMaterial m_ragdollMaterial = Ragdoll::RagdollMaterial::DEFAULT;
    ZombiePtr m_target;
};

/// Bounces from each zombie to the nearest other one, until its hits are used up.
class ShurikenBullet : public SeekingBullet {
public:
    using SeekingBullet::Setup;
    void Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) override;
    /// A free pick costs no hit. Returns whether it found a zombie.
    bool PickNextTarget(bool isFree);

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;

    LayerMask m_zombieLayerMask;
    SoundName m_hitSound;
    float m_nextTargetRadius = 0;

    ZombiePtr m_nextTarget;
    bool m_isShot = false;
};

/// Tumbles to its zombie, then calls lightning down on those around it, one after another.
class ThunderHammerBullet : public SeekingBullet {
public:
    using SeekingBullet::Setup;
    void Setup(const ZombiePtr& target, const BulletInfo& bulletInfo) override;

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { GetWeaponData(); }
    void OnUpdate() override;
    void GetWeaponData();
    void Land();
    Routine StruckBolts();
    void StrikeBolt(ZombieInfo& zombie, bool withSound);

    LayerMask m_zombieLayerMask;
    SoundName m_hitSound;
    SoundName m_boltSound;
    float m_boltsRadius = 0;
    float m_boltsDamageFactor = 1;
    float m_rotationSpeed = 0; ///< Degrees a second.
    Ref<CameraShakeProfile> m_cameraShakeProfile;
    Ref<WeaponLevelVisualHandler> m_weaponLevelVisualHandler;

    Ref<Renderer> m_renderer;
    ZombiePtr m_target;
    bool m_hasHit = false;
};

/// Keeps the lightning on a thunder hammer's model crackling, also while the game is paused.
void AnimateHammerLightning(const Renderer& hammer);
