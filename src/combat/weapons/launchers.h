#pragma once

#include "combat/weapons/weapon_base.h"

class BulletBase;
class BulletProvider;

/// Fires one rocket at the nearest zombie. Levels widen the blast.
class RocketLauncher : public WeaponBase {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;

protected:
    void Describe(Fields& fields) override;
    /// Chooses the formula of the blast's radius.
    virtual void SetupUpgradeFormula();
    virtual void ShootAux(const ZombiePtr& target, float baseDamage);
    /// Flashes and kicks, and returns a projectile at the muzzle with the direction in which to send it.
    std::pair<Ref<BulletBase>, Vec3> Launch(const ZombieInfo& target) const;

    Ref<Object> m_bulletSpawnTransform;
    Ref<ParticleSystem> m_muzzleFlashFX;
    float m_rocketExplosionRadius = 0;
    Ref<BulletProvider> m_bulletProvider;
    GameParameter<std::string> GameParameterList::* m_upgradeFormula = nullptr;

private:
    void OnCreate() override;
};

/// Bowls a grenade at the nearest zombie.
class GrenadeLauncher : public RocketLauncher {
public:
    void MakeGolden() override;
    void MakeNotGolden() override;

private:
    void SetupUpgradeFormula() override;
    void ShootAux(const ZombiePtr& target, float baseDamage) override;
};

/// Rains four rockets on and around the nearest zombie.
class QuadRocketLauncher : public RocketLauncher {
public:
    /// Between `min` and `max` away from 0, on either side.
    static float RandomOffset(float min, float max);
    int GetProjectilesForLevel(int /*level*/) const override { return kRockets; }

private:
    static constexpr int kRockets = 4;

    void Describe(Fields& fields) override;
    void SetupUpgradeFormula() override;
    void ShootAux(const ZombiePtr& target, float baseDamage) override;
    Routine ShootWithDelay(BulletInfo info, Vec3 spawnPos, Quat direction, std::array<Vec3, kRockets> targets);

    Ref<ParticleSystem> m_smokeFX;
};
