#pragma once

#include "engine/math/color.h"

#include <cstdint>

/// One live particle, in its system's space: the object's own for a local effect, else the world's.
struct Particle {
    Vec3 position{0};
    Vec3 velocity{0};
    float lifetime = 1;          ///< Seconds, in all.
    float remainingLifetime = 1; ///< It goes at the next step after this reaches 0.
    float size = 1;
    float rotation = 0; ///< Degrees, clockwise.
    float spin = 0;     ///< Degrees a second.
    Vec3 axis{0, 1, 0}; ///< What a solid tumbles about; the normal of the surface that a floor-facing one lies on.
    Color color;
    float variation = 0; ///< Random from 0 to 1; puts its swaying and fluttering out of step with the others.

    // The engine leaves these two to code that steers particles.
    Vec3 anchor{0};
    std::uint32_t payload = 0;

    /// From 0 at birth to 1 at death.
    float Age() const { return 1 - Math::Clamp01(remainingLifetime / lifetime); }
};

/// Where a particle struck a plane, in world space.
struct ParticleCollision {
    Vec3 point{0};
    Vec3 normal{0, 1, 0};
};
