/*
 * Measures gaps between spheres, capsules and boxes, and sweeps one shape toward another.
 * Everything round is reduced to a point or a segment with a radius, so its gap comes from
 * `GapFromPoint`; two boxes are compared along separating axes instead. A gap is negative when
 * shapes overlap, its normal points from the other shape toward the one asked, and its point
 * belongs to the other shape. `Sweep` builds on `GapTo` and advances by the gaps it reports.
 */
#include "engine/physics/shape.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

using Kind = PhysicsShape::Kind;

constexpr float kTouchDistance = 1e-4f;
constexpr float kGrazingSlope = 1e-3f; ///< Closing in slower than this per metre counts as sliding along.
constexpr int kMaxSweepSteps = 24;
constexpr int kBisections = 14;

/// The gap from a point, which may lie inside, to the surface of a shape.
ShapeGap GapFromPoint(const glm::vec3& point, const PhysicsShape& shape) {
    glm::vec3 away = point - shape.pose.position;
    if (shape.kind != Kind::Sphere) {
        // A capsule is a box without width or depth, rounded by its radius.
        const glm::vec3 local = glm::conjugate(shape.pose.rotation) * away;
        // What is left after clamping to the box or segment: zero inside a box, otherwise the
        // offset from its nearest point.
        const glm::vec3 outside = local - glm::clamp(local, -shape.halfSize, shape.halfSize);
        if (shape.kind == Kind::Box && outside == glm::vec3(0)) {
            const glm::vec3 depth = shape.halfSize - glm::abs(local);
            // Inside a box, the nearest face is the way out. With half sizes 1, 2, 3 and a local
            // point (0.8, 0, 0), the depths are 0.2, 2, 3, so the x face wins and the gap is -0.2.
            const int axis = depth.x <= depth.y && depth.x <= depth.z ? 0 : depth.y <= depth.z ? 1 : 2;
            glm::vec3 face(0);
            face[axis] = local[axis] < 0 ? -1.0f : 1.0f;
            const glm::vec3 normal = shape.pose.rotation * face;
            return {-depth[axis], normal, point + normal * depth[axis]};
        }
        away = shape.pose.rotation * outside;
    }
    const float length = glm::length(away);
    // A point exactly on the centre or axis has no direction of its own; a fixed one avoids
    // dividing by zero.
    const glm::vec3 normal = length > 0 ? away / length : glm::vec3(1, 0, 0);
    const float distance = length - shape.radius;
    return {distance, normal, point - normal * distance};
}

ShapeGap GapFromRound(const PhysicsShape& round, const PhysicsShape& other) {
    glm::vec3 nearest = round.pose.position;
    if (round.kind == Kind::Capsule) {
        // The distance to a convex shape has one minimum along the capsule's axis, and the normal says on which side.
        const glm::vec3 axis = round.pose.rotation * glm::vec3(0, 1, 0);
        float stride = round.halfSize.y;
        for (int i = 0; i < kBisections; ++i) {
            const float slope = glm::dot(GapFromPoint(nearest, other).normal, axis);
            if (std::abs(slope) < kGrazingSlope)
                break;
            // Halving before each move keeps the point on the segment: a half length of 1 gives
            // moves of 0.5, 0.25 and so on, which never add up to more than 1. A positive slope
            // means the gap grows along the axis, so the move goes the other way.
            stride /= 2;
            nearest -= axis * std::copysign(stride, slope);
        }
    }
    ShapeGap gap = GapFromPoint(nearest, other);
    // Only the distance takes in the round shape's radius; the point stays on the other shape's
    // surface.
    gap.distance -= round.radius;
    return gap;
}

