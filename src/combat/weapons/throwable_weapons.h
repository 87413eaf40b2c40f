#pragma once

#include "combat/weapons/animated_weapon.h"
#include "engine/animation/tween.h"

class BellExplosiveBullet;
class BulletBase;
class BulletProvider;
class WeaponLevelVisualHandler;

/// A weapon that leaves the hand. While it has targets the throw clip loops: each round puts the model back in the
/// hand, and then throws it at the latest target.
class ThrowableWeaponBase : public AnimatedWeapon {
public:
    ThrowableWeaponBase();

    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    void OnWeaponAnimHit() override;
    void OnWeaponAnimPlayFX() override;
    void MakeGolden() override;
    void MakeNotGolden() override;

protected:
    void OnCreate() override;
    virtual void SetupBullet() = 0;
    /// At the hand.
    Ref<BulletBase> ProvideBullet() const;
    /// The record of a throw that has so many bounces, bolts or tiny bananas.
    BulletInfo MakeThrowInfo(int hits) const;

    Ref<Object> m_projectile; ///< The model in the hand.
    Ref<BulletProvider> m_bulletProvider;
    ZombiePtr m_currentTarget;

private:
    void OnAttackStopped() override { RefillHand(0.1f); }
    void RefillHand(float seconds);

    Tween m_refill;
};

/// Thrown once; the player then takes up the last unlocked weapon again, which is the end of this one.
class ThrowableDynamite : public ThrowableWeaponBase {
public:
    using BulletSlot = std::shared_ptr<const Ref<BellExplosiveBullet>>;

    void UseAsPowerup(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage);
    void OverrideTargetPosition(Vec3 overridePosition);
    /// Its one throw is seen through: scripts start it while they hold the player still.
    void StopAttacking() override {}

    Ref<BellExplosiveBullet> LastBullet() const { return *m_lastBullet; }
    void SetLastBullet(const Ref<BellExplosiveBullet>& bullet) { *m_lastBullet = bullet; }
    /// To wait for the throw with: it goes on showing `LastBullet` after the weapon has gone.
    BulletSlot WatchLastBullet() const { return m_lastBullet; }

private:
    void Describe(Fields& fields) override;
    void SetupBullet() override;

    float m_projectileSpeed = 1; ///< Seconds of flight.
    float m_explosionRadius = 0;

    bool m_overrideTarget = false;
    Vec3 m_overrideTargetPosition{0};
    std::shared_ptr<Ref<BellExplosiveBullet>> m_lastBullet = std::make_shared<Ref<BellExplosiveBullet>>();
};

/// Levels add bounces.
class ShurikenWeapon : public ThrowableWeaponBase {
public:
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void SetupBullet() override;

    Ref<WeaponLevelVisualHandler> m_visualHandler;
    int m_hits = 0;
};

/// Levels add bolts.
class ThunderHammer : public ThrowableWeaponBase {
public:
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { GetWeaponData(); }
    void OnUpdate() override;
    void GetWeaponData();
    void SetupBullet() override;

    Ref<WeaponLevelVisualHandler> m_weaponLevelVisualHandler;
    Ref<Renderer> m_renderer;
    int m_bolts = 0;
};

/// Lands just in front of its target. Levels add tiny bananas.
class BananaWeapon : public ThrowableWeaponBase {
public:
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void SetupBullet() override;

    float m_projectileSpeed = 1; ///< Seconds of flight.
    float m_explosionRadius = 0;
    Ref<WeaponLevelVisualHandler> m_visualHandler;
    int m_tinyBananaAmount = 0;
};
