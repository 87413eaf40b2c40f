#pragma once

#include "combat/weapons/continuous_laser_weapon.h"
#include "combat/weapons/gun.h"

class Turret;

/// A bullet turret's gun. Its factors come from the turret table, by the level of the spot that it stands on.
class BulletTurretGun : public Gun {
public:
    /// Throws: a turret has one target at a time.
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void StopAttacking() override;

protected:
    virtual void ShootAux(float baseDamage, const ZombiePtr& target);

private:
    void Describe(Fields& fields) override;

    Ref<Animator> m_firingAnimator;
    int m_bulletPenetration = 0;
    bool m_isFireArm = true; ///< It has a flash and cases.
    float m_stunDuration = 0;
};

/// A laser turret's beam, which passes over whatever stands too close to the mount.
class LaserTurretGun : public ContinuousLaserWeapon {
public:
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    /// `level`, the weapon type's own, sets only the time it takes to charge.
    void ApplyLevelStats(int level) override;
    void StopAttacking() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    std::optional<CastHit> CastBeam(const Ray& ray) const override;
    void Burn(const ZombiePtr& zombie, float charge) override;

    Ref<Animator> m_firingAnimator;
    float m_minimumShootRange = 0;
    Ref<Turret> m_Turret;
};
