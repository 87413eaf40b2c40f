/*
 * Drives the wielder's animator for weapons that attack through a clip, setting the clip's speed
 * and fading the arm back to idle. OnStart subscribes to the events that change the fire rate or
 * end an attack, and their handlers lead to RefreshAttackAnimSpeed or StopWeaponAnim. While there
 * is no wielder, nothing is sent to an animator.
 */
#include "combat/weapons/animated_weapon.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/animation/animator.h"
#include "world/modes/infinite_mode.h"

bool AnimatedWeapon::ShootNPC(const ZombiePtr& /*target*/, float /*baseDamage*/) {
    throw std::logic_error(fmt::format("{} cannot be fired by an NPC", EnumName(m_weaponType)));
}

void AnimatedWeapon::ApplyLevelStats(int level) {
    WeaponBase::ApplyLevelStats(level);
    RefreshAttackAnimSpeed();
}

// Only the call that ends an attack fades the arm; repeated calls return early and leave alone
// whatever else the arm is doing.
void AnimatedWeapon::StopWeaponAnim() {
    if (!std::exchange(m_isAttacking, false))
        return;
    CrossFade(kIdleState, m_restSeconds);
    OnAttackStopped();
}

void AnimatedWeapon::RefreshAttackAnimSpeed() {
    // With 2 attacks a second, a factor of 1 and a clip of 0.8 s, the speed is 1.6, and the clip
    // then lasts 0.5 s.
    if (const Ref<Animator> animator = WielderAnimator())
        animator->SetFloat("AttackSpeedMult", WeaponWielder->GetFireRate() * m_fireRateFactor * m_attackSeconds);
}

void AnimatedWeapon::OnStart() {
    // Each of these services may be absent, in which case its events are simply not followed.
    if (const Ref<UpgradeSystem> upgrades = Shortcuts::Get<UpgradeSystem>())
        upgrades->OnUpgrade.Add(this, &AnimatedWeapon::OnUpgrade);
    if (const Ref<PlayerController> player = Shortcuts::Get<PlayerController>()) {
        player->OnDeath.Add(this, &AnimatedWeapon::StopWeaponAnim);
        player->OnTankEquipped.Add(this, &AnimatedWeapon::OnTankEquipped);
        player->OnTankDisabled.Add(this, &AnimatedWeapon::OnTankDisabled);
        player->OnFireRateChanged.Add(this, &AnimatedWeapon::RefreshAttackAnimSpeed);
    }
    if (const Ref<InfiniteMode> mode = Shortcuts::Get<InfiniteMode>()) {
        mode->OnStartInfiniteMode.Add(this, &AnimatedWeapon::OnInfiniteModeSwitch);
        mode->OnEndInfiniteMode.Add(this, &AnimatedWeapon::OnInfiniteModeSwitch);
    }
    RefreshAttackAnimSpeed();
    // The arm may still be at work with the weapon that this one replaced.
    if (!m_isAttacking)
        CrossFade(kIdleState, m_restSeconds);
}

Ref<Animator> AnimatedWeapon::WielderAnimator() const {
    return WeaponWielder ? WeaponWielder->GetAnimator() : nullptr;
}

void AnimatedWeapon::CrossFade(std::string_view state, float seconds) const {
    if (const Ref<Animator> animator = WielderAnimator())
        animator->CrossFade(state, seconds, kUpperBodyLayer);
}

void AnimatedWeapon::OnUpgrade(EUpgradeType type) {
    if (type == EUpgradeType::FIRE_RATE)
        RefreshAttackAnimSpeed();
}
