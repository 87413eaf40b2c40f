/*
 * Implements the body shared by armed characters: health, the rooms it touches, aiming and the
 * weapon in its hand. A scan fills the target lists, shooting and facing read them, and the turn
 * then brings the model round a little in each frame. Trigger callbacks keep the room list, which
 * is emptied whenever the body is moved or switched off. A weapon is first taken up and then
 * armed, and the model's clip events are passed on to it.
 */
#include "combat/player/fighter.h"

#include "combat/player/player_helper.h"
#include "combat/player/player_movement.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/character_mover.h"
#include "engine/render/model_renderer.h"
#include "world/base/room.h"

namespace {

constexpr float kHealthBarHeight = 2.2f;
// Compared with a squared length, so the speed itself is about 0.32.
constexpr float kSqrTurningSpeed = 0.1f; ///< Slower than this, it does not turn to where it is going.
constexpr float kWeaponGrowSeconds = 0.3f;

} // namespace

void Fighter::Describe(Fields& fields) {
    fields.Required("m_characterVisual", m_characterVisual);
    fields.Required("m_weaponLeftTransform", m_weaponLeftTransform);
    fields.Required("m_weaponRightTransform", m_weaponRightTransform);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Optional("m_meleeRotationSpeed", m_meleeRotationSpeed);
    fields.Required("m_bulletObstacleMask", m_bulletObstacleMask);
}

void Fighter::OnCreate() {
    m_characterController = GetComponent<CharacterMover>();
    m_playerMovement = GetComponent<::PlayerMovement>();
    m_animator = m_characterVisual->GetComponentInChildren<Animator>();
    m_renderer = m_characterVisual->GetComponentInChildren<ModelRenderer>();
    m_targetRot = m_characterVisual->Rotation();
}

void Fighter::TriggerImmortalityFrame() {
    // A further call restarts the period from now; it does not add to what is left.
    m_immortalityEndTime = Time::Now() + Shortcuts::GameParameters().InvicibilityCooldown.Value();
}

void Fighter::Heal(int heal) {
    m_health = std::min(GetMaxHealth(), m_health + static_cast<float>(heal));
}

void Fighter::HealFactor(float healFactor) {
    // The new total is rounded, not the gain: with 30.4 of 100 points, a factor of 0.25 makes 55.4
    // and so 55. The total is at least 1 and at most the maximum.
    const int healed = std::max(1, Math::RoundToInt(m_health + GetMaxHealth() * healFactor));
    m_health = std::min(GetMaxHealth(), static_cast<float>(healed));
}

Vec3 Fighter::GetHealthBarPosition() const {
    return Position() + Math::kUp * kHealthBarHeight;
}

void Fighter::Teleport(Vec3 destination) {
    // A move still under way would otherwise go on pulling the body from its new place.
    m_playerMovement->EndMoveTo();
    // With its collider on, so that what has opened beside it hears that it has gone.
    Owner().SetPosition(destination);
    SetColliderEnabled(true);
    m_currentRooms.clear();
}

void Fighter::SetColliderEnabled(bool colliderEnabled) {
    m_characterController->SetEnabled(colliderEnabled);
    // A disabled collider is not relied on to report leaving its rooms, so they are dropped here,
    // without a call to OnRoomChanged.
    if (!colliderEnabled)
        m_currentRooms.clear();
}

// Listening to stay rather than enter lets the list refill after it was cleared while the body
// stood inside a room. The duplicate check keeps OnRoomChanged from being called again for a room
// already listed.
void Fighter::OnTriggerStay(Collider& other) {
    const Ref<Room> room = other.GetComponent<Room>();
    if (!room || std::ranges::count(m_currentRooms, room) > 0)
        return;
    m_currentRooms.push_back(room);
    OnRoomChanged();
}

void Fighter::OnTriggerExit(Collider& other) {
    if (const Ref<Room> room = other.GetComponent<Room>()) {
        std::erase(m_currentRooms, room);
        OnRoomChanged();
    }
}

ZombiePtr Fighter::GetNextTarget() const {
    return m_raycastedZombiesInRange.empty() ? nullptr : m_raycastedZombiesInRange.front();
}

void Fighter::ScanForTargets(float reach) {
    m_currentInfo =
        PlayerHelper::UpdateZombiesInRange(Position(), m_zombiesInRange, m_raycastedZombiesInRange, m_closeKamikaze,
                                           m_bulletObstacleMask, PlayerHelper::SqrScanRange(reach));
}

bool Fighter::Shoot() {
    if (!m_currentWeapon->Shoot(m_raycastedZombiesInRange, 1, GetBulletDamage()))
        return false;
    // The wait starts only after a shot that was fired, so a failed attempt costs nothing. A fire
    // rate of 4 with a factor of 2 gives 1 / 8, or 0.125 seconds.
    m_shootCooldown.Extend(1 / (GetFireRate() * m_currentWeapon->FireRateFactor()));
    return true;
}

void Fighter::FaceTarget() {
    // Needs a target, so call it only when ScanForTargets has left one.
    Face(Math::Flat(m_currentInfo->Position() - Position()));
}

void Fighter::FaceWalk() {
    const Vec3 velocity = Math::Flat(m_characterController->Velocity());
    if (Math::SqrLength(velocity) > kSqrTurningSpeed)
        Face(velocity);
}

void Fighter::Face(Vec3 direction) {
    // A zero direction has no rotation to look along, so the model keeps the one it had.
    if (Math::Normalized(direction) != Vec3(0))
        m_targetRot = Math::LookRotation(direction);
}

void Fighter::Turn() {
    const float speed = m_currentWeaponAnimType == WeaponAnimationType::MELEE ? m_meleeRotationSpeed : m_rotationSpeed;
    // The step is a share of the turn that remains, so it slows toward the end: at a speed of 10
    // and 60 frames a second, about a sixth per frame.
    m_characterVisual->SetRotation(Math::Slerp(m_characterVisual->Rotation(), m_targetRot, Time::Delta() * speed));
}

void Fighter::TakeUpWeapon(WeaponType weaponType) {
    const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>();
    m_currentWeapon = weapons->CreateInHand(weaponType, m_weaponLeftTransform, m_weaponRightTransform);
    // Without a weapon, the animation type and the animator's controller stay as they were.
    if (!m_currentWeapon)
        return;
    m_currentWeaponAnimType = m_currentWeapon->WeaponAnimationType();
    m_animator->SetController(weapons->AnimatorForWeapon.at(m_currentWeaponAnimType));
    Object& weapon = m_currentWeapon->WeaponObject();
    // The weapon's own scale is read first as the end of the tween, which then starts from 0.
    // Unscaled time lets it grow even while the game's time is slowed or stopped.
    m_weaponTween =
        Tween::Scale(weapon, weapon.LocalScale(), kWeaponGrowSeconds).From(0).Ease(Ease::OutBack).Unscaled();
}

void Fighter::ArmWeapon() {
    // Call this only with a weapon in hand, since the pointer is used unchecked.
    m_currentWeapon->Setup(this, this);
    m_currentWeapon->ApplyLevelStats();
    m_currentWeapon->TryMakeGolden();
}

void Fighter::OnWeaponAnimHit() {
    // TakeUpWeapon can leave the hand empty while a clip is still playing; its events are then
    // dropped.
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimHit();
}

void Fighter::OnWeaponAnimCheckNeedHit() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimCheckNeedHit();
}

void Fighter::OnWeaponAnimPlayFX() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimPlayFX();
}
