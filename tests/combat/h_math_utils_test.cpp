#include "combat/h_math_utils.h"

#include "combat/layer_helper.h"

#include <gtest/gtest.h>

TEST(HMathUtils, NormalisesWithTheErrorThatTheGameWasTunedWith) {
    EXPECT_EQ(HMathUtils::FastInvSqrt(4), 0.49915358f);
    const Vec3 direction = HMathUtils::FastNormalized(Vec3(3, 0, 4));
    EXPECT_NEAR(direction.x, 0.599069f, 1e-6f);
    EXPECT_NEAR(direction.z, 0.798759f, 1e-6f);
    EXPECT_EQ(HMathUtils::FastNormalized(Vec3(0)), Vec3(0));
}

TEST(LayerHelper, KnowsTheTwoZombieLayers) {
    for (int layer = 0; layer < 32; ++layer)
        EXPECT_EQ(LayerHelper::IsZombieLayer(layer), layer == 6 || layer == 22) << layer;
}
