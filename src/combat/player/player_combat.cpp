// The player from frame to frame: targets, steering, firing, the weapon in hand and the rooms.

#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "combat/player/player_helper.h"
#include "combat/player/player_movement.h"
#include "combat/player/player_powerups.h"
#include "combat/player/player_travel.h"
#include "combat/powerups/tank.h"
#include "combat/weapons/weapon_base.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/input/virtual_joystick.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/pause_manager.h"
#include "debug/pages/camera_debug.h"
#include "economy/weapons/weapon_holder.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/base/time.h"
#include "engine/physics/character_mover.h"
#include "engine/platform/haptics.h"
#include "engine/render/camera.h"
#include "world/base/room.h"
#include "world/game_logic.h"
#include "world/navigation/waypoint.h"

namespace {

constexpr float kStickResponse = 0.25f; ///< An exponent: half a deflection already gives most of the speed.
constexpr float kVibrationSeconds = 0.2f;
constexpr float kSqrTurningSpeed = 0.1f; ///< Slower than this, the character does not turn to where it is going.
constexpr float kWeaponGrowSeconds = 0.3f;
constexpr float kWeaponShrinkSeconds = 0.2f;

} // namespace

void PlayerController::OnUpdate() {
    m_currentPosition = Position();
    ScanForTargets();
    TakeContactDamage();
    if (m_isDead || CameraDebug::ShouldPan)
        return;

    Steer();
    Fire();
    m_powerups->Update();
    ChooseFacing();
    Turn();
    m_currentPosition = Position();
}

void PlayerController::ScanForTargets() {
    const float weaponRange = m_currentWeapon ? m_currentWeapon->ShootRange : 0;
    const float range = IsTankEquipped() ? m_powerups->TankInstance()->ShootRange() : weaponRange;
    m_currentInfoPowerup = PlayerHelper::FindClosestZombieInRange(m_currentPosition, m_bulletObstacleMask,
                                                                  PlayerHelper::SqrScanRange(m_powerups->Range()));
    m_currentInfo =
        PlayerHelper::UpdateZombiesInRange(m_currentPosition, m_zombiesInRange, m_raycastedZombiesInRange,
                                           m_closeKamikaze, m_bulletObstacleMask, PlayerHelper::SqrScanRange(range));
}

void PlayerController::TakeContactDamage() {
    if (PlayerHelper::IsBiting(m_currentInfo))
        TakeDamage(m_currentInfo->ZombieType, m_currentInfo->AttackDamage, m_currentInfo->WaveIndex);
}

void PlayerController::Steer() {
    const Ref<VirtualJoystick> joystick = Shortcuts::Get<VirtualJoystick>();
    if (!joystick || !joystick->IsJoyStickOriginSet())
        return;
    const Vec2 stick = joystick->JoyStickInput();
    const Vec3 direction = m_camera->Owner().TransformDirection({stick.x, 0, stick.y});
    const float strength = std::pow(glm::length(direction), kStickResponse);
    m_playerMovement->Move(Math::Normalized(Vec2(direction.x, direction.z)) * strength);
}

void PlayerController::LowerWeapon(bool isHeld) {
    // A beam, a swing or a round of throws goes on by itself between two shots.
    if (isHeld && m_currentWeapon)
        m_currentWeapon->StopAttacking();
}

void PlayerController::Fire() {
    if (IsTankEquipped() || !m_currentWeapon || PreventShoot.HasToken())
        return;

    if (!PreventMove.HasToken() && m_shootCooldown.Tick() && !Shortcuts::Get<PauseManager>()->IsPaused() &&
        m_currentWeapon->Shoot(m_raycastedZombiesInRange, 1, m_fireDamage)) {
        m_shootCooldown.Extend(1 / (m_fireRate * m_currentWeapon->FireRateFactor()));
        if (m_shootVibrationCooldown <= 0) {
            Haptics::Play(HapticPreset::Selection);
            m_shootVibrationCooldown = kVibrationSeconds;
        }
    }
    m_shootVibrationCooldown -= Time::Delta();
}

void PlayerController::ChooseFacing() {
    Vec3 direction(0);
    if (m_isRotationOverriden) {
        direction = m_overrideRotation;
    } else if (PreventMove.HasToken()) {
        return;
    } else if (m_currentInfo && !IsTankEquipped() && !PreventShoot.HasToken()) {
        direction = Math::Flat(m_currentInfo->Position() - m_currentPosition);
    } else if (m_zombiesInRange.empty() || IsTankEquipped()) {
        const Vec3 velocity = Math::Flat(m_characterController->Velocity());
        if (Math::SqrLength(velocity) > kSqrTurningSpeed)
            direction = velocity;
    }
    if (Math::Normalized(direction) != Vec3(0))
        m_targetRot = Math::LookRotation(direction);
}

void PlayerController::Turn() {
    if (m_travel->HasHelicopter())
        return;
    if (IsTankEquipped())
        return m_powerups->TurnTank(m_targetRot);
    const float speed = m_currentWeaponAnimType == WeaponAnimationType::MELEE ? m_meleeRotationSpeed : m_rotationSpeed;
    m_characterVisual->SetRotation(Math::Slerp(m_characterVisual->Rotation(), m_targetRot, Time::Delta() * speed));
}

