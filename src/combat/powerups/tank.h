#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/weapons/fire_cooldown.h"
#include "core/fwd.h"
#include "core/util/weighted_pool.h"
#include "engine/audio/audio.h"
#include "engine/scene/component.h"
#include "ui_framework/widgets/i_health_entity.h"

class BulletProvider;
class HealthBar;
class ParticleSystem;
class PlayerController;
class Renderer;

/// The vehicle that the player rides for a while. He steers; its turret fires rockets at his target. Its time starts
/// to run with a level, and its "health" is what is left of that time.
class Tank : public Component, public IZombieKiller, public IHealthEntity {
public:
    float ShootRange() const { return m_shootRange; }

    /// It has landed.
    void Init(bool showHealthBar);
    void Shoot();

    float GetHealthPercent() const override;
    Vec3 GetHealthBarPosition() const override;
    int GetHealthSegmentToDisplay() const override { return 1; }
    void OnKillZombie(ZombieInfo& /*zombie*/) override {}

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void OnPauseChanged(bool paused);
    void TurnTurret();

    Ref<Object> m_rotationTurret;
    float m_shootRange = 10;
    float m_fireRate = 1; ///< Shots a second.
    float m_turretRotationSpeed = 10;
    Ref<BulletProvider> m_bulletProvider;
    Ref<Object> m_bulletSpawn;
    float m_rocketExplosionRadius = 2;
    float m_baseZombieHealthDamageMultiplier = 1;
    Ref<ParticleSystem> m_fallImpactFX;
    Ref<ParticleSystem> m_muzzleFlashFX;
    SoundName m_shootSound;
    SoundName m_tankFallSound;
    SoundName m_tankEngineSound;
    WeightedPool<Color> m_tankPossibleColorsPool;
    std::vector<Ref<Renderer>> m_renderersAffectedByColorChange;

    Ref<PlayerController> m_playerController;
    Ref<HealthBar> m_durationBar;
    SoundHandle m_engine;
    float m_delayBetweenShoot = 0;
    FireCooldown m_shootTimer;
    bool m_hasEnteredIngame = false;
    float m_equippedTimer = 0;
};

/// The tank's tracks: while it moves, they kill every zombie that they touch, and each costs it some speed.
class TankKillZone : public Component {
private:
    void Describe(Fields& fields) override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;

    void ZombieDeath(const ZombieInfo& zombie) const;

    Ref<Tank> m_tank;
    Ref<CameraShakeProfile> m_cameraShakeProfile;
    Ref<ParticleSystem> m_impactFX;
};
