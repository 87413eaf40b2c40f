#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/player/i_player_controller.h"
#include "combat/weapons/fire_cooldown.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "combat/zombies/zombie_ptr.h"
#include "core/events/token_stack.h"
#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/math/formula.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"
#include "ui_framework/widgets/i_health_entity.h"

class Animator;
class Camera;
class CharacterMover;
class HealthBar;
class KillZone;
class MoneyFX;
class ParticleSystem;
class PlayerMovement;
class PlayerPowerups;
class PlayerTravel;
class Powerup;
class Renderer;
class Room;
class Section;
class Waypoint;
class WeaponBase;
class WeaponHolder;
class WorldLevel;
enum class WeaponAnimationType;

/// The player's character, one to a game scene. The player only steers: the character aims at the nearest zombie in
/// sight and fires by itself. It also keeps its health, its weapon and the rooms that it stands in.
/// Its powerups and its travels are the work of two parts, `PlayerPowerups` and `PlayerTravel`.
class PlayerController : public Component,
                         public IHealthEntity,
                         public IPlayerController,
                         public IWeaponWielder,
                         public IZombieKiller {
public:
    PlayerController();
    ~PlayerController() override;

    /// The first point of health has just been lost, and the panic power is on offer.
    static inline Event<> EnablePanicButton;

    /// The weapon in hand, and the one asked for.
    Event<WeaponType, WeaponType> OnSwitchWeapon;
    Event<> OnDeath;
    /// With the health that is left.
    Event<float> OnDamageTaken;
    /// Damage that is still on its way has doomed a zombie, whoever shot it.
    Event<ZombieInfo&> OnEnemyWillDie;
    Event<Section&> OnSectionUnlocked;
    Event<bool> OnShieldChanged;
    Event<> OnTankEquipped;
    Event<> OnTankDisabled;
    Event<> OnPowerupUsed;
    Event<> OnFuryStarted;
    Event<> OnFuryEnded;
    /// By a skin or by fury. His allies fire at the same rate.
    Event<> OnFireRateChanged;
    /// Just before he is put down elsewhere.
    Event<> OnTeleport;

    /// Also stops the firing and the aiming.
    TokenStack PreventMove;
    TokenStack PreventShoot;
    TokenStack IsImmortal;

    /// A room has been unlocked there, and waits for the camera to pan to it after the last kill.
    bool NewLevelUnlocked = false;
    Vec3 NewLevelPosition;

    // Life: player_controller.cpp
    bool IsDead() const { return m_isDead; }
    float Health() const { return m_health; }
    float MaxHealth() const { return m_maxHealth; }
    /// Ignored for a moment after each hit, and while no level is being played.
    void TakeDamage(EZombieType zombieType, float amount, int wave);
    void TriggerImmortalityFrame();
    void Heal(int heal);
    /// By that share of the maximum, to a whole number of points.
    void HealFactor(float healFactor);
    /// Loses the level, or leaves that to the mode that is being played.
    void Die(EZombieType zombieType, int zombieWave);
    /// The fall alone, whatever the mode.
    void ForceDeath();
    void Respawn(bool teleportToSpawn);
    /// Gets up on the spot, with a shock wave.
    void Revive();

    void ResetHealth();
    /// Raises the maximum and keeps the wound.
    void UpgradeHealth();
    void UpdateMaxSpeed();
    void RefreshGunStats();
    void SetFireRate(float fireRate);
    void SwitchInfiniteMode(bool isInInfiniteMode);

    /// Ends whatever was taking him somewhere.
    void Teleport(Vec3 destination);
    void SetupNewSpawn(Vec3 spawnPos);

    // Fighting and moving: player_combat.cpp
    Vec3 CurrentPosition() const { return m_currentPosition; }
    /// The target: the nearest zombie in range and in sight.
    const ZombiePtr& CurrentInfo() const { return m_currentInfo; }
    const ZombiePtr& CurrentInfoPowerup() const { return m_currentInfoPowerup; }
    const std::vector<ZombiePtr>& RaycastedZombiesInRange() const { return m_raycastedZombiesInRange; }

    /// Empty only before the first frame.
    const Ref<WeaponBase>& CurrentWeapon() const { return m_currentWeapon; }
    WeaponAnimationType CurrentWeaponAnimType() const { return m_currentWeaponAnimType; }
    void SpawnWeapon(WeaponType weaponType);
    /// Saves the choice. Unless `direct`, the weapon in hand first shrinks away.
    void SwitchToWeapon(WeaponType weaponType, bool direct);
    /// The animated switch, announced by `OnSwitchWeapon`.
    void RequestSwitch(WeaponType weaponType);
    void RequestSwitch(const WeaponHolder& weaponHolder);
    void OnWeaponAnimHit();
    void OnWeaponAnimCheckNeedHit();
    void OnWeaponAnimPlayFX();

    /// The last is the one entered last.
    const std::vector<Ref<Room>>& CurrentRooms() const { return m_currentRooms; }
    /// Of the room entered last; empty when there is none.
    Ref<Waypoint> ClosestWaypoint() const;
    void SetColliderEnabled(bool colliderEnabled);
    void OnUnlockSection(Section& section) { OnSectionUnlocked(section); }

    void MoveTo(Vec3 targetPosition, std::function<void()> onEnd = nullptr, float patience = Math::kInfinity);
    /// Faces that direction, whatever else happens.
    void OverrideRotation(Vec3 rotation);
    void ResetRotationOverride() { m_isRotationOverriden = false; }
    void SetTargetRotation(const Quat& rotation) { m_targetRot = rotation; }
    float GetCurrentSpeed() const;
    float CharacterRotationOffset() const { return 0; }

    // Powerups and the tank: see `PlayerPowerups`
    /// Stays until the next choice; `IsPowerupSelected` says whether it is this level's.
    const Ref<Powerup>& CurrentPowerup() const;
    bool IsPowerupSelected() const;
    void OnPowerupSelect(const Ref<Powerup>& powerup);
    void UsePowerup();
    /// An air strike on where he stands.
    void UsePanicAirStrike();
    void PassivePowerupHandler();
    void DisablePassivePowerup();
    /// A shield takes one hit.
    bool IsShielded() const;
    void ApplyShield();
    void DestroyShield();
    void StartFuryMode();
    void FinishFuryMode();
    /// From the moment that it starts to drop.
    bool IsTankEquipped() const;
    Ref<::Animator> TankAnimator() const;
    /// The bar shows the time that is left.
    void EquipTank(bool showHealthBar);
    void UseTankPowerUp();
    void DisableTank();
    /// Leaves alone a tank that came from an offer.
    void EndTankPowerUp();

    // Leaving a world: see `PlayerTravel`
    /// From the call of the helicopter until the player has control again in the next world.
    bool IsTravelling() const;
    void StartExitWorldAnimation();
    void GoToNextWorldFromWorldRecapScreen();
    void OnHelicopterAttached();
    void OnHelicopterDeparted();
    void OnHelicopterDetached();

    const Ref<::PlayerMovement>& PlayerMovement() const { return m_playerMovement; }
    const Ref<::Animator>& Animator() const { return m_animator; }
    const Ref<Object>& CharacterVisual() const { return m_characterVisual; }
    /// Empty while no bar is shown.
    const Ref<::HealthBar>& HealthBar() const { return m_healthBar; }
    const Ref<::MoneyFX>& MoneyFX() const { return m_moneyFX; }
    const Ref<ParticleSystem>& ReviveFallingLightFX() const { return m_reviveFallingLightFX; }

    float GetHealthPercent() const override { return m_health / m_maxHealth; }
    Vec3 GetHealthBarPosition() const override;
    int GetHealthSegmentToDisplay() const override { return Math::RoundToInt(m_maxHealth); }

    bool HasPreventMove() const override { return PreventMove.HasToken(); }
    void OnSnapToGround() override { m_currentRooms.clear(); }
    bool IsInVehicle() const override { return IsTankEquipped(); }

    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return m_characterVisual->Rotation(); }
    Ref<::Animator> GetAnimator() const override { return m_animator; }
    Ref<Object> GetAnchor() const override { return m_characterVisual; }
    float GetFireRate() const override { return m_fireRate; }
    ZombiePtr GetNextTarget() const override;
    float GetBulletDamage() const { return m_fireDamage; }

    void OnKillZombie(ZombieInfo& info) override;

