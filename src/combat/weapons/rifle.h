#pragma once

#include "combat/weapons/gun.h"

/// One aimed bullet for each target: the rifle, the desert eagle and the crossbow.
class Rifle : public Gun {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    /// Throws for a template of any other type than those three.
    void ApplyLevelStats(int level) override;
    void MakeGolden() override;
    void MakeNotGolden() override;

protected:
    void Describe(Fields& fields) override;
    virtual void ShootAux(float baseDamage, const ZombiePtr& target);

private:
    int m_bulletPenetration = 0;
    bool m_isFireArm = true; ///< It has a flash and cases.
    float m_stunDuration = 0;
};

/// Fires lightning that forks from zombie to zombie.
class ElectricArcWeapon : public Rifle {
private:
    void Describe(Fields& fields) override;
    void ShootAux(float baseDamage, const ZombiePtr& target) override;

    int m_hits = 0; ///< Generations of forks.
};
