// The player's life: stats, wounds, death and revival.

#include "combat/player/player_controller.h"

#include "combat/effects/return_to_pool.h"
#include "combat/player/blink.h"
#include "combat/player/kill_zone.h"
#include "combat/player/player_movement.h"
#include "combat/player/player_powerups.h"
#include "combat/player/player_travel.h"
#include "combat/weapons/weapon_base.h"
#include "core/camera/camera_manager.h"
#include "core/camera/camera_shake.h"
#include "core/camera/h_camera_follower.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/game_parameters_manager.h"
#include "core/pools/master_pool_reference.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/slowmo_manager.h"
#include "economy/rewards/owed_prizes.h"
#include "economy/skins/player_skin.h"
#include "economy/upgrades/money_fx.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "engine/render/camera.h"
#include "screens/hud/bubble_rv.h"
#include "services/analytics/dasko_tolva.h"
#include "ui_framework/widgets/health_bar.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"
#include "world/modes/bonus_level_manager.h"
#include "world/modes/infinite_mode.h"
#include "world/worlds/world_manager.h"

// After the world manager, which it listens to, and before the screens that listen to it.
REGISTER_COMPONENT(PlayerController, -100);

namespace {

// The floor for the scale parameter: a setting of 0 still leaves him a hundredth of his size.
constexpr float kMinScale = 0.01f;
constexpr float kDeathBloodSeconds = 1.25f;
constexpr float kReviveTrauma = 0.5f;
// A revive range of 4 gives the effect a scale of 10.
constexpr float kReviveEffectSizePerMetre = 2.5f;
constexpr SlowMoParameters kDeathSlowMotion{.TimeScale = 0.1f, .Attack = 0.3f, .Sustain = 0.2f, .Decay = 0.3f};

void Report(const std::string& designEvent) {
    DaskoTolva::Bridge().TrackDesignEvent(designEvent);
    Log::Info("Analytics {}", designEvent);
}

} // namespace

// Both parts receive a player whose later members, such as the camera and the health, are not
// built yet. Their constructors can keep the reference but must not use those members.
PlayerController::PlayerController()
    : m_powerups(std::make_unique<PlayerPowerups>(*this)), m_travel(std::make_unique<PlayerTravel>(*this)) {}

// Defined here because the header only declares `PlayerPowerups` and `PlayerTravel`, and a
// `unique_ptr` needs the whole type to delete it.
PlayerController::~PlayerController() = default;

void PlayerController::Describe(Fields& fields) {
    Fighter::Describe(fields);
    fields.Required("m_cameraHandler", m_cameraHandler);
    fields.Required("m_moneyFX", m_moneyFX);
    fields.Required("m_reviveExplosionCameraShakeProfile", m_reviveExplosionCameraShakeProfile);
    fields.Optional("m_reviveExplosionSound", m_reviveExplosionSound);
    fields.Optional("m_playerHitSound", m_playerHitSound);
    fields.Required("m_reviveExplosionFX", m_reviveExplosionFX);
    fields.Required("m_reviveKillZone", m_reviveKillZone);
    fields.Required("m_reviveFallingLightFX", m_reviveFallingLightFX);
    fields.Required("m_bloodSplatterLocations", m_bloodSplatterLocations);
    // The parts add their fields to the same list as the player, so a name used there must not
    // clash with one above.
    m_powerups->Describe(fields);
    m_travel->Describe(fields);
}

