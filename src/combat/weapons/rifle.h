#pragma once

#include "combat/weapons/gun.h"

/// The plain gun: one aimed bullet for each target. Levels change its damage and its rate alone.
class AimedGun : public Gun {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    void MakeGolden() override;
    void MakeNotGolden() override;

protected:
    void Describe(Fields& fields) override;
    virtual void ShootAux(float baseDamage, const ZombiePtr& target);

    int m_bulletPenetration = 0;
    float m_stunDuration = 0;

private:
    bool m_isFireArm = true; ///< It has a flash and cases.
};

/// The rifle, the desert eagle and the crossbow, each with its perk.
class Rifle : public AimedGun {
public:
    using WeaponBase::ApplyLevelStats;
    /// Throws for a template of any other type.
    void ApplyLevelStats(int level) override;
};

/// Fires lightning that forks from zombie to zombie.
class ElectricArcWeapon : public Rifle {
private:
    void Describe(Fields& fields) override;
    void ShootAux(float baseDamage, const ZombiePtr& target) override;

    int m_hits = 0; ///< Generations of forks.
};
