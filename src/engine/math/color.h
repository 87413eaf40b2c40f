#pragma once

#include "engine/math/math.h"

#include <optional>
#include <string>
#include <string_view>

/// A colour as the screen shows it (sRGB), with straight alpha. Components run from 0 to 1; the default is white.
struct Color {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }

    /// Reads "#rgb", "#rrggbb" or "#rrggbbaa".
    static std::optional<Color> FromHex(std::string_view text);
    /// Reads a hexadecimal colour or a name in `settings/palette.json`, optionally followed by "*0.8" (brightness) and
    /// "@0.5" (alpha).
    static std::optional<Color> Parse(std::string_view text);
    /// As `Parse`, but throws when there is no such colour.
    static Color Named(std::string_view name);

    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Vec4 ToVec4() const { return {r, g, b, a}; }
    /// "#rrggbbaa".
    std::string ToHex() const;

    Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
    Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
    Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    Color operator*(float k) const { return {r * k, g * k, b * k, a * k}; }
    bool operator==(const Color&) const = default;
};
