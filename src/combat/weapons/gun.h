#pragma once

#include "combat/weapons/weapon_base.h"

class BulletBase;
class BulletProvider;

/// What the weapons that fire pooled bullets have in common: a muzzle, a flash and falling cases.
class Gun : public WeaponBase {
protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    /// The zombies that one call of `Shoot` fires at.
    static std::span<const ZombiePtr> FirstTargets(std::span<const ZombiePtr> zombiesInRange, int amount);
    Ref<BulletBase> ProvideBullet(Vec3 direction) const;
    Vec3 AimAt(const ZombieInfo& target) const { return AimDirection(m_bulletSpawnTransform->Position(), target); }
    /// One bullet for the target alone.
    void FireAt(const ZombiePtr& target, float baseDamage, int penetration, float stunSeconds) const;
    /// One plain bullet, that many degrees to the right of the target.
    void FireAtAngle(const ZombieInfo& target, float degrees, float baseDamage) const;
    void ShowShot() const;
    void EjectCase() const;

    Ref<ParticleSystem> m_muzzleFlashFX;
    Ref<Object> m_bulletSpawnTransform;
    Ref<BulletProvider> m_bulletProvider;

private:
    Ref<ParticleSystem> m_fallingRoundFX;
};
