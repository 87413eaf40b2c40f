#pragma once

#include "engine/physics/layers.h"
#include "world/drones/drone_module_base.h"

#include <array>

class ParticleSystem;
class ZombieInfo;

/// Sends the drone spiralling round the player to weave him a shield. When the shield breaks it throws the zombies
/// back, and only then does the cooldown for the next one begin.
class ShieldDroneModule : public DroneModuleBase {
public:
    void Init(const std::any& data) override;
    void OnDespawn() override;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void DoBehaviour() override;
    bool DoAction() override;
    float GetActionInterval() const override { return m_shieldCooldown; }
    void RefreshStats() override;

    /// The shield is up, or on its way.
    bool IsProtecting() const;
    /// Starts the flight.
    void SetupShield();
    void Fly(Vec3 playerPosition);
    void OnEnterLobby();
    void ShieldChanged(bool isShielded);
    void KnockZombiesBack();
    float ForceShortOfWalls(const ZombieInfo& zombie, Vec3 direction) const;

    Vec3 m_targetPlayerPositionOffset{0}; ///< Where the flight ends.
    float m_shieldAnimSpinSpeed = 720;    ///< Degrees a second.
    float m_animDuration = 1;
    Ref<Object> m_shieldTransform;
    float m_rotationSpeed = 8;
    Ref<ParticleSystem> m_waveFX;
    float m_knockbackRadius = 3;
    float m_knockbackForce = 0;
    LayerMask m_knockbackMask;
    LayerMask m_wallMask; ///< What no zombie is thrown through.

    std::array<Ref<Collider>, 50> m_knockbackColliders;
    float m_shieldCooldown = 0;
    bool m_waitForCooldownReset = false;
    bool m_isShielding = false; ///< The flight is under way.
    float m_shieldAnimAngle = 0;
    float m_animCompletionTimer = 0;
};
