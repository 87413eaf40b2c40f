#pragma once

#include "combat/weapons/gun.h"
#include "core/fwd.h"
#include "engine/math/curve.h"

inline namespace QuillLib {
class Rotate;
}

/// A gun whose bullets stray to either side of the target.
class SpreadGun : public Gun {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;

protected:
    virtual void ShootAux(const ZombieInfo& target, float baseDamage) = 0;

    float m_angleRange = 0; ///< Degrees from one edge of the spread to the other.
};

/// A fan of pellets, each with the full damage. Levels add pellets and widen the fan.
class Shotgun : public SpreadGun {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    int GetProjectilesForLevel(int level) const override;

private:
    void Describe(Fields& fields) override;
    void ShootAux(const ZombieInfo& target, float baseDamage) override;

    Ref<CameraShakeProfile> m_shakeProfile;
    int m_bulletsPerShot = 0;
};

/// Fast and wild. Levels make it faster and tame the spread.
class Uzi : public SpreadGun {
public:
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;

private:
    void ShootAux(const ZombieInfo& target, float baseDamage) override;
};

/// Spins up for as long as it has targets: it fires ever faster, and sweeps ever wider from side to side. `ShootNPC`
/// starts no burst, so the gun stays uncharged.
class Minigun : public SpreadGun {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void UpgradeFireRate() override;
    void StopAttacking() override { m_isAttacking = false; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { StopAttacking(); }
    void OnPause(bool paused);
    void StartBurst();
    void ShootAux(const ZombieInfo& target, float baseDamage) override;

    float m_maxAngleRange = 0;
    Curve m_chargingDispersion;
    Curve m_chargingFireRate;            ///< Starts above 0, or the first cooldown never ends.
    float m_pingPongDispersionSpeed = 0; ///< Radians of the sweep for each bullet.
    Ref<Rotate> m_drumRotate;

    bool m_isAttacking = false;
    float m_chargingTime = 0;
    float m_currentChargingTimer = 0;
    float m_targetFireRate = 0;
    float m_dispersionAngle = 0;
    int m_bulletsShot = 0;
};
