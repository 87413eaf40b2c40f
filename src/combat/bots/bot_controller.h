#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/player/i_player_controller.h"
#include "combat/weapons/fire_cooldown.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "core/save/game_enums.h"
#include "core/states/game_state.h"
#include "engine/audio/sound_name.h"
#include "engine/physics/layers.h"
#include "engine/scene/component.h"
#include "ui_framework/widgets/i_health_entity.h"

#include <optional>

class CharacterMover;
class HealthBar;
class ParticleSystem;
class PlayerMovement;
class Renderer;
class Room;
class Waypoint;
class WeaponBase;

/// An ally that follows the player through the base and shoots, with a weapon that the player does not own yet. It
/// leaves after a few levels, or when it has been killed.
class BotController : public Component,
                      public IHealthEntity,
                      public IPlayerController,
                      public IWeaponWielder,
                      public IZombieKiller {
public:
    /// Just before its object is destroyed.
    Event<> OnDespawn;
    Event<> OnDeath;
    /// Its way to the player has to be looked up again.
    bool IsPlayerPathDirty = true;

    bool IsDead() const { return m_isDead; }
    float Health() const { return m_health; }
    /// The player's, and at least 3.
    float GetMaxHealth() const;
    void TakeDamage(float amount);
    void TriggerImmortalityFrame();
    void Heal(int heal);
    void HealFactor(float healFactor);
    void Die();
    void Despawn();
    void Teleport(Vec3 destination);

    const Ref<WeaponBase>& CurrentWeapon() const { return m_currentWeapon; }
    /// The last is the one entered last.
    const std::vector<Ref<Room>>& CurrentRooms() const { return m_currentRooms; }
    void OnWeaponAnimHit();
    void OnWeaponAnimCheckNeedHit();
    void OnWeaponAnimPlayFX();

    float GetHealthPercent() const override { return m_health / GetMaxHealth(); }
    Vec3 GetHealthBarPosition() const override;
    int GetHealthSegmentToDisplay() const override { return Math::RoundToInt(GetMaxHealth()); }

    bool HasPreventMove() const override { return false; }
    void OnSnapToGround() override { m_currentRooms.clear(); }
    bool IsInVehicle() const override { return false; }

    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return m_characterVisual->Rotation(); }
    Ref<Animator> GetAnimator() const override { return m_animator; }
    Ref<Object> GetAnchor() const override { return m_characterVisual; }
    float GetFireRate() const override;
    ZombiePtr GetNextTarget() const override;
    float GetBulletDamage() const;

    void OnKillZombie(ZombieInfo& /*zombie*/) override {}

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    WeaponType ChooseWeapon() const;
    void SpawnWeapon(WeaponType weaponType);
    void OnLevelStart(EGameState newState, EGameState oldState);
    void OnEnterLobby();
    void OnWaveStart(int wave);
    void LeaveIfServed(int term);

    /// False when it knows no way to the player.
    bool Follow();
    bool LookUpPath();
    std::optional<Vec3> NextWaypoint();
    bool IsIn(const Ref<Room>& room) const;
    void Steer(Vec3 goal, float slack);
    void Fire();
    void Turn();

    std::vector<EPlayerSkinType> m_availableSkins;
    std::vector<WeaponType> m_availableWeapons;
    Ref<Object> m_characterVisual;
    Ref<Object> m_weaponLeftTransform;
    Ref<Object> m_weaponRightTransform;
    float m_rotationSpeed = 10;
    float m_meleeRotationSpeed = 10;
    LayerMask m_bulletObstacleMask;
    Ref<ParticleSystem> m_spawnFx;
    Ref<ParticleSystem> m_despawnFx;
    SoundName m_spawnSound;
    SoundName m_despawnSound;

    Ref<CharacterMover> m_characterController;
    Ref<PlayerMovement> m_movement;
    Ref<Animator> m_animator;
    Ref<Renderer> m_renderer;
    Ref<HealthBar> m_healthBar;

    bool m_isDead = false;
    float m_health = 1;
    float m_immortalityEndTime = 0;
    bool m_isSpawning = false;
    bool m_isDespawning = false;
    int m_levelAttempts = 0; ///< Levels and infinite waves started since it came.

    Ref<WeaponBase> m_currentWeapon;
    FireCooldown m_shootCooldown;
    ZombiePtr m_currentInfo;
    std::vector<ZombiePtr> m_zombiesInRange;
    std::vector<ZombiePtr> m_raycastedZombiesInRange;
    std::vector<ZombiePtr> m_closeKamikaze;
    Quat m_targetRot;

    std::vector<Ref<Room>> m_currentRooms;
    std::vector<Ref<Waypoint>> m_currentPath; ///< From its own room to the waypoint nearest to the player.
    std::size_t m_waypointPathIndex = 0;
    Ref<Waypoint> m_currentTargetWaypoint;
    bool m_isLost = false; ///< The last look-up failed, and that has been logged.
    Vec2 m_velocity{0};
    Vec2 m_dampVelocity{0};
};
