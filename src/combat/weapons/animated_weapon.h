#pragma once

#include "combat/weapons/weapon_base.h"

/// A weapon that is swung or thrown. `Shoot` only starts the wielder's attack clip, at a speed that gives the fire
/// rate, and the clip's events do the work. They count only while this weapon attacks: the arm may also be throwing a
/// powerup, or finishing the swing of the weapon before this one.
class AnimatedWeapon : public WeaponBase {
public:
    /// Throws: it takes an arm.
    bool ShootNPC(const ZombiePtr& target, float baseDamage) final;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    void StopAttacking() override { StopWeaponAnim(); }
    void StopWeaponAnim();
    void RefreshAttackAnimSpeed();

protected:
    static constexpr int kUpperBodyLayer = 1;
    static constexpr std::string_view kIdleState = "Idle_Upper";

    /// `attackSeconds` is how long one attack of its clip takes at normal speed, and `restSeconds` how long the arm
    /// takes to come to rest.
    AnimatedWeapon(float attackSeconds, float restSeconds)
        : m_attackSeconds(attackSeconds), m_restSeconds(restSeconds) {}
    void OnStart() final;
    virtual void OnAttackStopped() {}
    /// Empty until `Setup`, which waits for as long as the player is in the tank.
    Ref<Animator> WielderAnimator() const;
    void CrossFade(std::string_view state, float seconds) const;

    float m_currentBaseDamage = 0; ///< Of the latest `Shoot`.
    bool m_isAttacking = false;

private:
    void OnUpgrade(EUpgradeType type);
    void OnTankEquipped() { StopWeaponAnim(); }
    void OnTankDisabled() { RefreshAttackAnimSpeed(); }
    void OnInfiniteModeSwitch() { RefreshAttackAnimSpeed(); }

    float m_attackSeconds;
    float m_restSeconds;
};
