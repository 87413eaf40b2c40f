#pragma once

#include "engine/math/math.h"

#include <cstdint>

/// A small seedable generator. It is a value: copy it to save its state. An empty or reversed range is no error.
class RandomGenerator {
public:
    explicit RandomGenerator(std::uint64_t seed = 0);

    std::uint32_t Next();
    float Value();                     ///< In [0, 1).
    int Range(int min, int max);       ///< Never `max`, unless it equals `min`.
    float Range(float min, float max); ///< Anywhere between the two.
    Vec2 InsideUnitCircle();
    Vec3 InsideUnitSphere();
    Vec3 OnUnitSphere();

private:
    std::uint64_t m_state = 0;
};

/// The game's one shared generator.
namespace Random {

RandomGenerator& Shared();

inline void Seed(std::uint64_t seed) {
    Shared() = RandomGenerator(seed);
}
inline RandomGenerator State() {
    return Shared();
}
inline void SetState(const RandomGenerator& state) {
    Shared() = state;
}
inline float Value() {
    return Shared().Value();
}
inline int Range(int min, int max) {
    return Shared().Range(min, max);
}
inline float Range(float min, float max) {
    return Shared().Range(min, max);
}
inline Vec2 InsideUnitCircle() {
    return Shared().InsideUnitCircle();
}
inline Vec3 InsideUnitSphere() {
    return Shared().InsideUnitSphere();
}

} // namespace Random