void PlayerController::OnCreate() {
    // Registered first, so that whatever is set up below can already find the player through
    // `Shortcuts`.
    Shortcuts::InitSingleton(this);
    Shortcuts::Get<GameLogic>()->SetPlayer(this);
    Fighter::OnCreate();
    // Until a world is loaded, the spawn is the place where the scene put him.
    m_currentPosition = m_spawnPosition = Position();
    m_powerups->OnCreate();
    for (TokenStack* lock : {&PreventMove, &PreventShoot})
        lock->OnChanged.Add(this, &PlayerController::LowerWeapon);

    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &PlayerController::OnLobbyEnter});
    states.RegisterOnEnterState(EGameState::VICTORY, {this, &PlayerController::OnVictory});
    if (const Ref<WorldManager> worlds = Shortcuts::Get<WorldManager>())
        worlds->OnLoadNewWorld.Add(this, &PlayerController::OnLoadNewWorld);

    GameParameterList& parameters = Shortcuts::GameParameters();
    parameters.PlayerScale.OnChangedWithCall(
        this, [this](float scale) { Owner().SetLocalScale(std::max(scale, kMinScale)); });
    parameters.DisplayPlayerHealthBar.OnChanged.Add(this, &PlayerController::ShowHealthBar);
}

void PlayerController::OnStart() {
    // A weapon on trial does not outlast the run, unless the trial was a prize.
    GameSaveData& save = Shortcuts::SaveData();
    const auto owed = OwedPrizes::Load();
    // With 2 trial games owed for the weapon in hand he keeps it; with 0, or with another weapon
    // owed, he gets his last owned one back.
    const bool isPrize = owed->TrialGames > 0 && owed->TrialWeapon == save.CurrentWeapon;
    if (!save.AllWeaponData[save.CurrentWeapon].Unlocked && !isPrize)
        save.CurrentWeapon = save.LastEquippedUnlockedWeapon;
    // The weapon must be in hand before the stats below are set, because `RefreshGunStats`
    // announces the fire rate to its listeners.
    ReplaceWeapon(save.CurrentWeapon);

    m_camera = Camera::Main();
    Shortcuts::Get<QCameraManager>()->SetStartCameraHandler(m_cameraHandler);
    UpdateMaxSpeed();
    ResetHealth();
    RefreshGunStats();
    ShowHealthBar(Shortcuts::GameParameters().DisplayPlayerHealthBar);

    Shortcuts::Get<UpgradeSystem>()->OnUpgrade.Add(this, &PlayerController::OnUpgrade);
    GameParametersManager::OnEdited.Add(this, &PlayerController::OnParameterEdited);
    Shortcuts::Get<PlayerSkin>()->OnPlayerSkinChanged.Add(this, &PlayerController::OnPlayerSkinChanged);
}

// Only on the way from a game over is he put back at his spawn and healed; from any other state he
// stays as he is.
void PlayerController::OnLobbyEnter(EGameState /*state*/, EGameState oldState) {
    m_powerups->OnLobbyEnter();
    if (oldState != EGameState::GAMEOVER)
        return;
    Respawn(true);
    if (Shortcuts::GameParameters().EnableTankRVBubble)
        BubbleRV::OfferTank(false);
}

void PlayerController::OnVictory() {
    DisablePassivePowerup();
    ResetHealth();
}

void PlayerController::OnLoadNewWorld(WorldLevel& worldLevel) {
    SetupNewSpawn(worldLevel.SpawnTransform()->Position());
}

// Damage and fire rate touch the weapon only in infinite mode with a weapon in hand; otherwise
// those two types fall through the chain unused. The gun stats are refreshed whatever the type,
// which also announces the fire rate.
void PlayerController::OnUpgrade(EUpgradeType type) {
    // Outside infinite mode a weapon's stats come from its own level.
    const bool upgradesWeapon = InfiniteMode::IsRunning() && m_currentWeapon;
    if (type == EUpgradeType::DAMAGE && upgradesWeapon)
        m_currentWeapon->UpgradeFireDamage();
    else if (type == EUpgradeType::FIRE_RATE && upgradesWeapon)
        m_currentWeapon->UpgradeFireRate();
    else if (type == EUpgradeType::PLAYER_HEALTH)
        UpgradeHealth();
    else if (type == EUpgradeType::PLAYER_SPEED)
        UpdateMaxSpeed();
    RefreshGunStats();
}