/// The widest gap along the fifteen axes that can separate two boxes: exact at touch, and never too large.
ShapeGap GapBetweenBoxes(const PhysicsShape& a, const PhysicsShape& b) {
    const glm::mat3 axesA = glm::mat3_cast(a.pose.rotation);
    const glm::mat3 axesB = glm::mat3_cast(b.pose.rotation);
    // The point is an estimate, the place on `b` nearest to the centre of `a`; the axes below
    // settle only the distance and normal.
    ShapeGap widest{.distance = std::numeric_limits<float>::lowest(), .point = GapFromPoint(a.pose.position, b).point};
    const auto tryAxis = [&](glm::vec3 axis) {
        const float length = glm::length(axis);
        // Edges that are nearly parallel have a cross product close to zero, which gives no usable
        // direction.
        if (length < kGrazingSlope)
            return;
        axis /= length;
        const float offset = glm::dot(a.pose.position - b.pose.position, axis);
        // A vector times a matrix gives its components along the box's axes, and so how far each
        // box extends along `axis`. Unturned boxes with half sizes of 1 and centres 3 apart on x
        // have a reach of 2 and a gap of 1.
        const float reach = glm::dot(glm::abs(axis * axesA), a.halfSize) + glm::dot(glm::abs(axis * axesB), b.halfSize);
        if (std::abs(offset) - reach > widest.distance) {
            widest.distance = std::abs(offset) - reach;
            // Flipped where needed so that it points from `b` toward `a`.
            widest.normal = offset < 0 ? -axis : axis;
        }
    };
    for (int i = 0; i < 3; ++i) {
        tryAxis(axesA[i]);
        tryAxis(axesB[i]);
        for (int j = 0; j < 3; ++j)
            tryAxis(glm::cross(axesA[i], axesB[j]));
    }
    return widest;
}

} // namespace

PhysicsShape PhysicsShape::Sphere(const glm::vec3& centre, float radius) {
    return {.kind = Kind::Sphere, .pose = {.position = centre}, .radius = radius};
}

PhysicsShape PhysicsShape::Capsule(const RigidPose& pose, float radius, float height) {
    // The height includes the round ends: height 2 and radius 0.5 leave a half segment of 0.5. One
    // shorter than its diameter becomes a sphere.
    return {Kind::Capsule, pose, {0, std::max(height / 2 - radius, 0.0f), 0}, radius};
}

PhysicsShape PhysicsShape::Box(const RigidPose& pose, const glm::vec3& halfSize) {
    return {Kind::Box, pose, glm::abs(halfSize), 0};
}

ShapeBounds PhysicsShape::Bounds() const {
    glm::vec3 reach(radius);
    if (kind != Kind::Sphere) {
        const glm::mat3 axes = glm::mat3_cast(pose.rotation);
        // Each turned axis adds its absolute extent: a box with half sizes of 1 turned 45 degrees
        // about y reaches about 1.41 along x and z, and 1 along y.
        for (int i = 0; i < 3; ++i)
            reach += glm::abs(axes[i]) * halfSize[i];
    }
    return {pose.position - reach, pose.position + reach};
}

ShapeGap PhysicsShape::GapTo(const PhysicsShape& other) const {
    // Relies on `Box` being the last kind, so that a box gets here only with another box, and a
    // box asked about something round takes the reversed path.
    if (kind <= other.kind)
        return kind == Kind::Box ? GapBetweenBoxes(*this, other) : GapFromRound(*this, other);
    const ShapeGap reverse = GapFromRound(other, *this);
    // The reversed result lies on this shape, so the normal is turned round and the point carried
    // across the gap to the other shape.
    return {reverse.distance, -reverse.normal, reverse.point + reverse.normal * reverse.distance};
}

// `direction` must have length 1 for distances to be right. The distance returned is the way
// travelled, 0 if they overlap at the start while closing in. Running out of steps counts as a
// miss.
std::optional<ShapeGap> PhysicsShape::Sweep(const glm::vec3& direction, float length, const PhysicsShape& other) const {
    // Both shapes are convex, so it is always safe to advance up to the plane that separates them.
    PhysicsShape moved = *this;
    float travelled = 0;
    for (int i = 0; i < kMaxSweepSteps; ++i) {
        const ShapeGap gap = moved.GapTo(other);
        // The share of each metre travelled that narrows the gap. Shapes moving apart or sliding
        // along give no hit, even when they already overlap.
        const float closing = -glm::dot(direction, gap.normal);
        if (closing < kGrazingSlope)
            break;
        if (gap.distance < kTouchDistance)
            return ShapeGap{travelled, gap.normal, gap.point};
        // With a gap of 2 and a closing of 0.5, the shape can travel 4 before it reaches the
        // separating plane.
        travelled += gap.distance / closing;
        if (travelled > length)
            break;
        moved.pose.position = pose.position + direction * travelled;
    }
    return std::nullopt;
}
