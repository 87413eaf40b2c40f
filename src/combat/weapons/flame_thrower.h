#pragma once

#include "combat/weapons/weapon_base.h"
#include "engine/audio/audio.h"
#include "engine/physics/layers.h"

class Collider;

/// A stream that burns every zombie in a cone with each shot. Levels make it longer.
class FlameThrower : public WeaponBase {
public:
    bool Shoot(std::span<const ZombiePtr> zombiesInRange, int amount, float baseDamage) override;
    /// The stream stops by itself a moment after the last call.
    bool ShootNPC(const ZombiePtr& target, float baseDamage) override;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void StopAttacking() override;
    void MakeGolden() override;
    void MakeNotGolden() override;

    /// The pilot light.
    const Ref<ParticleSystem>& StartingFlameFX() const { return m_startingFlameFX; }

protected:
    void Describe(Fields& fields) override;
    /// Chooses the formula of what levels improve.
    virtual void SetupUpgradeFormula();
    virtual void ShootAux(float baseDamage, bool sound3D);
    virtual void ActionOnZombie(float baseDamage, ZombieInfo& zombieInfo);
    void StartStream(bool sound3D);
    void SweepCone(Vec3 origin, const Quat& rotation, float baseDamage);

    GameParameter<std::string> GameParameterList::* m_upgradeFormula = nullptr;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { StopAttacking(); }
    void OnPause(bool paused);
    void UseFlame(const Ref<ParticleSystem>& flame);
    static void ZombieDeath(const ZombieInfo& zombie);

    float m_angleRange = 0; ///< The cone's full angle.
    Ref<ParticleSystem> m_flameFX;
    Ref<ParticleSystem> m_flameGoldFX;
    LayerMask m_detectionLayer;
    SoundName m_fireLoopSound;
    SoundName m_fireLoopSoundNPC;
    Ref<ParticleSystem> m_startingFlameFX;

    bool m_isAttacking = false;
    std::array<Ref<Collider>, 150> m_coneColliders;
    float m_cooldownBeforeStop = 0;
    Ref<ParticleSystem> m_currentFlameFX;
    SoundHandle m_loopSound;
};

/// A stream of frost that slows instead of hurting.
class FreezeThrower : public FlameThrower {
public:
    void ApplyDroneLevelStats(int level) override;

private:
    void Describe(Fields& fields) override;
    void SetupUpgradeFormula() override;
    void ShootAux(float baseDamage, bool sound3D) override;
    void ActionOnZombie(float baseDamage, ZombieInfo& zombieInfo) override;

    bool m_isDroneWeapon = false; ///< Its cone is the drone's, and not its wielder's.
    float m_freezePercentage = 0;
};
