#pragma once

#include "combat/weapons/weapon_base.h"

/// A weapon that is swung or thrown. `Shoot` only starts the wielder's attack clip, at a speed that gives the fire
/// rate, and the clip's events do the work.
class AnimatedWeapon : public WeaponBase {
public:
    /// Throws: it takes an arm.
    bool ShootNPC(const ZombiePtr& target, float baseDamage) final;
    using WeaponBase::ApplyLevelStats;
    void ApplyLevelStats(int level) override;
    virtual void StopWeaponAnim() = 0;
    void RefreshAttackAnimSpeed();

protected:
    static constexpr int kUpperBodyLayer = 1;
    static constexpr std::string_view kIdleState = "Idle_Upper";

    /// `attackSeconds` is how long one attack of its clip takes at normal speed.
    explicit AnimatedWeapon(float attackSeconds) : m_attackSeconds(attackSeconds) {}
    void OnStart() override;
    /// Empty until `Setup`, which waits for as long as the player is in the tank.
    Ref<Animator> WielderAnimator() const;
    void CrossFade(std::string_view state, float seconds) const;

    float m_currentBaseDamage = 0; ///< Of the latest `Shoot`.

private:
    void OnUpgrade(EUpgradeType type);
    void OnTankEquipped() { StopWeaponAnim(); }
    void OnTankDisabled() { RefreshAttackAnimSpeed(); }
    void OnInfiniteModeSwitch() { RefreshAttackAnimSpeed(); }

    float m_attackSeconds;
};
