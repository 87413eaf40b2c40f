#pragma once

#include "engine/math/math.h"

/// The finger on the joystick. It comes down when there is somewhere to go, and lifts when this goes out of scope.
class Thumb {
public:
    Thumb() = default;
    Thumb(const Thumb&) = delete;
    ~Thumb() { Lift(); }

    /// For the next frame: along a direction on the floor, at full tilt from length 1. Zero stands still.
    void Steer(Vec3 direction);
    void Lift();

private:
    void Press();

    bool m_isDown = false;
    Vec2 m_origin{0};
    Vec2 m_position{0};
};
