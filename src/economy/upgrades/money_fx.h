#pragma once

#include "core/util/easing.h"
#include "engine/scene/component.h"

#include <array>

class ParticleSystem;

/// Where a stream of coins lands. Keep it clear of where the player stands: the coins' speed grows with the distance.
class MoneyFXAnchor : public Component {
public:
    /// The coins spread over a ball of this radius.
    float Radius() const { return m_radius; }

private:
    void Describe(Fields& fields) override;

    float m_radius = 0.5f;
};

/// The coins that stream from the player into what he pays for. Each particle carries an amount, which is reported when
/// it lands. That money has already left the wallet, so what cannot land is reported all the same: when its particle
/// dies, when the stream turns to another anchor, and before the game is saved.
class MoneyFX : public Component {
public:
    void ConnectTo(const Ref<MoneyFXAnchor>& anchor, Delegate<unsigned> onTargetReached);
    void Emit(unsigned value);
    /// The coins in flight go on.
    void StopFX();

    /// The money in flight.
    int CurrentSpawnedValue() const { return m_currentSpawnedValue; }
    void SetCurrentSpawnedValue(int value) { m_currentSpawnedValue = value; }
    void HandleParticleChange(int numParticlesAlive) { m_lastParticleAmount = numParticlesAlive; }

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    /// Moves the coins, and returns the money that they still carry.
    int Steer();
    void Report(int amount);
    void SettleAll();

    Ref<ParticleSystem> m_system;
    EasingType m_easingType = EasingType::LINEAR;
    /// The part of a coin's life, from 0 to 1, over which it gathers speed.
    float m_startLifetime = 0;
    float m_endLifetime = 1;

    std::array<Vec3, 16> m_randomOffsets{};
    Ref<MoneyFXAnchor> m_anchorToReach;
    Delegate<unsigned> m_onTargetReached;
    std::vector<int> m_landed; ///< This frame's amounts; kept for its capacity.
    int m_currentSpawnedValue = 0;
    int m_lastParticleAmount = 0;
    float m_speedFactor = 0.08f;
};
