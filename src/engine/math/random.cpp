/*
 * Stretches a seed into numbers and points by stepping a 64-bit counter and scrambling it. Every
 * draw goes through Next, so adding or reordering calls changes all that follows for a given seed.
 */
#include "engine/math/random.h"

RandomGenerator::RandomGenerator(std::uint64_t seed) : m_state(seed) {}

// The standard distributions differ between libraries, and a seed must give the same game everywhere.
std::uint32_t RandomGenerator::Next() {
    std::uint64_t mixed = m_state += 0x9e3779b97f4a7c15;
    mixed = (mixed ^ mixed >> 30) * 0xbf58476d1ce4e5b9;
    mixed = (mixed ^ mixed >> 27) * 0x94d049bb133111eb;
    return static_cast<std::uint32_t>((mixed ^ mixed >> 31) >> 32);
}

float RandomGenerator::Value() {
    // A float holds 24 bits exactly, so the quotient cannot round up to 1.
    return static_cast<float>(Next() >> 8) / (1 << 24);
}

int RandomGenerator::Range(int min, int max) {
    const std::int64_t span = std::int64_t{max} - min;
    // Scales instead of taking a remainder: a draw of 2^31 with a span of 10 gives 5.
    const auto offset = static_cast<std::int64_t>(Next() * static_cast<std::uint64_t>(std::abs(span)) >> 32);
    return static_cast<int>(span < 0 ? min - offset : min + offset);
}

float RandomGenerator::Range(float min, float max) {
    return min + (max - min) * Value();
}

Vec2 RandomGenerator::InsideUnitCircle() {
    const float angle = Value() * 2 * Math::kPi;
    // Area grows with the square of the radius; without the root, points would crowd the centre.
    return Vec2(std::cos(angle), std::sin(angle)) * std::sqrt(Value());
}

Vec3 RandomGenerator::InsideUnitSphere() {
    const Vec3 direction = OnUnitSphere();
    return direction * std::cbrt(Value());
}

Vec3 RandomGenerator::OnUnitSphere() {
    const float y = Range(-1.0f, 1.0f);
    const float angle = Value() * 2 * Math::kPi;
    const float radius = std::sqrt(1 - y * y);
    return {radius * std::cos(angle), y, radius * std::sin(angle)};
}

RandomGenerator& Random::Shared() {
    static RandomGenerator generator;
    return generator;
}
