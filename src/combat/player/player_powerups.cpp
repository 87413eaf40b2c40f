#include "combat/player/player_powerups.h"

#include "combat/player/player_controller.h"
#include "combat/player/player_movement.h"
#include "combat/powerups/powerup.h"
#include "combat/powerups/powerup_effects.h"
#include "combat/powerups/tank.h"
#include "combat/weapons/throwable_weapons.h"
#include "combat/zombies/zombie_info.h"
#include "core/camera/camera_shake.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/particles/particle_system.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "services/analytics/dasko_tolva.h"
#include "world/level/level_logic.h"

namespace {

constexpr float kMissileSeconds = 0.5f;
constexpr float kMissileHeight = 10;
constexpr float kMeteorSeconds = 2;
constexpr float kGrenadeSeconds = 1;
constexpr float kGrenadeHeight = 3.5f;
constexpr float kMineSeconds = 0.5f;
constexpr float kMineHeight = 1;
constexpr int kMineDirections = 8;
constexpr float kMineWallMargin = 0.2f;
constexpr Vec3 kMineProbeLift{0, 0.5f, 0}; ///< Along the floor itself, a probe would slip under the walls.

constexpr float kThrowFade = 0.15f;
constexpr float kWindUpSeconds = 0.15f;
constexpr float kFollowThroughSeconds = 0.5f;
constexpr float kThrowPace = 1.25f; ///< Fits one round of the clip into those two.
constexpr float kDynamiteRestSeconds = 2;

constexpr float kShieldSeconds = 0.5f;
constexpr float kFuryScale = 1.3f;
constexpr float kFuryGrowSeconds = 0.5f;
constexpr float kTankDropHeight = 50;
constexpr float kTankDropSeconds = 0.3f;
constexpr float kTankLeaveSeconds = 0.1f;

const GameParameterList& Parameters() {
    return Shortcuts::GameParameters();
}

void UseAnimatorFor(Animator& animator, WeaponAnimationType type) {
    animator.SetController(Shortcuts::Get<WeaponManager>()->AnimatorForWeapon.at(type));
}

void SetDespawnFactor(Renderer& shield, float factor) {
    static const ShaderProperty kDespawnFactor("_DespawnFactor");
    shield.Values().SetFloat(kDespawnFactor, factor);
}

} // namespace

void PlayerPowerups::Describe(Fields& fields) {
    fields.Optional("m_powerupRange", m_powerupRange);
    fields.Required("m_stunPowerTemplate", m_stunPowerTemplate);
    fields.Required("m_meteorShowerTemplate", m_meteorShowerTemplate);
    fields.Required("m_minePowerTemplate", m_minePowerTemplate);
    fields.Required("m_strikePowerTemplate", m_strikePowerTemplate);
    fields.Required("m_mineObstacleLayerMask", m_mineObstacleLayerMask);
    fields.Required("m_shield", m_shield);
    fields.Optional("m_shieldOnSound", m_shieldOnSound);
    fields.Optional("m_shieldOffSound", m_shieldOffSound);
    fields.Required("m_FuryFX", m_FuryFX);
    fields.Optional("m_furySound", m_furySound);
    fields.Required("m_tankTemplate", m_tankTemplate);
    fields.Required("m_tankFallCameraShakeProfile", m_tankFallCameraShakeProfile);
    fields.Optional("m_tankRotationSpeed", m_tankRotationSpeed);
}

void PlayerPowerups::OnCreate() {
    m_shieldRenderer = m_shield->GetComponent<Renderer>();
    m_shieldBaseScale = m_shield->LocalScale();
    m_shield->SetActive(false);
}

void PlayerPowerups::Update() {
    if (m_fury != Fury::Active)
        return;
    m_furyPowerupTimer -= Time::Delta();
    if (m_furyPowerupTimer < 0)
        FinishFuryMode();
}

void PlayerPowerups::OnDeath() {
    CancelThrow();
    EndFury();
}

void PlayerPowerups::OnLobbyEnter() {
    m_powerupSelected = false;
    DisablePassivePowerup();
    CancelThrow();
    if (m_isPowerupShieldActive)
        DestroyShield();
    EndFury();
    EndTankPowerUp();
}

void PlayerPowerups::OnPowerupSelect(const Ref<Powerup>& powerup) {
    m_currentPowerup = powerup;
    m_powerupSelected = true;
    m_powerupRange = powerup->PowerupRange;
    if (powerup->PowerupType != PowerupType::NONE)
        DaskoTolva::Bridge().TrackDesignEvent(fmt::format("PU_Chosen:{} (Powerup):{}", powerup->AssetName(),
                                                          Shortcuts::LevelManager().CurrentLevelIndex()));
    // It has no button, so the choice is its use.
    if (powerup->PowerupMode == PowerupMode::PASSIVE)
        m_player.OnPowerupUsed();
    PassivePowerupHandler();
}

