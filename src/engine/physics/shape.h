#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include <optional>

/// A position and a rotation without scale.
struct RigidPose {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};

    glm::vec3 operator*(const glm::vec3& point) const { return position + rotation * point; }
    RigidPose operator*(const RigidPose& local) const { return {*this * local.position, rotation * local.rotation}; }
    RigidPose Inverse() const { return {glm::conjugate(rotation) * -position, glm::conjugate(rotation)}; }
};

/// A box along the world's axes, as two corners.
struct ShapeBounds {
    glm::vec3 min{0};
    glm::vec3 max{0};

    bool Overlaps(const ShapeBounds& other) const {
        // Most tests fail, on no axis in particular, so one branch is cheaper than four.
        const int apart =
            int(min.x > other.max.x) | int(max.x < other.min.x) | int(min.z > other.max.z) | int(max.z < other.min.z);
        return !apart && min.y <= other.max.y && max.y >= other.min.y;
    }
    ShapeBounds SweptBy(const glm::vec3& motion) const {
        return {glm::min(min, min + motion), glm::max(max, max + motion)};
    }
};

/// How two shapes lie to each other.
struct ShapeGap {
    float distance = 0;        ///< Negative when they overlap.
    glm::vec3 normal{0, 1, 0}; ///< The way the first must go to get clear of the second.
    glm::vec3 point{0};        ///< On the second.
};

/// A sphere, capsule or box in space. Queries, triggers and the character are answered in closed form from these, which
/// stays exact beside a floor hundreds of metres wide and reports shapes that overlap from the start.
struct PhysicsShape {
    enum class Kind { Sphere, Capsule, Box };

    Kind kind = Kind::Sphere;
    RigidPose pose;
    glm::vec3 halfSize{0}; ///< A box's half extents; for a capsule, y is half the length of its straight part.
    float radius = 0;

    static PhysicsShape Sphere(const glm::vec3& centre, float radius);
    static PhysicsShape Capsule(const RigidPose& pose, float radius, float height);
    static PhysicsShape Box(const RigidPose& pose, const glm::vec3& halfSize);

    /// This shape, given relative to `parent`, in the space that `parent` is in.
    PhysicsShape PlacedAt(const RigidPose& parent) const { return {kind, parent * pose, halfSize, radius}; }
    ShapeBounds Bounds() const;
    ShapeGap GapTo(const PhysicsShape& other) const;

    /// Where this shape first touches `other` on its way along a unit direction; `distance` is the way gone. A shape
    /// that already touches is stopped at once if it heads inward, and not at all otherwise.
    std::optional<ShapeGap> Sweep(const glm::vec3& direction, float length, const PhysicsShape& other) const;
};
