/*
 * Samples values and colours between keys, which must be in order of time.
 */
#include "engine/math/curve.h"

namespace {

/// Flat at the ends and at turning points; elsewhere the harmonic mean of both sides, which cannot overshoot.
float SlopeAt(const std::vector<Vec2>& keys, std::size_t index) {
    if (index == 0 || index + 1 == keys.size())
        return 0;
    const Vec2 before = keys[index] - keys[index - 1];
    const Vec2 after = keys[index + 1] - keys[index];
    if (before.y * after.y <= 0 || before.x + after.x <= 0)
        return 0;
    // Slopes of 1 and 3 give 1.5, nearer to the gentler side.
    return 2 / (before.x / before.y + after.x / after.y);
}

} // namespace

float Curve::Evaluate(float time) const {
    if (keys.empty())
        return 0;
    // Written so that NaN also returns here. Beyond the next check there are at least two keys
    // with the time between them, so the search below stays in range.
    if (!(time > keys.front().x))
        return keys.front().y;
    if (time >= keys.back().x)
        return keys.back().y;

    std::size_t next = 1;
    while (keys[next].x <= time)
        ++next;
    const Vec2 from = keys[next - 1];
    const Vec2 to = keys[next];
    const float t = (time - from.x) / (to.x - from.x);
    if (!smooth)
        return Math::Lerp(from.y, to.y, t);
    // SmoothStep is flat at both ends; the bend adds the slope of each key there and vanishes at
    // the keys themselves.
    const float bend = SlopeAt(keys, next - 1) * (1 - t) - SlopeAt(keys, next) * t;
    return Math::SmoothStep(from.y, to.y, t) + bend * t * (1 - t) * (to.x - from.x);
}

Color Gradient::Evaluate(float time) const {
    if (keys.empty())
        return Color::White();
    for (std::size_t next = 1; next < keys.size(); ++next) {
        const Key& from = keys[next - 1];
        if (time < keys[next].time)
            return Math::Lerp(from.color, keys[next].color, Math::InverseLerp(from.time, keys[next].time, time));
    }
    // Reached past the last key, or with a single one.
    return keys.back().color;
}
