/*
 * Walks along one line of the noise in small steps and checks its slope, its range and the effect
 * of the seed.
 */
#include "engine/math/noise.h"

#include <gtest/gtest.h>

TEST(FractalNoise, IsSmoothBoundedAndDependsOnItsSeed) {
    const FractalNoise noise{.seed = 7, .frequency = 0.3f};
    const FractalNoise other{.seed = 8, .frequency = 0.3f};
    float lowest = 0;
    float highest = 0;
    float apart = 0;
    for (int i = 0; i < 2000; ++i) {
        const float y = float(i) * 0.05f;
        const float value = noise.Sample(0, y);
        ASSERT_NEAR(value, noise.Sample(0, y + 0.05f), 0.1f);
        lowest = std::min(lowest, value);
        highest = std::max(highest, value);
        apart = std::max(apart, std::abs(value - other.Sample(0, y)));
    }
    // Accepts -1 to -0.3, and below 0.3 to 1, so noise that is nearly flat fails too.
    EXPECT_NEAR(lowest, -0.65f, 0.35f);
    EXPECT_NEAR(highest, 0.65f, 0.35f);
    EXPECT_GT(apart, 0.3f);
}
