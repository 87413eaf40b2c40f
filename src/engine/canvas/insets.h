#pragma once

#include "engine/math/math.h"

class Reader;
template <class T>
struct Codec;

/// Distances inward from the four edges of a rectangle. In data: one number, [sides, top and bottom], or
/// [left, top, right, bottom].
struct Insets {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    Vec2 Total() const { return {left + right, top + bottom}; }
    Rect Shrink(const Rect& rect) const { return {rect.min + Vec2(left, bottom), rect.max - Vec2(right, top)}; }
    bool operator==(const Insets&) const = default;
};

template <>
struct Codec<Insets> {
    static void Read(Insets& insets, const Reader& reader);
};

/// A place in a rectangle, from (0, 0) at the bottom left to (1, 1). In data: [x, y], or "center", "top", "bottom",
/// "left", "right", "top-left" and so on.
struct Alignment {
    Vec2 at{0.5f};
};

template <>
struct Codec<Alignment> {
    static void Read(Alignment& alignment, const Reader& reader);
};
