#pragma once

#include "engine/scene/component.h"

#include <memory>

class PhysicsBody;

/// How a push is meant: `Force` and `Acceleration` act for one physics step; only `Force` and `Impulse` heed mass.
enum class ForceMode { Force, Acceleration, Impulse, VelocityChange };

/// The ways in which a body is kept from moving.
enum class BodyLock {
    None,
    Rotation,
    Plane, ///< Keeps its height and does not turn: a walker.
    All,
};

/// Hands an object over to the simulation, with the solid colliders on and below it. Setting the object's position or
/// rotation teleports it. A kinematic body is moved only that way, and ignores velocities and forces, but still blocks,
/// triggers and answers queries. Switching a body off brings it to rest.
class Rigidbody : public Component {
public:
    Vec3 Velocity() const;
    void SetVelocity(Vec3 velocity);
    /// In radians a second.
    Vec3 AngularVelocity() const;
    void SetAngularVelocity(Vec3 velocity);

    void AddForce(Vec3 force, ForceMode mode = ForceMode::Force);
    void AddTorque(Vec3 torque, ForceMode mode = ForceMode::Force);
    /// Pushes away from `centre`, fading to nothing at `radius` (0 for no fading). `lift` tilts the push upward, as if
    /// it came from that much lower.
    void AddExplosionForce(float force, Vec3 centre, float radius, float lift = 0, ForceMode mode = ForceMode::Force);

    /// Stops it until it is pushed or given a velocity. A body at rest falls asleep by itself.
    void Sleep();
    void WakeUp();
    bool IsSleeping() const;

    bool IsKinematic() const { return m_isKinematic; }
    void SetKinematic(bool kinematic);
    void SetLock(BodyLock lock);
    /// Off, all its colliders count as disabled.
    void SetDetectCollisions(bool detect);
    /// Whether its object moves smoothly between physics steps.
    void SetInterpolate(bool interpolate) { m_interpolate = interpolate; }
    void SetFriction(float friction);
    void SetMaxAngularVelocity(float radiansPerSecond) { m_maxAngularVelocity = radiansPerSecond; }
    float Mass() const { return m_mass; }

private:
    friend class Collider;
    friend class Joint;
    friend class PhysicsBody;

    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnTransformChanged() override;

    const std::shared_ptr<PhysicsBody>& Body();
    bool IsDynamic() const { return m_running && !m_isKinematic; }
    template <class T>
    void Change(T& setting, T value);

    float m_mass = 1;
    float m_drag = 0; ///< Speeds fall by a factor of e this many times a second.
    float m_angularDrag = 0.05f;
    float m_friction = 0.6f;
    float m_bounciness = 0;
    float m_maxAngularVelocity = 7;
    float m_gravityScale = 1; ///< Above 1, small things fall as briskly as toys.
    BodyLock m_lock = BodyLock::None;
    bool m_useGravity = true;
    bool m_isKinematic = false;
    bool m_detectCollisions = true;
    bool m_interpolate = true;
    bool m_continuous = false;

    bool m_running = false;
    std::shared_ptr<PhysicsBody> m_body;
};