// Uses `UpgradeHealth` and not `ResetHealth`, so that editing a parameter in the middle of a fight
// does not heal him. The weapon is handed the mode that is already running, so the mode itself
// stays the same.
void PlayerController::OnParameterEdited() {
    UpdateMaxSpeed();
    UpgradeHealth();
    if (m_currentWeapon)
        m_currentWeapon->SwitchInfiniteMode(InfiniteMode::IsRunning());
}

void PlayerController::OnPlayerSkinChanged() {
    RefreshGunStats();
    UpdateMaxSpeed();
    // Outside the lobby the skin's extra health waits for the next `ResetHealth` or
    // `UpgradeHealth`, so that a change of skin is no cure during a level.
    if (Shortcuts::GameStateManager().State() == EGameState::LOBBY)
        ResetHealth();
}

// An upgrade value of 100 and a skin that adds 20 make 120. Nothing is stored here: the callers
// decide what becomes of the current health.
float PlayerController::ComputeMaxHealth() {
    return Shortcuts::Get<UpgradeSystem>()->GetUpgradeValue(EUpgradeType::PLAYER_HEALTH) +
           static_cast<float>(Shortcuts::Get<PlayerSkin>()->GetAdditionalHealth());
}

void PlayerController::ResetHealth() {
    m_health = m_maxHealth = ComputeMaxHealth();
}

void PlayerController::UpgradeHealth() {
    const float maxHealth = ComputeMaxHealth();
    // Moves the health by as much as the maximum. At 60 of 100, a new maximum of 120 gives 80 of
    // 120, and the wound is still 40.
    m_health += maxHealth - m_maxHealth;
    m_maxHealth = maxHealth;
}

// `DefaultSpeed` is the value at upgrade level 0 without the skin; `MaxSpeed` is the value at the
// present level times the skin's multiplier.
void PlayerController::UpdateMaxSpeed() {
    const UpgradeSystem& upgrades = *Shortcuts::Get<UpgradeSystem>();
    m_playerMovement->DefaultSpeed = upgrades.GetUpgradeValue(EUpgradeType::PLAYER_SPEED, 0);
    m_playerMovement->MaxSpeed =
        upgrades.GetUpgradeValue(EUpgradeType::PLAYER_SPEED) * Shortcuts::Get<PlayerSkin>()->GetSpeedMultiplier();
}

// Takes both multipliers from the skin alone, so it replaces any rate set earlier through
// `SetFireRate`.
void PlayerController::RefreshGunStats() {
    const Ref<PlayerSkin> skin = Shortcuts::Get<PlayerSkin>();
    m_fireDamage = skin->GetDamageMultiplier();
    SetFireRate(skin->GetFireRateMultiplier());
}

void PlayerController::SetFireRate(float fireRate) {
    m_fireRate = fireRate;
    OnFireRateChanged();
}

// The health comes last and is filled up, so entering or leaving the mode also heals him.
void PlayerController::SwitchInfiniteMode(bool isInInfiniteMode) {
    UpdateMaxSpeed();
    if (m_currentWeapon)
        m_currentWeapon->SwitchInfiniteMode(isInInfiniteMode);
    ResetHealth();
}

// All the conditions must hold at once. Protection ends at `m_immortalityEndTime` itself: a blow
// at exactly that time hurts.
bool PlayerController::CanBeHurt() const {
    // Acid and blows that were under way when the level ended still land.
    const bool isPlaying = Shortcuts::GameStateManager().State() == EGameState::INGAME;
    return isPlaying && !m_isDead && !IsTankEquipped() && !IsImmortal.HasToken() && Time::Now() >= m_immortalityEndTime;
}

