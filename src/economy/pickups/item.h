#pragma once

#include "engine/scene/component.h"

class Rigidbody;

/// Something that lies on the floor for a while, flies to the player once he is near, and is collected on arrival.
class Item : public Component {
public:
    static void RunOnStart() { s_lastHapticTime = 0; }

    const Ref<::Rigidbody>& Rigidbody() const { return m_rigidbody; }
    void GoToPlayer();

protected:
    /// The most that a thrown item is pushed sideways.
    static constexpr float RESOURCE_FORCE_OFFSET = 2;
    static constexpr float kNever = std::numeric_limits<float>::max();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

    virtual void DestroyItem() = 0;
    virtual void CollectItemEffect() = 0;
    /// Both are squared, and measured along the floor.
    virtual float MagnetDistance() const { return -1; }
    virtual float GrabDistance() const = 0;

    /// Takes it out of the simulation.
    void Freeze();

    // Moments of scaled time.
    float m_timeBeforeGrab = kNever;
    float m_timeBeforeDeath = kNever;

private:
    void Collect();

    static inline float s_lastHapticTime = 0;

    Ref<::Rigidbody> m_rigidbody;
    Vec3 m_cachedPosition{0};
    float m_speed = 0;
    bool m_mustMoveToPlayer = false;
    bool m_isDestroying = false;
    bool m_collectedItem = false;
};
