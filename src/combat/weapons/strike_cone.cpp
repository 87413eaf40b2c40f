#include "combat/weapons/strike_cone.h"

#include "engine/physics/physics.h"

std::span<Ref<Collider>> StrikeCone::Overlap(std::span<Ref<Collider>> buffer, float halfHeight,
                                             LayerMask layers) const {
    const Vec3 centre = origin + rotation * Math::kForward * (length / 2);
    const Vec3 halfSize{std::sin(angle / 2 * Math::kDegToRad) * length, halfHeight, length / 2};
    return buffer.first(Physics::OverlapBox(centre, halfSize, rotation, buffer, layers));
}

bool StrikeCone::Covers(Vec3 point, float reach) const {
    const Vec3 offset = Math::Flat(point - origin);
    return glm::length(offset) <= reach && Math::Angle(rotation * Math::kForward, offset) < angle / 2;
}