void PlayerController::TakeDamage(EZombieType zombieType, float amount, int wave) {
    if (!CanBeHurt())
        return;
    // Comes before the shield is tested, so that a blow taken by the shield also starts the
    // protection. Otherwise a zombie still biting on the next frame would hurt him as soon as the
    // shield was gone.
    TriggerImmortalityFrame();
    if (IsShielded()) {
        Blink();
        return DestroyShield();
    }

    Audio::Play(m_playerHitSound);
    // At the blow that takes his first whole point, whatever else it takes.
    const float panicHealth = m_maxHealth - 1;
    // With a maximum of 100 the line is at 99. A blow of 0.5 leaves 99.5 and makes no offer; a
    // second one leaves 99 and does. Later blows start at or below the line, so there is no new
    // offer until he is healed above it.
    const bool wasUnhurt = m_health > panicHealth;
    m_health -= amount;
    if (wasUnhurt && m_health <= panicHealth)
        OfferPanicPower();
    // Sent before death is dealt with, so listeners also hear of the fatal blow and may receive
    // zero or less.
    OnDamageTaken(m_health);

    if (m_health <= 0) {
        if (m_healthBar)
            m_healthBar->OnKilled();
        Die(zombieType, wave);
    } else {
        if (m_healthBar)
            m_healthBar->OnDamageTaken();
        Blink();
    }
}

// The offer needs `PowersPanicButton`. In a level in alternate mode it needs
// `PanicPowerAlternateMode` as well.
void PlayerController::OfferPanicPower() const {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (!parameters.PowersPanicButton)
        return;
    if (parameters.PanicPowerAlternateMode || !Shortcuts::Get<LevelLogic>()->IsInAlternateMode())
        EnablePanicButton();
}

void PlayerController::Blink() {
    StartRoutine(BlinkWhileImmortal(m_renderer));
}

// Bonus levels and infinite mode take over before `ForceDeath`, so there he is not marked dead
// here, no death is counted or reported, and the state is left to that mode. Fury ends in all
// three cases.
void PlayerController::Die(EZombieType zombieType, int zombieWave) {
    if (m_isDead)
        return;
    m_powerups->EndFury();
    if (Shortcuts::Get<LevelLogic>()->IsCurrentLevelBonus())
        return Shortcuts::Get<BonusLevelManager>()->OnPlayerDeath();
    if (InfiniteMode::IsRunning())
        return Shortcuts::Get<InfiniteMode>()->OnPlayerDeath();

    ReportDeath(zombieType, zombieWave);
    ForceDeath();
    Shortcuts::Get<SlowmoManager>()->SlowMoPulse(kDeathSlowMotion);
    ++Shortcuts::SaveData().DeathCount;
    // Comes last, so that whoever reacts to the game over finds him already fallen and the death
    // counted.
    Shortcuts::GameStateManager().SetState(EGameState::GAMEOVER);
}

// Sends two events. With 30 of 40 zombies killed in wave 2 of level 4, the second is
// `Completion_of_level:4:2:0.75`. A level without zombies counts as 0, which avoids a division by
// zero.
void PlayerController::ReportDeath(EZombieType zombieType, int zombieWave) const {
    const int level = Shortcuts::LevelManager().CurrentLevelIndex();
    const LevelLogic& logic = *Shortcuts::Get<LevelLogic>();
    const float completion =
        logic.TotalZombies > 0 ? static_cast<float>(logic.KilledZombies) / static_cast<float>(logic.TotalZombies) : 0;
    Report(fmt::format("Death:{}:{}:{}", level, zombieWave, EnumName(zombieType)));
    Report(fmt::format("Completion_of_level:{}:{}:{:.2f}", level, zombieWave, completion));
}

void PlayerController::ForceDeath() {
    if (m_isDead)
        return;
    // Set before `OnDeath`, so that listeners see him dead and a second call from one of them
    // returns at once.
    m_isDead = true;
    OnDeath();
    // Must come before the blood routine is started below, or it would stop that too. It also ends
    // a `Blink` that is still running.
    StopAllRoutines();
    m_powerups->OnDeath();
    // Held in the name of the state manager, because `Respawn` gives it back under the same name.
    // Taking the lock also makes `LowerWeapon` stop the attack.
    PreventMove.AddToken(Shortcuts::GameStateManager());
    m_playerMovement->EndMoveTo();
    m_animator->SetTrigger("Die");
    m_deathBloodRoutine = StartRoutine(DeathBlood());
}

