#pragma once

#include "combat/player/fighter.h"
#include "core/states/game_state.h"
#include "engine/audio/sound_name.h"

#include <optional>

class HealthBar;
class ParticleSystem;
class Waypoint;

/// An ally that follows the player through the base and shoots, with a weapon that the player does not own yet. It
/// leaves after a few levels, or when it has been killed.
class BotController : public Fighter {
public:
    /// Just before its object is destroyed.
    Event<> OnDespawn;
    /// Its way to the player has to be looked up again.
    bool IsPlayerPathDirty = true;

    /// The player's, and at least 3.
    float GetMaxHealth() const override;
    void TakeDamage(float amount);
    void Die();
    void Despawn();
    void Teleport(Vec3 destination) override;

    bool HasPreventMove() const override { return false; }
    bool IsInVehicle() const override { return false; }
    float GetFireRate() const override;
    float GetBulletDamage() const override;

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

    WeaponType ChooseWeapon() const;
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

    std::vector<EPlayerSkinType> m_availableSkins;
    std::vector<WeaponType> m_availableWeapons;
    Ref<ParticleSystem> m_spawnFx;
    Ref<ParticleSystem> m_despawnFx;
    SoundName m_spawnSound;
    SoundName m_despawnSound;

    Ref<HealthBar> m_healthBar;
    bool m_isSpawning = false;
    bool m_isDespawning = false;
    int m_levelAttempts = 0; ///< Levels and infinite waves started since it came.

    std::vector<Ref<Waypoint>> m_currentPath; ///< From its own room to the waypoint nearest to the player.
    std::size_t m_waypointPathIndex = 0;
    Ref<Waypoint> m_currentTargetWaypoint;
    bool m_isLost = false; ///< The last look-up failed, and that has been logged.
    Vec2 m_velocity{0};
    Vec2 m_dampVelocity{0};
};
