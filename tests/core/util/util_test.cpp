/*
 * Checks the small helpers of the core on known numbers: weighted draws, shuffles, JSON arrays,
 * easing, colours, transforms, shader properties and maths. Where chance is involved, a copy of
 * the random generator foretells the draws, or a mean is taken over many of them.
 */
#include "core/parameters/level_economy_data.h"
#include "core/util/collection_helper.h"
#include "core/util/color_util.h"
#include "core/util/easing.h"
#include "core/util/json_utility_arrays.h"
#include "core/util/qmath.h"
#include "core/util/shader_property_retriever.h"
#include "core/util/transform_ext.h"
#include "core/util/weighted_pool.h"
#include "engine/render/texture.h"
#include "support/engine_test.h"

namespace {

using CoreUtilTest = EngineTest;

TEST_F(CoreUtilTest, AWeightedPoolDrawsByRunningSum) {
    WeightedPool<std::string> pool;
    EXPECT_THROW(pool.PickRandom(), std::out_of_range);
    Serial::FromJson(R"({"m_data": ["never", "A"], "m_weights": [0, 1]})", pool);
    pool.Add("B", 3);
    pool.Add("A", 5);
    // Of the two entries named A, the later one goes: 0 + 1 + 3 + 5 = 9 falls to 4. A draw of 0
    // now gives A, and 1 to 3 give B.
    EXPECT_TRUE(pool.Remove("A"));
    EXPECT_FALSE(pool.Remove("C"));
    EXPECT_EQ(pool.TotalWeight(), 4);
    for (int i = 0; i < 50; ++i) {
        // Drawing from State() leaves the shared generator where it is, so PickRandom gets this
        // same number next.
        const int drawn = Random::State().Range(0, 4);
        EXPECT_EQ(pool.PickRandom(), drawn == 0 ? "A" : "B");
    }

    pool.Clear();
    pool.Add("alone", 0);
    EXPECT_EQ(pool.PickRandom(), "alone");
    pool.Add("weightless", 0);
    EXPECT_EQ(pool.PickRandom(), "");
    // Each entry needs a weight, so lists of unequal length are refused on loading.
    EXPECT_THROW(Serial::FromJson(R"({"m_data": ["A"], "m_weights": []})", pool), AssetError);
}

TEST_F(CoreUtilTest, AShuffleTakesOneDrawPerSwapFromTheEnd) {
    RandomGenerator twin = Random::State();
    std::vector expected = {1, 2, 3};
    // Three elements take two draws: one of three places for the last, then one of two for the
    // middle. The first has nothing left to swap with.
    std::swap(expected[twin.Range(0, 3)], expected[2]);
    std::swap(expected[twin.Range(0, 2)], expected[1]);

    std::vector shuffled = {1, 2, 3};
    CollectionHelper::Shuffle(shuffled);
    EXPECT_EQ(shuffled, expected);
    // Equal next numbers show that the shuffle drew exactly twice; one draw more or less would set
    // the generators apart.
    EXPECT_EQ(Random::Shared().Next(), twin.Next());
}

TEST_F(CoreUtilTest, ArraysTravelInsideAnItemsObject) {
    const std::string json = R"({"Items":[{"level":1,"goldReward":20,"gemReward":3}]})";
    EXPECT_EQ(JsonUtilityArrays::ToJson(JsonUtilityArrays::FromJson<LevelEconomyData>(json)), json);
    EXPECT_THROW(JsonUtilityArrays::FromJson<LevelEconomyData>("{"), AssetError);
}

TEST_F(CoreUtilTest, EasingTypesNameTheRightCurves) {
    using enum EasingType;
    // Worked by hand, QUAD_OUT gives 1 - 0.75 * 0.75 = 0.4375 and CUBIC_INOUT gives 4 * 0.25^3 =
    // 0.0625. Elastic and back curves may leave the range from 0 to 1 on their way.
    const std::pair<EasingType, float> atAQuarter[] = {
        {LINEAR, 0.25f},         {QUAD_OUT, 0.4375f},    {CUBIC_INOUT, 0.0625f},   {QUARTIC_OUT, 0.683594f},
        {QUINTIC_IN, 0.000977f}, {SIN_INOUT, 0.146447f}, {EXP_OUT, 0.823223f},     {CIRC_IN, 0.031754f},
        {ELASTIC_OUT, 1.125f},   {ELASITC_INOUT, 0.0f},  {BACK_INOUT, -0.099682f}, {BOUNCE_OUT, 0.472656f},
    };
    for (const auto& [type, expected] : atAQuarter)
        EXPECT_NEAR(Easing::Ease(type, 0.25f), expected, 1e-5f) << EnumName(type);
    // Ease clamps the time to 1 first. The bare curve does not, and gives 1 - 0.5 * 0.5 = 0.75 at
    // 1.5.
    EXPECT_EQ(Easing::Ease(QUAD_OUT, 1.5f), 1);
    EXPECT_EQ(EasingFunctions::Quadratic::Out(1.5f), 0.75f);
    EXPECT_THROW(Easing::Ease(static_cast<EasingType>(31), 0), std::out_of_range);
}

TEST_F(CoreUtilTest, ColoursSurviveTheTripThroughHsv) {
    // Hue is a fraction of the full turn: blue lies at 240 of 360 degrees.
    EXPECT_NEAR(ColorUtil::ToHSV({0, 0, 1, 1}).h, 2.0f / 3, 1e-6f);
    EXPECT_EQ(ColorUtil::ToHSV({0.5f, 0.5f, 0.5f, 1}).s, 0);
    for (const Color color :
         {Color{1, 0, 0, 1}, Color{0.2f, 0.7f, 0.4f, 0.5f}, Color{0.9f, 0.1f, 0.6f, 1}, Color::Black()})
        EXPECT_LT(glm::distance(ColorUtil::ToHSV(color).ToRGB().ToVec4(), color.ToVec4()), 1e-5f);

    // Two pixels sample the ramp at 0 and 0.5, not at its ends, so the second is 127.5 rounded up
    // to 128.
    const Ref<Texture> ramp = ColorUtil::CreateTexture({{{0, Color::Black()}, {1, Color::White()}}}, 2);
    EXPECT_THAT(ramp->Pixels(), testing::ElementsAre(0, 0, 0, 255, 128, 128, 128, 255));
}

TEST_F(CoreUtilTest, TransformEditsAreInWorldSpace) {
    // The child starts at its parent's place, (1, 2, 3). A global scale of 2 under a parent scaled
    // by 4 leaves 0.5 locally.
    const Ref<Object> child = Spawn(R"({"position": [1, 2, 3], "scale": 4, "children": [{}]})")->Child(0);
    TransformExt::SetX(child, 9);
    TransformExt::MulZ(child, 2);
    EXPECT_EQ(child->Position(), Vec3(9, 2, 6));
    TransformExt::SetGlobalScale(child, Vec3(2));
    EXPECT_EQ(child->LocalScale(), Vec3(0.5f));
}

TEST_F(CoreUtilTest, AShadersPropertiesAreListedByType) {
    WriteAsset("shaders/glow.glsl", "uniform float _Glow;\nuniform vec4 _Paint;\nuniform float _Edge;\n");
    const auto found =
        ShaderPropertyRetriever::GetCompatibleProperties(Shader::Find("glow"), Shader::PropertyType::Float);
    EXPECT_THAT(found.Names, testing::ElementsAre("_Glow", "_Edge"));
    EXPECT_THAT(found.Ids, testing::ElementsAre(ShaderProperty("_Glow").Id(), ShaderProperty("_Edge").Id()));
}

TEST_F(CoreUtilTest, SmallMaths) {
    EXPECT_EQ(QMath::Remap(15, 0, 10, 0, 1), 1.5f);
    EXPECT_EQ(QMath::RemapClamped(15, 0, 10, 0, 1), 1);
    // Layer numbers wrap at 32, so 33 tests bit 1, the one that is set.
    EXPECT_TRUE(LayerMaskExtension::Contains(0b10, 33));
    EXPECT_EQ(RandomUtil::Poisson(0), 0);
    int total = 0;
    for (int i = 0; i < 2000; ++i)
        total += RandomUtil::Poisson(3);
    // The spread of this mean is about sqrt(3 / 2000) = 0.04, so the tolerance is nearly four
    // times that.
    EXPECT_NEAR(total / 2000.0, 3, 0.15);
}

} // namespace
