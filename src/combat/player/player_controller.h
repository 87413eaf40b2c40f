#pragma once

#include "combat/player/fighter.h"
#include "core/events/token_stack.h"
#include "core/fwd.h"
#include "engine/audio/sound_name.h"

class Animator;
class Camera;
class HealthBar;
class KillZone;
class MoneyFX;
class ParticleSystem;
class PlayerPowerups;
class PlayerTravel;
class Powerup;
class Section;
class Waypoint;
class WeaponHolder;
class WorldLevel;

/// The player's character, one to a game scene. The player only steers: the character aims at the nearest zombie in
/// sight and fires by itself. Its powerups and its travels are the work of two parts, `PlayerPowerups` and
/// `PlayerTravel`.
class PlayerController : public Fighter {
public:
    PlayerController();
    ~PlayerController() override;

    /// The first point of health has just been lost, and the panic power is on offer.
    static inline Event<> EnablePanicButton;

    /// The weapon in hand, and the one asked for.
    Event<WeaponType, WeaponType> OnSwitchWeapon;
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

    /// A room can be bought there, and the camera shall pan to it after the last kill.
    bool NewLevelUnlocked = false;
    Vec3 NewLevelPosition;
    std::string NewLevelSection; ///< Its id.

    // Life: player_controller.cpp
    float MaxHealth() const { return m_maxHealth; }
    float GetMaxHealth() const override { return m_maxHealth; }
    /// Ignored for a moment after each hit, and while no level is being played.
    void TakeDamage(EZombieType zombieType, float amount, int wave);
    /// Flashes for as long as `TriggerImmortalityFrame` protects him.
    void Blink();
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

    void ShowHealthBar(bool show);
    void ResetAnimator();
    void Teleport(Vec3 destination) override;
    void SetupNewSpawn(Vec3 spawnPos);

    // Fighting and moving: player_combat.cpp
    Vec3 CurrentPosition() const { return m_currentPosition; }
    /// The target: the nearest zombie in range and in sight.
    const ZombiePtr& CurrentInfo() const { return m_currentInfo; }
    const ZombiePtr& CurrentInfoPowerup() const { return m_currentInfoPowerup; }
    const std::vector<ZombiePtr>& RaycastedZombiesInRange() const { return m_raycastedZombiesInRange; }
    const std::vector<ZombiePtr>& ZombiesInRange() const { return m_zombiesInRange; }

    void SpawnWeapon(WeaponType weaponType);
    /// Saves the choice. Unless `direct`, the weapon in hand first shrinks away.
    void SwitchToWeapon(WeaponType weaponType, bool direct);
    /// The animated switch, announced by `OnSwitchWeapon`.
    void RequestSwitch(WeaponType weaponType);
    void RequestSwitch(const WeaponHolder& weaponHolder);
    /// Makes a weapon that was taken up in the tank ready to fire.
    using Fighter::ArmWeapon;
    /// Where thrown powerups start.
    Vec3 RightHandPosition() const;

    /// Of the room entered last; empty when there is none.
    Ref<Waypoint> ClosestWaypoint() const;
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

    const Ref<::Animator>& Animator() const { return m_animator; }
    const Ref<Object>& CharacterVisual() const { return m_characterVisual; }
    /// Empty while no bar is shown.
    const Ref<::HealthBar>& HealthBar() const { return m_healthBar; }
    const Ref<::MoneyFX>& MoneyFX() const { return m_moneyFX; }
    const Ref<ParticleSystem>& ReviveFallingLightFX() const { return m_reviveFallingLightFX; }

    bool HasPreventMove() const override { return PreventMove.HasToken(); }
    bool IsInVehicle() const override { return IsTankEquipped(); }

    float GetFireRate() const override { return m_fireRate; }
    float GetBulletDamage() const override { return m_fireDamage; }

    void OnKillZombie(ZombieInfo& info) override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnRoomChanged() override;

    void OnLobbyEnter(EGameState state, EGameState oldState);
    void OnVictory();
    void OnLoadNewWorld(WorldLevel& worldLevel);
    void OnUpgrade(EUpgradeType type);
    void OnParameterEdited();
    void OnPlayerSkinChanged();

    float ComputeMaxHealth();
    bool CanBeHurt() const;
    void OfferPanicPower() const;
    void ReportDeath(EZombieType zombieType, int zombieWave) const;
    Routine DeathBlood();

    void LowerWeapon(bool isHeld);
    void Scan();
    void TakeContactDamage();
    void Steer();
    void Fire();
    void ChooseFacing();
    void ReplaceWeapon(WeaponType weaponType);

    Ref<CameraHandler> m_cameraHandler;
    Ref<::MoneyFX> m_moneyFX;
    Ref<CameraShakeProfile> m_reviveExplosionCameraShakeProfile;
    SoundName m_reviveExplosionSound;
    SoundName m_playerHitSound;
    Ref<ParticleSystem> m_reviveExplosionFX;
    Ref<KillZone> m_reviveKillZone;
    Ref<ParticleSystem> m_reviveFallingLightFX;
    std::vector<Ref<Object>> m_bloodSplatterLocations;

    const std::unique_ptr<PlayerPowerups> m_powerups;
    const std::unique_ptr<PlayerTravel> m_travel;

    Ref<Camera> m_camera;
    Ref<::HealthBar> m_healthBar;

    float m_maxHealth = 1;
    RoutineHandle m_deathBloodRoutine;

    Vec3 m_currentPosition;
    Vec3 m_spawnPosition;
    Vec3 m_overrideRotation;
    bool m_isRotationOverriden = false;

    ZombiePtr m_currentInfoPowerup;
    float m_fireRate = 1;
    float m_fireDamage = 1;
    float m_shootVibrationCooldown = 0;
};
