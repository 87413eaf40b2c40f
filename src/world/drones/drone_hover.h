#pragma once

#include "engine/math/math.h"

class Object;

/// How every drone moves, the companion and the repair drones alike.
namespace DroneHover {

inline constexpr float kSmoothSeconds = 0.25f;

/// Metres above or below its height of rest at that moment.
float Bob(float seconds);
/// This frame's part of a turn toward `way`, which need not be normalised; a zero way turns nothing. `speed` is the
/// share of the remaining turn made in a second.
void TurnAlong(Object& object, Vec3 way, float speed);

} // namespace DroneHover
