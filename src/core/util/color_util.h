#pragma once

#include "engine/base/ref.h"
#include "engine/math/curve.h"

class Texture;

inline namespace QuillLib {

/// Hue, saturation, value and alpha, each from 0 to 1.
struct ColorHSV {
    float h = 0;
    float s = 0;
    float v = 0;
    float a = 0;

    Color ToRGB() const;
};

namespace ColorUtil {

inline constexpr float EPSILON = 1e-10f;

/// Hue, chroma and value.
Vec3 RGBtoHCV(Color rgb);
ColorHSV ToHSV(Color rgb);
Color Negative(Color color);
/// One row of pixels. It lives until it is released or its owner, if it has one, goes.
Ref<Texture> CreateTexture(const Gradient& gradient, int width, const Referable* owner = nullptr);

} // namespace ColorUtil

} // namespace QuillLib