void PlayerPowerups::UsePowerup() {
    const PowerupType type = m_currentPowerup->PowerupType;
    TrackPowerupEvent("PU_Taken", type);
    m_player.OnPowerupUsed();

    const ZombiePtr target = m_player.CurrentInfoPowerup();
    switch (type) {
    case PowerupType::STUN:
        if (target)
            UseStunPowerUp(target->Position());
        break;
    case PowerupType::STRIKE:
        if (target)
            CallAirStrike(target->Position());
        break;
    case PowerupType::SHIELD:
        m_isPowerupShieldActive = true;
        ApplyShield();
        break;
    case PowerupType::TANK:
        UseTankPowerUp();
        break;
    case PowerupType::DYNAMITE:
        if (target)
            StartThrow(DynamiteRoutine(), [this, target] { ThrowDynamite(target); });
        break;
    case PowerupType::FURY:
        StartFuryMode();
        break;
    case PowerupType::MINE:
        UseMinePowerUp();
        break;
    default:
        Log::Error("Invalid Powerup");
    }
}

void PlayerPowerups::UsePanicAirStrike() {
    CallAirStrike(m_player.Position());
}

void PlayerPowerups::CallAirStrike(Vec3 target) {
    Instantiate(m_strikePowerTemplate, m_player.Position())->Setup(target, kMissileSeconds, kMissileHeight);
}

void PlayerPowerups::PassivePowerupHandler() {
    if (!m_powerupSelected || m_currentPowerup->PowerupMode != PowerupMode::PASSIVE ||
        m_currentPowerup->PowerupType != PowerupType::METEOR || Shortcuts::Get<LevelLogic>()->IsInAlternateMode())
        return;
    DisablePassivePowerup();
    m_passivePowerupRoutine = m_player.StartRoutine(MeteorRoutine());
}

Routine PlayerPowerups::MeteorRoutine() {
    while (true) {
        int count = 0;
        do {
            co_await Seconds(Parameters().MeteorShowerFrequency);
            Instantiate(m_meteorShowerTemplate, m_player.Position())->Setup(m_player.Owner(), kMeteorSeconds);
        } while (++count < Parameters().MeteorShowerCount);
        co_await Seconds(Parameters().MeteorShowerCooldown);
    }
}

void PlayerPowerups::UseStunPowerUp(Vec3 target) {
    StartThrow(ThrowRoutine(), [this, target] {
        Instantiate(m_stunPowerTemplate, m_player.RightHandPosition())->Setup(target, kGrenadeSeconds, kGrenadeHeight);
    });
}

void PlayerPowerups::UseMinePowerUp() {
    m_mineSpawnPositions = FindMineSpawnPositions();
    StartThrow(ThrowRoutine(), [this] {
        for (const Vec3& point : m_mineSpawnPositions)
            Instantiate(m_minePowerTemplate, m_player.RightHandPosition())
                ->Setup(point, kMineSeconds, m_player, kMineHeight);
    });
}

std::vector<Vec3> PlayerPowerups::FindMineSpawnPositions() const {
    const float radius = Parameters().MineSpawnRadius;
    const Vec3 centre = m_player.CharacterVisual()->Position();
    const Vec3 eye = centre + kMineProbeLift;
    std::vector<Vec3> points;
    for (int i = 0; i < kMineDirections && std::ssize(points) < Parameters().MaximumMinesToPlace; ++i) {
        const float angle = 2 * Math::kPi * static_cast<float>(i) / kMineDirections;
        const Vec3 direction{std::cos(angle), 0, std::sin(angle)};
        const Vec3 reach = direction * Vec3(radius + kMineWallMargin, 0, radius);
        if (!Physics::Linecast(eye, eye + reach, m_mineObstacleLayerMask, Triggers::Ignore))
            points.push_back(centre + direction * radius);
    }
    return points;
}

void PlayerPowerups::StartThrow(Routine routine, std::function<void()> release) {
    CancelThrow();
    m_release = std::move(release);
    m_throwRoutine = m_player.StartRoutine(std::move(routine));
}

void PlayerPowerups::Release() {
    if (const auto release = std::exchange(m_release, nullptr))
        release();
}

Routine PlayerPowerups::ThrowRoutine() {
    const ScopedToken holdFire(m_player.PreventShoot, m_player);
    m_isWeaponPutAway = true;
    m_player.CurrentWeapon()->WeaponObject().SetActive(false);
    Animator& animator = *m_player.Animator();
    UseAnimatorFor(animator, WeaponAnimationType::THROWABLE);
    animator.SetFloat("AttackSpeedMult", kThrowPace);
    animator.CrossFadeNormalized("Throw", kThrowFade);
    co_await Seconds(kWindUpSeconds);
    Release();
    co_await Seconds(kFollowThroughSeconds);
    TakeWeaponBack();
}