// Repeats at a random spot every 1.25 s until `Respawn` stops it. Without an effect or without
// spots it ends at once.
Routine PlayerController::DeathBlood() {
    const Ref<Object> effect = Shortcuts::Get<MasterPoolReference>()->PlayerBloodFX;
    while (effect && !m_bloodSplatterLocations.empty()) {
        const int spot = Random::Range(0, static_cast<int>(m_bloodSplatterLocations.size()));
        PlayPooledEffect(effect, m_bloodSplatterLocations[spot]->Position());
        co_await Seconds(kDeathBloodSeconds);
    }
}

// Undoes `ForceDeath` for both ways back: to the spawn after a game over, or on the spot for
// `Revive`, where only his height is flattened.
void PlayerController::Respawn(bool teleportToSpawn) {
    m_deathBloodRoutine.Stop();
    ResetHealth();
    // Also on the spot, so that the rooms are entered afresh.
    Teleport(teleportToSpawn ? m_spawnPosition : Math::Flat(Position()));
    if (m_healthBar)
        m_healthBar->ResetScale();
    // He may not hold this lock, for instance when he did not fall through `ForceDeath`, hence the
    // test before it is removed.
    if (PreventMove.IsHeldBy(Shortcuts::GameStateManager()))
        PreventMove.RemoveToken(Shortcuts::GameStateManager());
    m_isDead = false;
    ResetAnimator();
}

// The speed is read before `Rebind`, which resets the animator's parameters, and is written back
// only for melee and thrown weapons.
void PlayerController::ResetAnimator() {
    // Blades and thrown weapons set their pace only when their stats change.
    const float attackSpeed = m_animator->GetFloat("AttackSpeedMult");
    m_animator->Rebind();
    if (CurrentWeaponAnimType() == WeaponAnimationType::MELEE ||
        CurrentWeaponAnimType() == WeaponAnimationType::THROWABLE)
        m_animator->SetFloat("AttackSpeedMult", attackSpeed);
}

// Plays the effects and starts the kill zone where he lies, and gets him up last. The protection
// is started here because `Respawn` gives none. The game state is left to the caller, and until it
// is INGAME `CanBeHurt` refuses every blow anyway.
void PlayerController::Revive() {
    // The effect is one metre across.
    m_reviveExplosionFX->Owner().SetLocalScale(Shortcuts::GameParameters().ReviveExplosionRange.Value() *
                                               kReviveEffectSizePerMetre);
    m_reviveExplosionFX->Play();
    m_reviveKillZone->StartExplosion();
    Audio::PlayAt(m_reviveExplosionSound, m_currentPosition);
    m_reviveExplosionCameraShakeProfile->AddTrauma(kReviveTrauma);
    TriggerImmortalityFrame();
    PassivePowerupHandler();
    Respawn(false);
}

// Listeners are told while he is still at the old place. The stored position is set at once, since
// otherwise `CurrentPosition` would give the old one until the next `OnUpdate`.
void PlayerController::Teleport(Vec3 destination) {
    OnTeleport();
    Fighter::Teleport(destination);
    m_currentPosition = destination;
}

void PlayerController::SetupNewSpawn(Vec3 spawnPos) {
    m_spawnPosition = spawnPos;
    Teleport(spawnPos);
    // There is nothing between two worlds for the camera to glide over.
    if (const Ref<HCameraFollower> follower = m_cameraHandler.As<HCameraFollower>())
        follower->SetForceUpdate(true);
}

// Repeated calls change nothing: a bar is attached only when there is none, and returned only when
// there is one. The member is emptied before the bar goes back to its pool, so nobody can get hold
// of a returned bar through `HealthBar`.
void PlayerController::ShowHealthBar(bool show) {
    const Ref<Object>& barTemplate = Shortcuts::Get<MasterPoolReference>()->PlayerHealthBar;
    if (show && !m_healthBar && barTemplate)
        m_healthBar = ::HealthBar::AttachTo(this, barTemplate);
    else if (!show && m_healthBar)
        std::exchange(m_healthBar, nullptr)->ReturnToPool(barTemplate);
}
