#pragma once

#include "engine/base/ref.h"
#include "engine/math/math.h"
#include "engine/physics/layers.h"

class Collider;

/// The wedge of floor that a flame, a blade or a zombie's special attack covers: what a box holds, as far as it lies
/// ahead.
struct StrikeCone {
    Vec3 origin;
    Quat rotation;
    float length;
    float angle; ///< Degrees from edge to edge; at most 180.
    /// The box fits the wedge as it is first given. It keeps its place when `rotation` changes, and can be narrowed.
    Vec3 boxCentre;
    float boxHalfWidth;

    StrikeCone(Vec3 from, const Quat& facing, float reach, float degrees);

    /// The colliders in the box, as far as they fit in `buffer`.
    std::span<Ref<Collider>> Overlap(std::span<Ref<Collider>> buffer, float halfHeight, LayerMask layers) const;
    /// Heights are ignored.
    bool Covers(Vec3 point, float reach) const;
};