Routine PlayerPowerups::DynamiteRoutine() {
    const ScopedToken holdFire(m_player.PreventShoot, m_player);
    const Ref<WeaponBase> previous = m_player.CurrentWeapon();
    m_weaponBeforeDynamite = Shortcuts::SaveData().CurrentWeapon;
    m_player.RequestSwitch(WeaponType::DYNAMITE);
    co_await Until([this, previous] { return m_player.CurrentWeapon() != previous; });
    // The scan has to have seen the dynamite's range.
    co_await NextFrame();

    const Ref<ThrowableDynamite> dynamite = m_player.CurrentWeapon().As<ThrowableDynamite>();
    const ZombiePtr target = m_player.CurrentInfoPowerup();
    if (!dynamite || !target || m_player.ZombiesInRange().empty())
        co_return TakeWeaponBack();

    const ThrowableDynamite::BulletSlot thrown = dynamite->WatchLastBullet();
    dynamite->OverrideTargetPosition(target->Position());
    dynamite->UseAsPowerup(m_player.ZombiesInRange(), 1, 0);
    // Thrown or exchanged for another weapon, the dynamite goes.
    co_await Until([dynamite, thrown] { return *thrown || !dynamite; });
    m_release = nullptr;
    m_weaponBeforeDynamite.reset();
    if (*thrown)
        co_await Seconds(kDynamiteRestSeconds);
}

void PlayerPowerups::ThrowDynamite(const ZombiePtr& target) {
    if (Shortcuts::SaveData().CurrentWeapon != WeaponType::DYNAMITE)
        return;
    // The weapon that it replaces may still be on its way out of the hand.
    if (!m_player.CurrentWeapon().As<ThrowableDynamite>())
        m_player.SwitchToWeapon(WeaponType::DYNAMITE, true);
    const Ref<ThrowableDynamite> dynamite = m_player.CurrentWeapon().As<ThrowableDynamite>();
    dynamite->OverrideTargetPosition(target->Position());
    dynamite->UseAsPowerup({&target, 1}, 1, 0);
    dynamite->OnWeaponAnimHit();
}

void PlayerPowerups::CancelThrow() {
    m_throwRoutine.Stop();
    TakeWeaponBack();
}

void PlayerPowerups::TakeWeaponBack() {
    m_release = nullptr;
    const std::optional<WeaponType> before = std::exchange(m_weaponBeforeDynamite, std::nullopt);
    if (before && Shortcuts::SaveData().CurrentWeapon == WeaponType::DYNAMITE)
        m_player.SwitchToWeapon(*before, true);
    if (!std::exchange(m_isWeaponPutAway, false))
        return;
    Animator& animator = *m_player.Animator();
    // A thrown weapon shares the controller, in which the clip would go on looping.
    if (animator.HasState("Throw"))
        animator.Play("Idle_Upper");
    UseAnimatorFor(animator, m_player.CurrentWeaponAnimType());
    m_player.CurrentWeapon()->WeaponObject().SetActive(true);
    // The throw had a pace of its own.
    if (const Ref<AnimatedWeapon> weapon = m_player.CurrentWeapon().As<AnimatedWeapon>())
        weapon->RefreshAttackAnimSpeed();
}

void PlayerPowerups::ApplyShield() {
    // The last one may still be fading.
    Tween::KillAll(m_shield);
    m_shield->SetActive(true);
    SetDespawnFactor(*m_shieldRenderer, 0);
    Tween::Scale(m_shield, m_shieldBaseScale, kShieldSeconds).From(0).Ease(Ease::OutBack);
    m_isShielded = true;
    Audio::Play(m_shieldOnSound);
    m_player.OnShieldChanged(true);
}

void PlayerPowerups::DestroyShield() {
    m_isPowerupShieldActive = false;
    if (!std::exchange(m_isShielded, false))
        return;
    Tween::Value(m_shield, 0, 1, kShieldSeconds, [this](float factor) { SetDespawnFactor(*m_shieldRenderer, factor); })
        .Ease(Ease::OutCubic)
        .OnComplete([this] { m_shield->SetActive(false); });
    Audio::Play(m_shieldOffSound);
    m_player.OnShieldChanged(false);
}

