#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"

#include <optional>

class AirStrike;
class Animator;
class MeteorShower;
class Mine;
class ParticleSystem;
class PlayerController;
class Powerup;
class Renderer;
class StunGrenade;
class Tank;

/// The level's powerup, the shield, fury and the tank; a part of `PlayerController`, which hosts its routines.
class PlayerPowerups : public Referable {
public:
    explicit PlayerPowerups(PlayerController& player) : m_player(player) {}
    void Describe(Fields& fields);
    void OnCreate();
    /// Every frame that the player lives.
    void Update();
    void OnDeath();
    void OnLobbyEnter();

    /// Of the scan for the powerup's target.
    float Range() const { return m_powerupRange; }
    const Ref<Powerup>& CurrentPowerup() const { return m_currentPowerup; }
    bool IsPowerupSelected() const { return m_powerupSelected; }
    void OnPowerupSelect(const Ref<Powerup>& powerup);
    void UsePowerup();
    void UsePanicAirStrike();
    void PassivePowerupHandler();
    void DisablePassivePowerup() { m_passivePowerupRoutine.Stop(); }

    bool IsShielded() const { return m_isShielded; }
    void ApplyShield();
    void DestroyShield();

    void StartFuryMode();
    void FinishFuryMode();
    /// Ends a fury that runs or is still growing, and does nothing otherwise.
    void EndFury();

    bool IsTankEquipped() const { return static_cast<bool>(m_tankInstance); }
    /// Empty as soon as it starts to leave.
    const Ref<Tank>& TankInstance() const { return m_tankInstance; }
    Ref<Animator> TankAnimator() const { return m_tankAnimator; }
    void EquipTank(bool showHealthBar);
    void UseTankPowerUp();
    void DisableTank();
    void EndTankPowerUp();
    /// One frame of its turn.
    void TurnTank(const Quat& goal);
    /// The weapon in hand has come during the ride, and is set up when the tank leaves.
    void PostponeWeaponSetup() { m_weaponSpawnedDuringTank = true; }

private:
    enum class Fury { Off, Growing, Active };

    void CallAirStrike(Vec3 target);
    Routine MeteorRoutine();
    void UseStunPowerUp(Vec3 target);
    void UseMinePowerUp();
    std::vector<Vec3> FindMineSpawnPositions() const;

    /// `release` makes what is thrown leave the hand.
    void StartThrow(Routine routine, std::function<void()> release);
    /// Puts the weapon away for a throw by hand.
    Routine ThrowRoutine();
    Routine DynamiteRoutine();
    void ThrowDynamite(const ZombiePtr& target);
    void Release();
    void CancelThrow();
    void TakeWeaponBack();

    void OnFuryGrown();
    void OnTankLanded(bool showHealthBar);

    PlayerController& m_player;

    float m_powerupRange = 0;
    Ref<StunGrenade> m_stunPowerTemplate;
    Ref<MeteorShower> m_meteorShowerTemplate;
    Ref<Mine> m_minePowerTemplate;
    Ref<AirStrike> m_strikePowerTemplate;
    LayerMask m_mineObstacleLayerMask;
    Ref<Powerup> m_currentPowerup;
    bool m_powerupSelected = false;
    RoutineHandle m_passivePowerupRoutine;
    RoutineHandle m_throwRoutine;
    std::function<void()> m_release; ///< Empty once it has left the hand.
    std::vector<Vec3> m_mineSpawnPositions;
    bool m_isWeaponPutAway = false;
    std::optional<WeaponType> m_weaponBeforeDynamite; ///< Until the dynamite has left the hand.

    Ref<Object> m_shield;
    SoundName m_shieldOnSound;
    SoundName m_shieldOffSound;
    Ref<Renderer> m_shieldRenderer;
    Vec3 m_shieldBaseScale{1};
    bool m_isShielded = false;
    bool m_isPowerupShieldActive = false;

    Ref<ParticleSystem> m_FuryFX;
    SoundName m_furySound;
    Fury m_fury = Fury::Off;
    float m_furyPowerupTimer = 0;
    Tween m_furyTween;

    Ref<Tank> m_tankTemplate;
    Ref<CameraShakeProfile> m_tankFallCameraShakeProfile;
    float m_tankRotationSpeed = 10;
    Ref<Tank> m_tankInstance;
    Ref<Animator> m_tankAnimator;
    Tween m_tankDrop;
    bool m_isTankPowerupActive = false;
    bool m_weaponSpawnedDuringTank = false;
};
