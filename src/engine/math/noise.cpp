#include "engine/math/noise.h"

#include <cstdint>
#include <glm/gtc/noise.hpp>

namespace {

/// The underlying noise repeats after this many cells.
constexpr double kPeriod = 289;

/// The underlying noise has no seed, so a seed picks the place to read it from.
glm::dvec2 OffsetFor(uint32_t seed) {
    uint64_t bits = (seed + 1ULL) * 0x9E3779B97F4A7C15ULL;
    bits = (bits ^ (bits >> 31)) * 0xBF58476D1CE4E5B9ULL;
    return glm::dvec2(bits >> 48, (bits >> 32) & 0xFFFF) * (kPeriod / 0x10000);
}

} // namespace

float FractalNoise::Sample(float x, float y) const {
    // Double precision, since callers sample along the game's clock, which grows for hours.
    glm::dvec2 point = glm::dvec2(x, y) * double(frequency);
    double weight = 1;
    double totalWeight = 0;
    double sum = 0;
    for (int octave = 0; octave < octaves; ++octave) {
        sum += weight * glm::perlin(point + OffsetFor(uint32_t(seed) * 31 + uint32_t(octave)));
        totalWeight += weight;
        weight *= double(gain);
        point *= double(lacunarity);
    }
    return totalWeight > 0 ? float(sum / totalWeight) : 0;
}