void PlayerPowerups::StartFuryMode() {
    EndFury();
    m_fury = Fury::Growing;
    m_FuryFX->Play();
    Audio::Play(m_furySound);
    m_furyTween.Kill();
    m_furyTween =
        Tween::Scale(m_player.CharacterVisual(), kFuryScale, kFuryGrowSeconds).Ease(Ease::InOutBack).OnComplete([this] {
            OnFuryGrown();
        });
}

void PlayerPowerups::OnFuryGrown() {
    m_fury = Fury::Active;
    m_furyPowerupTimer = m_currentPowerup->PowerupTime;
    m_player.PlayerMovement()->MaxSpeed *= Parameters().FuryMovementMultiplier;
    m_player.SetFireRate(m_player.GetFireRate() * Parameters().FuryFireRateMultiplier);
    m_player.OnFuryStarted();
}

void PlayerPowerups::FinishFuryMode() {
    const bool hadStarted = std::exchange(m_fury, Fury::Off) != Fury::Growing;
    m_furyTween.Kill();
    m_furyTween = Tween::Scale(m_player.CharacterVisual(), 1, kFuryGrowSeconds).Ease(Ease::InOutBack);
    m_furyTween.OnComplete([this] { m_FuryFX->Stop(); });
    if (hadStarted)
        m_player.OnFuryEnded();
    m_player.UpdateMaxSpeed();
    m_player.RefreshGunStats();
}

void PlayerPowerups::EndFury() {
    if (m_fury != Fury::Off)
        FinishFuryMode();
}

void PlayerPowerups::UseTankPowerUp() {
    m_isTankPowerupActive = true;
    EquipTank(false);
}

void PlayerPowerups::EquipTank(bool showHealthBar) {
    if (IsTankEquipped())
        return;
    // The model is about to be hidden, and its clips with it, so what it is throwing leaves the hand now.
    Release();
    CancelThrow();
    m_player.ShowHealthBar(false);
    Shortcuts::SaveData().LastTankUseTime = DateTime::Now();
    m_player.PreventMove.AddToken(m_tankTemplate);

    m_tankInstance = Instantiate(m_tankTemplate, m_player.Owner());
    m_tankInstance->SetEnabled(false);
    m_tankAnimator = m_tankInstance->GetComponentInChildren<Animator>();
    Object& tank = m_tankInstance->Owner();
    tank.SetRotation(m_player.GetRotation());
    const Vec3 rest = tank.LocalPosition();
    tank.SetLocalPosition(Math::WithY(rest, kTankDropHeight));
    m_tankDrop = Tween::LocalY(tank, rest.y, kTankDropSeconds).Ease(Ease::OutSine);
    m_tankDrop.OnComplete([this, showHealthBar] { OnTankLanded(showHealthBar); });
}

void PlayerPowerups::OnTankLanded(bool showHealthBar) {
    m_tankFallCameraShakeProfile->AddTrauma(1);
    m_player.PreventMove.RemoveToken(m_tankTemplate);
    m_tankInstance->SetEnabled(true);
    m_player.CharacterVisual()->SetActive(false);
    m_tankInstance->Init(showHealthBar);
    m_player.OnTankEquipped();
}

void PlayerPowerups::DisableTank() {
    const Ref<Tank> tank = std::exchange(m_tankInstance, nullptr);
    if (!tank)
        return;
    m_isTankPowerupActive = false;
    m_tankAnimator = nullptr;
    m_tankDrop.Kill();
    if (m_player.PreventMove.IsHeldBy(m_tankTemplate))
        m_player.PreventMove.RemoveToken(m_tankTemplate);
    // From here on it neither shoots, crushes nor calls time on the next one.
    tank->Owner().SetActive(false);

    const Ref<Object>& visual = m_player.CharacterVisual();
    visual->SetActive(true);
    // What is thrown from the tank keeps the weapon away, and one that has never been in hand could not be armed.
    CancelThrow();
    m_player.ShowHealthBar(Parameters().DisplayPlayerHealthBar);
    m_player.TriggerImmortalityFrame();
    m_player.Blink();
    if (std::exchange(m_weaponSpawnedDuringTank, false))
        m_player.ArmWeapon();

    Tween::Scale(visual, m_fury == Fury::Off ? 1 : kFuryScale, kTankLeaveSeconds)
        .From(0)
        .Delay(kTankLeaveSeconds)
        .Ease(Ease::OutCubic)
        .OnComplete([this, tank] {
            tank->Owner().Destroy();
            m_player.OnTankDisabled();
        });
}

void PlayerPowerups::EndTankPowerUp() {
    if (m_isTankPowerupActive)
        DisableTank();
}

void PlayerPowerups::TurnTank(const Quat& goal) {
    Object& tank = m_tankInstance->Owner();
    tank.SetRotation(Math::Slerp(tank.Rotation(), goal, Time::Delta() * m_tankRotationSpeed));
}
