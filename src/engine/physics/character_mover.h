#pragma once

#include "engine/physics/collider.h"

/// The upright capsule of a character that walks by its own will. It slides along whatever its layer collides with,
/// blocks bodies without being pushed by them, and sets off triggers. It needs no `Rigidbody`.
class CharacterMover : public CapsuleCollider {
public:
    /// Call once a frame, with gravity included. Does nothing while disabled.
    void Move(Vec3 motion);
    /// Whether the last move ended on the ground.
    bool IsGrounded() const { return m_grounded; }
    /// How fast the last move really was.
    Vec3 Velocity() const { return m_velocity; }

private:
    struct Obstacle {
        PhysicsShape shape;
        bool isScenery = false;
    };

    void FindObstacles(const PhysicsShape& capsule, float reach);
    void StepOutOfScenery(PhysicsShape& capsule) const;
    /// Returns whether it met the ground.
    bool Slide(PhysicsShape& capsule, Vec3 motion) const;

    std::vector<Obstacle> m_obstacles;
    Vec3 m_velocity{0};
    bool m_grounded = false;
};