private:
    friend class PlayerPowerups;
    friend class PlayerTravel;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void OnLobbyEnter(EGameState state, EGameState oldState);
    void OnVictory();
    void OnLoadNewWorld(WorldLevel& worldLevel);
    void OnUpgrade(EUpgradeType type);
    void OnPlayerSkinChanged();

    float ComputeMaxHealth();
    bool CanBeHurt() const;
    void OfferPanicPower() const;
    void ReportDeath(EZombieType zombieType, int zombieWave) const;
    void ShowHealthBar(bool show);
    void ResetAnimator();
    Routine Blink();
    Routine DeathBlood();

    void LowerWeapon(bool isHeld);
    void ScanForTargets();
    void TakeContactDamage();
    void Steer();
    void Fire();
    void ChooseFacing();
    void Turn();
    void ArmWeapon();
    void ReplaceWeapon(WeaponType weaponType);
    void AnnounceRoomChange() const;

    Ref<CameraHandler> m_cameraHandler;
    Ref<Object> m_characterVisual;
    Ref<Object> m_weaponLeftTransform;
    Ref<Object> m_weaponRightTransform;
    float m_rotationSpeed = 10; ///< The share of the remaining turn made in a second.
    float m_meleeRotationSpeed = 10;
    Ref<::MoneyFX> m_moneyFX;
    LayerMask m_bulletObstacleMask;
    Ref<CameraShakeProfile> m_reviveExplosionCameraShakeProfile;
    SoundName m_reviveExplosionSound;
    SoundName m_playerHitSound;
    Ref<ParticleSystem> m_reviveExplosionFX;
    Ref<KillZone> m_reviveKillZone;
    Ref<ParticleSystem> m_reviveFallingLightFX;
    std::vector<Ref<Object>> m_bloodSplatterLocations;

    const std::unique_ptr<PlayerPowerups> m_powerups;
    const std::unique_ptr<PlayerTravel> m_travel;

    Ref<::PlayerMovement> m_playerMovement;
    Ref<CharacterMover> m_characterController;
    Ref<::Animator> m_animator;
    Ref<Renderer> m_renderer;
    Ref<Camera> m_camera;
    Ref<::HealthBar> m_healthBar;

    bool m_isDead = false;
    float m_health = 1;
    float m_maxHealth = 1;
    float m_immortalityEndTime = 0; ///< In scaled time.
    Formula m_healthValueFormula;
    Formula m_speedValueFormula;
    RoutineHandle m_deathBloodRoutine;

    Vec3 m_currentPosition;
    Vec3 m_spawnPosition;
    std::vector<Ref<Room>> m_currentRooms;
    Quat m_targetRot;
    Vec3 m_overrideRotation;
    bool m_isRotationOverriden = false;

    ZombiePtr m_currentInfo;
    ZombiePtr m_currentInfoPowerup;
    std::vector<ZombiePtr> m_zombiesInRange;
    std::vector<ZombiePtr> m_raycastedZombiesInRange;
    std::vector<ZombiePtr> m_closeKamikaze;

    Ref<WeaponBase> m_currentWeapon;
    WeaponAnimationType m_currentWeaponAnimType{};
    Tween m_weaponTween; ///< Its growing in, or its shrinking away before a switch.
    float m_fireRate = 1;
    float m_fireDamage = 1;
    FireCooldown m_shootCooldown;
    float m_shootVibrationCooldown = 0;
};
