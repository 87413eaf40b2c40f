#pragma once

#include "combat/weapons/weapon_base.h"
#include "engine/audio/audio.h"
#include "engine/math/curve.h"
#include "engine/physics/physics.h"

class LaserBeam;

/// A beam that charges for as long as it is held. Each shot owes one hit to the first thing on the wielder's line of
/// aim, which hurts more the higher the charge.
class ContinuousLaserWeapon : public WeaponBase {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void StopAttacking() override;
    void MakeGolden() override;
    void MakeNotGolden() override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    /// What the beam ends on.
    virtual std::optional<CastHit> CastBeam(const Ray& ray) const;
    /// Lands the hit that is owed.
    virtual void Burn(const ZombiePtr& zombie, float charge);
    void ZombieDeath(const ZombieInfo& zombie) const;
    void UpdateLaserColor(Color color);
    static void UpdateParticleSystemColor(Color color, ParticleSystem& system);

    LayerMask m_laserLayerMask;
    float m_chargingTime = 0;

private:
    void OnStart() override;
    void OnDisable() override { StopAttacking(); }
    void OnPause(bool paused);
    void Fire(float baseDamage);
    void ShowBeam(const Ray& ray, const std::optional<CastHit>& hit, float charge);

    Ref<LaserBeam> m_laser;
    bool m_isAirborne = false; ///< The muzzle is above the zombies' heads, so the beam slopes down to what it hits.
    SoundName m_laserSoundLoop;
    Curve m_chargingCurve;
    Curve m_chargingSoundPitchCurve; ///< Semitones; 4 is the sound's own pitch.
    Gradient m_chargingColor;
    Gradient m_chargingGoldColor;
    std::vector<Ref<ParticleSystem>> m_laserFXToColor;

    std::vector<Ref<ParticleSystem>> m_tintedSystems; ///< Those, and every system below them.
    const Gradient* m_currentLaserGradient = &m_chargingColor;
    float m_baseWidth = 1;
    float m_currentChargingTimer = 0;
    bool m_isAttacking = false;
    float m_baseDamage = 0;
    bool m_needShoot = false;
    SoundHandle m_loopSound;
};
