/*
 * Lets a character fire a chosen weapon at the simulator's dummies without a player.
 * OnSimulationStart puts on the skin and builds the weapon; each update then finds the zombies in
 * range, shoots when the cooldown allows and vibrates now and then. The animation callbacks are
 * passed on to the weapon. All of this rests on m_currentWeapon, and without one the updates and
 * callbacks do nothing.
 */
#include "debug/simulator/simulator_character.h"

#include "combat/player/player_helper.h"
#include "combat/weapons/weapon_base.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "economy/skins/player_skin_replicator.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/platform/haptics.h"

REGISTER_COMPONENT(SimulatorCharacter);
REGISTER_COMPONENT(SimulatorCharacterAnimationCallback);

namespace {

constexpr float kVibrationSeconds = 0.2f;

} // namespace

bool SimulatorCharacter::ClosestZombieComparison(const ZombiePtr& a, const ZombiePtr& b) {
    return PlayerHelper::ClosestZombieComparison(a, b);
}

void SimulatorCharacter::Describe(Fields& fields) {
    fields.Optional("m_skinType", m_skinType);
    fields.Optional("m_weaponType", m_weaponType);
    fields.Optional("m_fireRate", m_fireRate);
    fields.Optional("m_fireDamage", m_fireDamage);
    fields.Required("m_animator", m_animator);
    fields.Required("m_skinReplicator", m_skinReplicator);
    fields.Required("m_leftHand", m_leftHand);
    fields.Required("m_rightHand", m_rightHand);
    fields.Required("m_bulletObstacleMask", m_bulletObstacleMask);
}

void SimulatorCharacter::OnSimulationStart() {
    m_skinReplicator->ApplySkin(m_skinType);
    // A repeated start replaces the weapon, so the old object has to go first or both would stay
    // in the hands.
    if (m_currentWeapon)
        m_currentWeapon->WeaponObject().Destroy();
    const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>();
    m_currentWeapon = weapons->CreateInHand(m_weaponType, m_leftHand, m_rightHand);
    if (!m_currentWeapon)
        return;
    // The lookup throws if there is no animator for the weapon's animation type.
    m_animator->SetController(weapons->AnimatorForWeapon.at(m_currentWeapon->WeaponAnimationType()));
    m_currentWeapon->Setup(this, this);
    m_currentWeapon->ApplyLevelStats(0);
}

void SimulatorCharacter::OnUpdate() {
    if (!m_currentWeapon)
        return;
    // Must come before the shot, which takes its targets from the list filled here.
    UpdateZombiesInRange();
    // A shot that the weapon refuses does not extend the cooldown.
    if (m_shootCooldown.Tick() && m_currentWeapon->Shoot(m_raycastedZombiesInRange, 1, m_fireDamage)) {
        // A fire rate of 4 and a weapon factor of 2 give a pause of 1 / 8 = 0.125.
        m_shootCooldown.Extend(1 / (m_fireRate * m_currentWeapon->FireRateFactor()));
        // Fast weapons do not vibrate on every shot: with shots 0.125 apart, the second falls
        // within the 0.2 and stays silent.
        if (m_shootVibrationCooldown <= 0) {
            Haptics::Play(HapticPreset::Selection);
            m_shootVibrationCooldown = kVibrationSeconds;
        }
    }
    m_shootVibrationCooldown -= Time::Delta();
}

void SimulatorCharacter::UpdateZombiesInRange() {
    // The crowd of this scene is the simulator's dummies and nothing else, and none of those goes off when close.
    std::vector<ZombiePtr> detonated;
    // The limit is passed as a square, so the factor scales the square and not the distance: a
    // range of 10 and a factor of 1.21 give 121, the square of 11.
    const float range = m_currentWeapon->ShootRange;
    m_currentInfo = PlayerHelper::UpdateZombiesInRange(
        Position(), m_zombiesInRange, m_raycastedZombiesInRange, detonated, m_bulletObstacleMask,
        range * range * Shortcuts::GameParameters().ShootRangeFactor.Value());
}

void SimulatorCharacter::OnWeaponAnimHit() {
    // An animation event can arrive while there is no weapon, for instance when none could be
    // created.
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimHit();
}

void SimulatorCharacter::OnWeaponAnimCheckNeedHit() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimCheckNeedHit();
}

void SimulatorCharacter::OnWeaponAnimPlayFX() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimPlayFX();
}

void SimulatorCharacterAnimationCallback::Describe(Fields& fields) {
    using Self = SimulatorCharacterAnimationCallback;
    fields.Operation("WeaponAnimHit", this, &Self::WeaponAnimHit);
    fields.Operation("WeaponAnimCheckNeedHit", this, &Self::WeaponAnimCheckNeedHit);
    fields.Operation("WeaponAnimPlayFX", this, &Self::WeaponAnimPlayFX);
}
