/*
 * Finds what stands in a wedge in two passes: Overlap collects candidates from a box, and the
 * caller then tests each position with Covers.
 */
#include "combat/strike_cone.h"

#include "engine/physics/physics.h"

// With 60 degrees and a reach of 8, the half width is sin 30° × 8 = 4.
StrikeCone::StrikeCone(Vec3 from, const Quat& facing, float reach, float degrees)
    : origin(from), rotation(facing), length(reach), angle(degrees),
      boxCentre(from + facing * Math::kForward * (reach / 2)),
      boxHalfWidth(std::sin(degrees / 2 * Math::kDegToRad) * reach) {}

std::span<Ref<Collider>> StrikeCone::Overlap(std::span<Ref<Collider>> buffer, float halfHeight,
                                             LayerMask layers) const {
    return buffer.first(
        Physics::OverlapBox(boxCentre, {boxHalfWidth, halfHeight, length / 2}, rotation, buffer, layers));
}

bool StrikeCone::Covers(Vec3 point, float reach) const {
    const Vec3 offset = Math::Flat(point - origin);
    return glm::length(offset) <= reach && Math::Angle(rotation * Math::kForward, offset) < angle / 2;
}