void PlayerController::OverrideRotation(Vec3 rotation) {
    m_overrideRotation = rotation;
    m_isRotationOverriden = true;
}

void PlayerController::MoveTo(Vec3 targetPosition, std::function<void()> onEnd, float patience) {
    m_playerMovement->MoveTo(targetPosition, std::move(onEnd), patience);
}

float PlayerController::GetCurrentSpeed() const {
    return m_playerMovement->Speed();
}

ZombiePtr PlayerController::GetNextTarget() const {
    return m_raycastedZombiesInRange.empty() ? nullptr : m_raycastedZombiesInRange.front();
}

void PlayerController::OnKillZombie(ZombieInfo& /*info*/) {
    GameSaveData& save = Shortcuts::SaveData();
    ++save.AllWeaponData[save.CurrentWeapon].KillCount;
}

void PlayerController::SpawnWeapon(WeaponType weaponType) {
    const Ref<WeaponManager> weapons = Shortcuts::Get<WeaponManager>();
    m_currentWeapon = weapons->CreateInHand(weaponType, m_weaponLeftTransform, m_weaponRightTransform);
    if (!m_currentWeapon)
        return;
    m_currentWeaponAnimType = m_currentWeapon->WeaponAnimationType();
    m_animator->SetController(weapons->AnimatorForWeapon.at(m_currentWeaponAnimType));

    Object& weapon = m_currentWeapon->WeaponObject();
    m_weaponTween =
        Tween::Scale(weapon, weapon.LocalScale(), kWeaponGrowSeconds).From(0).Ease(Ease::OutBack).Unscaled();
    if (IsTankEquipped())
        m_powerups->PostponeWeaponSetup();
    else
        ArmWeapon();
}

void PlayerController::ArmWeapon() {
    m_currentWeapon->Setup(this, this);
    m_currentWeapon->ApplyLevelStats();
    m_currentWeapon->TryMakeGolden();
}

void PlayerController::ReplaceWeapon(WeaponType weaponType) {
    if (m_currentWeapon)
        m_currentWeapon->WeaponObject().Destroy();
    SpawnWeapon(weaponType);
}

void PlayerController::SwitchToWeapon(WeaponType weaponType, bool direct) {
    GameSaveData& save = Shortcuts::SaveData();
    if (save.AllWeaponData[weaponType].Unlocked)
        save.LastEquippedUnlockedWeapon = weaponType;
    save.CurrentWeapon = weaponType;

    // A switch that is still under way is overtaken.
    m_weaponTween.Kill();
    if (direct || !m_currentWeapon)
        return ReplaceWeapon(weaponType);
    m_weaponTween = Tween::Scale(m_currentWeapon->WeaponObject(), 0, kWeaponShrinkSeconds)
                        .Unscaled()
                        .OnComplete([this, weaponType] { ReplaceWeapon(weaponType); });
}

void PlayerController::RequestSwitch(WeaponType weaponType) {
    SwitchToWeapon(weaponType, false);
    OnSwitchWeapon(m_currentWeapon ? m_currentWeapon->WeaponType() : weaponType, weaponType);
}

void PlayerController::RequestSwitch(const WeaponHolder& weaponHolder) {
    RequestSwitch(weaponHolder.GetWeaponType());
}

void PlayerController::OnWeaponAnimHit() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimHit();
}

void PlayerController::OnWeaponAnimCheckNeedHit() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimCheckNeedHit();
}

void PlayerController::OnWeaponAnimPlayFX() {
    if (m_currentWeapon)
        m_currentWeapon->OnWeaponAnimPlayFX();
}

void PlayerController::OnTriggerStay(Collider& other) {
    const Ref<Room> room = other.GetComponent<Room>();
    if (!room || std::ranges::count(m_currentRooms, room) > 0)
        return;
    m_currentRooms.push_back(room);
    AnnounceRoomChange();
}

void PlayerController::OnTriggerExit(Collider& other) {
    if (const Ref<Room> room = other.GetComponent<Room>()) {
        std::erase(m_currentRooms, room);
        AnnounceRoomChange();
    }
}

void PlayerController::AnnounceRoomChange() const {
    if (const Ref<CrowdController> crowd = Shortcuts::Get<CrowdController>())
        crowd->OnPlayerChangeRoom();
    for (const Ref<BotController>& bot : Shortcuts::Get<GameLogic>()->ActiveBots)
        bot->IsPlayerPathDirty = true;
}

Ref<Waypoint> PlayerController::ClosestWaypoint() const {
    if (m_currentRooms.empty() || m_currentRooms.back()->Waypoints().empty())
        return nullptr;
    return *std::ranges::min_element(m_currentRooms.back()->Waypoints(), {}, [this](const Ref<Waypoint>& waypoint) {
        return Math::SqrLength(waypoint->Position() - m_currentPosition);
    });
}

void PlayerController::SetColliderEnabled(bool colliderEnabled) {
    m_characterController->SetEnabled(colliderEnabled);
    if (!colliderEnabled)
        m_currentRooms.clear();
}
