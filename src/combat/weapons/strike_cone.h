#pragma once

#include "engine/base/ref.h"
#include "engine/math/math.h"
#include "engine/physics/layers.h"

class Collider;

/// The wedge of floor in front of a wielder that a flame or a blade covers.
struct StrikeCone {
    Vec3 origin;
    Quat rotation;
    float length = 0;
    float angle = 0; ///< Degrees from edge to edge; at most 180.

    /// The colliders in the box around the wedge, as far as they fit in `buffer`.
    std::span<Ref<Collider>> Overlap(std::span<Ref<Collider>> buffer, float halfHeight, LayerMask layers) const;
    /// Heights are ignored.
    bool Covers(Vec3 point, float reach) const;
};
