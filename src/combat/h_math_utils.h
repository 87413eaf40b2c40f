#pragma once

#include "engine/math/math.h"

#include <bit>

/// The approximate normalisation that bullets and steering use. Speeds and ranges were tuned with its small error.
namespace HMathUtils {

/// Four bytes, read as either type.
class IntFloat {
public:
    constexpr explicit IntFloat(float value) : m_bits(std::bit_cast<std::int32_t>(value)) {}
    constexpr explicit IntFloat(std::int32_t value) : m_bits(value) {}

    constexpr float floatValue() const { return std::bit_cast<float>(m_bits); }
    constexpr std::int32_t intValue() const { return m_bits; }
    constexpr explicit operator float() const { return floatValue(); }
    constexpr explicit operator std::int32_t() const { return intValue(); }

private:
    std::int32_t m_bits;
};

/// Within 0.18 % of one over the square root; large but finite for 0.
constexpr float FastInvSqrt(float x) {
    const std::uint32_t guess = 0x5F3759DFu - static_cast<std::uint32_t>(IntFloat(x).intValue() >> 1);
    const float y = std::bit_cast<float>(guess);
    return (-0.5f * x * y * y + 1.5f) * y;
}

/// The zero vector stays zero.
inline Vec3 FastNormalized(Vec3 v) {
    return v * FastInvSqrt(v.z * v.z + (v.x * v.x + v.y * v.y));
}
inline Vec2 FastNormalized(Vec2 v) {
    return v * FastInvSqrt(v.x * v.x + v.y * v.y);
}

bool IsObstacleWithinSphere(Vec3 center, float radius, int obstacleLayer);

} // namespace HMathUtils
