#pragma once

#include "engine/math/random.h"

inline namespace QuillLib {

namespace QMath {

/// The old range must not be empty.
inline float Remap(float value, float minOld, float maxOld, float minNew, float maxNew) {
    return (value - minOld) / (maxOld - minOld) * (maxNew - minNew) + minNew;
}
inline float RemapClamped(float value, float minOld, float maxOld, float minNew, float maxNew) {
    return Math::Clamp(Remap(value, minOld, maxOld, minNew, maxNew), minNew, maxNew);
}

} // namespace QMath

namespace RandomUtil {

/// A draw from the Poisson distribution with mean `lambda`.
inline int Poisson(float lambda) {
    const float limit = std::exp(-lambda);
    int count = 0;
    for (float product = Random::Value(); product > limit; product *= Random::Value())
        ++count;
    return count;
}

} // namespace RandomUtil

namespace LayerMaskExtension {

constexpr bool Contains(std::uint32_t mask, int layer) {
    return (mask >> (layer & 31) & 1) != 0;
}

} // namespace LayerMaskExtension

} // namespace QuillLib
