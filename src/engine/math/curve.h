#pragma once

#include "engine/math/color.h"

#include <vector>

/// A value over time, held at its ends. Authored as a number (constant), as `[[time, value], ...]` (straight lines) or
/// as `{"smooth": [[time, value], ...]}` (a spline that does not overshoot its keys).
struct Curve {
    std::vector<Vec2> keys; ///< Time and value, in order of time.
    bool smooth = false;

    static Curve Constant(float value) { return {{{0, value}}}; }

    /// 0 for a curve without keys.
    float Evaluate(float time) const;
    float EndTime() const { return keys.empty() ? 0 : keys.back().x; }
};

/// A colour over 0 to 1. Authored as a colour, as evenly spread `["gold", "alarm@0"]`, or as `[[time, colour], ...]`.
struct Gradient {
    struct Key {
        float time = 0;
        Color color;
    };
    std::vector<Key> keys;

    /// White for a gradient without keys.
    Color Evaluate(float time) const;
};
