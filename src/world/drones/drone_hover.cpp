/*
 * Gives drones a sine-shaped bob and a gradual turn toward their heading.
 */
#include "world/drones/drone_hover.h"

#include "combat/h_math_utils.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"

namespace {

constexpr float kBobHeight = 0.1f;
constexpr float kBobRate = 0.7f * Math::kPi; ///< Radians a second.

} // namespace

float DroneHover::Bob(float seconds) {
    return std::sin(seconds * kBobRate) * kBobHeight;
}

void DroneHover::TurnAlong(Object& object, Vec3 way, float speed) {
    // At speed 8 and a frame of 0.02 seconds, the turn covers 0.16 of what remains.
    if (const Vec3 heading = HMathUtils::FastNormalized(way); heading != Vec3(0))
        object.SetRotation(Math::Slerp(object.Rotation(), Math::LookRotation(heading), Time::Delta() * speed));
}
