#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "world/drones/drone_module_base.h"

class WeaponBase;

enum class EWeaponDroneState { IDLE, ATTACK, GO_HOME };

/// A gun for the drone. It closes in on the nearest zombie and fires, and falls back, still firing, whenever it has
/// strayed too far from the player.
class WeaponDroneModule : public DroneModuleBase {
public:
    EWeaponDroneState State() const { return m_state; }
    const ZombiePtr& CurrentTarget() const { return m_currentTarget; }

    void Init(const std::any& /*data*/) override {}
    void OnDespawn() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void DoBehaviour() override;
    bool DoAction() override;
    float GetActionInterval() const override;
    void RefreshStats() override;

    ZombiePtr FindTarget(Vec3 origin) const;
    EWeaponDroneState NextState(Vec3 playerPosition) const;
    void Steer();
    void Aim();

    Ref<WeaponBase> m_weapon;
    float m_rotationSpeed = 12;
    // In metres.
    float m_detectionRange = 8;
    float m_maxDistanceFromPlayer = 7;
    float m_returnHomeDistance = 4;
    bool m_focusZombiesCloseToPlayer = true; ///< Or else those close to the module.

    float m_damage = 0;
    float m_fireRate = 1; ///< Shots a second, before the weapon's own factor.
    ZombiePtr m_currentTarget;
    EWeaponDroneState m_state = EWeaponDroneState::IDLE;
    float m_sqrMaxDistFromPlayer = 0;
    float m_sqrReturnHomeDist = 0;
};
