#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/weapons/fire_cooldown.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "core/save/game_enums.h"
#include "debug/simulator/fight_simulator.h"
#include "engine/physics/layers.h"

class PlayerSkinReplicator;
class WeaponBase;

/// The simulator's shooter. It stands as it was placed, and fires a real weapon at the nearest dummy in sight.
class SimulatorCharacter : public Component, public ISimulationEntity, public IZombieKiller, public IWeaponWielder {
public:
    /// Whether `a` is nearer than `b`.
    static bool ClosestZombieComparison(const ZombiePtr& a, const ZombiePtr& b);

    void OnSimulationStart() override;
    void OnWeaponAnimHit();
    void OnWeaponAnimCheckNeedHit();
    void OnWeaponAnimPlayFX();

    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return Owner().Rotation(); }
    Ref<Animator> GetAnimator() const override { return m_animator; }
    Ref<Object> GetAnchor() const override { return Owner(); }
    float GetFireRate() const override { return m_fireRate; }
    ZombiePtr GetNextTarget() const override { return m_currentInfo; }
    float GetBulletDamage() const { return m_fireDamage; }
    void OnKillZombie(ZombieInfo& /*zombie*/) override {}

private:
    void Describe(Fields& fields) override;
    void OnUpdate() override;
    void UpdateZombiesInRange();

    EPlayerSkinType m_skinType = EPlayerSkinType::DEFAULT;
    WeaponType m_weaponType = WeaponType::RIFLE;
    float m_fireRate = 1; ///< Shots a second, before the weapon's factor.
    float m_fireDamage = 1;
    Ref<Animator> m_animator;
    Ref<PlayerSkinReplicator> m_skinReplicator;
    Ref<Object> m_leftHand;
    Ref<Object> m_rightHand;
    LayerMask m_bulletObstacleMask;

    Ref<WeaponBase> m_currentWeapon;
    ZombiePtr m_currentInfo;
    FireCooldown m_shootCooldown;
    float m_shootVibrationCooldown = 0;
    std::vector<ZombiePtr> m_zombiesInRange;
    std::vector<ZombiePtr> m_raycastedZombiesInRange;
};

/// Sits on the shooter's animated model, and passes the events of its clips up.
class SimulatorCharacterAnimationCallback : public Component {
public:
    void WeaponAnimHit() { m_characterController->OnWeaponAnimHit(); }
    void WeaponAnimCheckNeedHit() { m_characterController->OnWeaponAnimCheckNeedHit(); }
    void WeaponAnimPlayFX() { m_characterController->OnWeaponAnimPlayFX(); }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override { m_characterController = GetComponentInParent<SimulatorCharacter>(); }

    Ref<SimulatorCharacter> m_characterController;
};
