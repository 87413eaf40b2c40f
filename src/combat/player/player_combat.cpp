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
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "core/time/pause_manager.h"
#include "debug/pages/camera_debug.h"
#include "economy/weapons/weapon_holder.h"
#include "engine/base/time.h"
#include "engine/platform/haptics.h"
#include "engine/render/camera.h"
#include "world/base/room.h"
#include "world/game_logic.h"
#include "world/navigation/waypoint.h"

namespace {

// At a quarter of full deflection the factor is already 0.25 to the power 0.25, about 0.71; at
// half it is about 0.84.
constexpr float kStickResponse = 0.25f; ///< An exponent: half a deflection already gives most of the speed.
constexpr float kVibrationSeconds = 0.2f;
constexpr float kWeaponShrinkSeconds = 0.2f;

} // namespace

// The order matters. The scan measures from the position refreshed just before it, and biting
// looks at the target that the scan has found. A bite may kill him, so death is tested only after
// it. The position is read again at the end, so that others who ask between two frames get the
// place he has moved to.
void PlayerController::OnUpdate() {
    m_currentPosition = Position();
    Scan();
    TakeContactDamage();
    if (m_isDead || CameraDebug::ShouldPan)
        return;

    Steer();
    Fire();
    m_powerups->Update();
    ChooseFacing();
    if (IsTankEquipped())
        m_powerups->TurnTank(m_targetRot);
    else if (!m_travel->HasHelicopter())
        Turn();
    m_currentPosition = Position();
}

// Two separate searches: one for the powerup's target, with the powerup's own squared range, and
// one for the weapon's. In the tank the tank's range replaces the weapon's, and empty hands scan
// with a range of 0.
void PlayerController::Scan() {
    m_currentInfoPowerup = PlayerHelper::FindClosestZombieInRange(m_currentPosition, m_bulletObstacleMask,
                                                                  PlayerHelper::SqrScanRange(m_powerups->Range()));
    const float weaponRange = m_currentWeapon ? m_currentWeapon->ShootRange : 0;
    ScanForTargets(IsTankEquipped() ? m_powerups->TankInstance()->ShootRange() : weaponRange);
}

// Runs on each frame of a bite; the protection that `TakeDamage` starts is what spaces the wounds
// out.
void PlayerController::TakeContactDamage() {
    if (PlayerHelper::IsBiting(m_currentInfo))
        TakeDamage(m_currentInfo->ZombieType, m_currentInfo->AttackDamage, m_currentInfo->WaveIndex);
}

void PlayerController::Steer() {
    const Ref<VirtualJoystick> joystick = Shortcuts::Get<VirtualJoystick>();
    // A thumb that was down as a screen came up would lead him blindly, on to whatever takes his coins.
    if (!joystick || !joystick->IsJoyStickOriginSet() || LobbyFloor::IsCovered())
        return;
    const Vec2 stick = joystick->JoyStickInput();
    const Vec3 direction = m_camera->Owner().TransformDirection({stick.x, 0, stick.y});
    // Measured before the height is dropped, so that a camera tilted downwards does not make him
    // slower.
    const float strength = std::pow(glm::length(direction), kStickResponse);
    m_playerMovement->Move(Math::Normalized(Vec2(direction.x, direction.z)) * strength);
}

// Listens to both locks. Nothing is needed on release, since `Fire` takes up again by itself on
// the next frame.
void PlayerController::LowerWeapon(bool isHeld) {
    // A beam, a swing or a round of throws goes on by itself between two shots.
    if (isHeld && m_currentWeapon)
        m_currentWeapon->StopAttacking();
}

void PlayerController::Fire() {
    if (IsTankEquipped() || !m_currentWeapon || PreventShoot.HasToken())
        return;

    // The order of the tests counts. The cooldown does not tick while movement is locked, but it
    // does tick during a pause. The vibration is tested after `Shoot`, so it limits only the
    // buzzing, to one in 0.2 s, and not the rate of fire.
    if (!PreventMove.HasToken() && m_shootCooldown.Tick() && !Shortcuts::Get<PauseManager>()->IsPaused() && Shoot() &&
        m_shootVibrationCooldown <= 0) {
        Haptics::Play(HapticPreset::Selection);
        m_shootVibrationCooldown = kVibrationSeconds;
    }
    m_shootVibrationCooldown -= Time::Delta();
}

// The first case that applies wins: an override, a lock on movement, the target, the way he walks.
// With zombies in range but none to aim at, no case applies and he keeps the rotation he had. In
// the tank he faces his way even with zombies around.
void PlayerController::ChooseFacing() {
    if (m_isRotationOverriden)
        Face(m_overrideRotation);
    else if (PreventMove.HasToken())
        return;
    else if (m_currentInfo && !IsTankEquipped() && !PreventShoot.HasToken())
        FaceTarget();
    else if (m_zombiesInRange.empty() || IsTankEquipped())
        FaceWalk();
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

Vec3 PlayerController::RightHandPosition() const {
    return m_weaponRightTransform->Position();
}

// The kill goes to the weapon named in the save, which `SwitchToWeapon` changes before the old one
// has shrunk away.
void PlayerController::OnKillZombie(ZombieInfo& /*info*/) {
    GameSaveData& save = Shortcuts::SaveData();
    ++save.AllWeaponData[save.CurrentWeapon].KillCount;
}

// In the tank the weapon is taken up but not armed; `PlayerPowerups` is told to see to that later.
void PlayerController::SpawnWeapon(WeaponType weaponType) {
    TakeUpWeapon(weaponType);
    if (m_currentWeapon && IsTankEquipped())
        m_powerups->PostponeWeaponSetup();
    else if (m_currentWeapon)
        ArmWeapon();
}

void PlayerController::ReplaceWeapon(WeaponType weaponType) {
    if (m_currentWeapon)
        m_currentWeapon->WeaponObject().Destroy();
    SpawnWeapon(weaponType);
}

void PlayerController::SwitchToWeapon(WeaponType weaponType, bool direct) {
    GameSaveData& save = Shortcuts::SaveData();
    // A weapon on trial is not remembered here, so `OnStart` can fall back on the last one he
    // owns.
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

// The old weapon stays in hand while it shrinks, so the event can still name it after the call.
// With empty hands the new weapon comes at once.
void PlayerController::RequestSwitch(WeaponType weaponType) {
    SwitchToWeapon(weaponType, false);
    OnSwitchWeapon(m_currentWeapon ? m_currentWeapon->WeaponType() : weaponType, weaponType);
}

void PlayerController::RequestSwitch(const WeaponHolder& weaponHolder) {
    RequestSwitch(weaponHolder.GetWeaponType());
}

void PlayerController::OnRoomChanged() {
    if (const Ref<CrowdController> crowd = Shortcuts::Get<CrowdController>())
        crowd->OnPlayerChangeRoom();
    for (const Ref<BotController>& bot : Shortcuts::Get<GameLogic>()->ActiveBots)
        bot->IsPlayerPathDirty = true;
}

Ref<Waypoint> PlayerController::ClosestWaypoint() const {
    // An empty list has no smallest element to dereference, hence the test of the waypoints too.
    if (m_currentRooms.empty() || m_currentRooms.back()->Waypoints().empty())
        return nullptr;
    return *std::ranges::min_element(m_currentRooms.back()->Waypoints(), {}, [this](const Ref<Waypoint>& waypoint) {
        return Math::SqrLength(waypoint->Position() - m_currentPosition);
    });
}
