#pragma once

#include "combat/i_zombie_killer.h"
#include "combat/weapons/i_weapon_wielder.h"
#include "core/save/game_enums.h"
#include "engine/scene/component.h"

class DroneModuleBase;
class ParticleSystem;

enum class DroneFace { IDLE, FIGHTING };

/// The player's companion. It hovers beside him and carries one module, which tells it where to fly and what to look
/// at. It wields that module's weapon and gets its kills. One to a scene, also while it is hidden.
class Drone : public Component, public IZombieKiller, public IWeaponWielder {
public:
    static constexpr std::string_view PARAMETER_FORWARD = "Forward";
    static constexpr std::string_view DRONE_IDLE_BLINK_ANIMATION = "DroneIdle_Blink";
    static constexpr std::string_view DRONE_FIGHTING_ANIMATION = "DroneFighting";

    /// Its place of rest, from the player.
    Vec3 IdleTarget() const { return m_idleTarget; }
    float PreferredHeight() const { return m_idleTarget.y; }
    /// Empty before its first frame.
    const Ref<DroneModuleBase>& CurrentModule() const { return m_currentDroneModule; }

    /// Appears beside the player.
    void Spawn();
    /// Shrinks away until the next `Spawn`.
    void Despawn();

    void SetTarget(Vec3 target) { m_currentTarget = target; }
    void SetIdleTarget();
    /// Faces that point instead of where it is going.
    void SetLookTarget(Vec3 target);
    void StopLookingAtTarget() { m_lookAtTarget = false; }
    void OverrideSpeed(float speed) { Speed = speed; }
    void StopOverridingSpeed() { Speed = m_speed; }
    /// It stops moving itself.
    void OverridePosition() { m_overridePosition = true; }
    void StopOverridingPosition() { m_overridePosition = false; }
    /// It follows its target's height instead of hovering.
    void OverrideHeight() { m_overrideHeight = true; }
    void StopOverridingHeight() { m_overrideHeight = false; }
    void SetDroneFace(DroneFace face);

    void OnKillZombie(ZombieInfo& zombie) override;
    Vec3 GetPosition() const override { return Position(); }
    Quat GetRotation() const override { return Owner().Rotation(); }
    Ref<Animator> GetAnimator() const override { return m_droneAnimator; }
    Ref<Object> GetAnchor() const override { return Owner(); }
    float GetFireRate() const override { return 1; }
    ZombiePtr GetNextTarget() const override { return nullptr; }

    float Speed = 0; ///< Metres a second, at most.

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

    void SpawnModule(EDroneModuleType type);
    void OnSwapModule(EDroneModuleType /*oldType*/, EDroneModuleType newType) { SpawnModule(newType); }
    void AppearBesidePlayer();
    /// Returns the point on its smoothed course, without the hovering.
    Vec3 Move();

    Vec3 m_idleTarget{0};
    float m_speed = 10;
    float m_rotationSpeed = 8;
    Ref<Animator> m_droneAnimator;
    Ref<ParticleSystem> m_appearFX;

    EDroneModuleType m_currentEDroneModuleType = EDroneModuleType::RIFLE;
    Ref<DroneModuleBase> m_currentDroneModule;
    Vec3 m_currentTarget{0};
    Vec3 m_currentLookTarget{0};
    Vec3 m_velocity{0};
    bool m_lookAtTarget = false;
    Vec3 m_prevPosition{0};
    DroneFace m_lastDroneFace = DroneFace::IDLE;
    bool m_overridePosition = false;
    bool m_overrideHeight = false;
};
