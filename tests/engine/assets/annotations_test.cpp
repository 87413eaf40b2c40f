/*
 * Checks attributes attached to enumerators, fields and component classes. They are declared
 * through macros and Describe, and read back through the type registry, strict loading and the
 * enum helper.
 */
#include "engine/assets/annotations.h"

#include "support/engine_test.h"

namespace {

enum class Mood { Calm, Angry };
struct Caption {
    std::string text;
};
ANNOTATE_ENUMERATOR(Mood::Angry, 3);
ANNOTATE_ENUMERATOR(Mood::Angry, Caption{"first"});
ANNOTATE_ENUMERATOR(Mood::Angry, Caption{"second"});

class AnnotatedFields : public Component {
    void Describe(Fields& fields) override {
        fields.Optional("pitch", m_pitch);
        // Applies to the field described just before it, so the order of these calls matters.
        fields.Annotate(MinMaxAttribute(0.5f, 2));
        fields.Optional("layer", m_layer);
        fields.Annotate(LayerAttribute());
    }

    Vec2 m_pitch{1, 1};
    int m_layer = 0;
};
class OrderedLeader : public Component {};
class OrderedFollower : public Component {};
class OrderedScout : public Component {};

REGISTER_COMPONENT(AnnotatedFields);
// Names a class that is registered further down, so its order can't be worked out at this point.
REGISTER_COMPONENT(OrderedScout, ExecuteBeforeAttribute{typeid(OrderedFollower), 25});
REGISTER_COMPONENT(OrderedFollower, ExecuteAfterAttribute{typeid(OrderedLeader)});
REGISTER_COMPONENT(OrderedLeader, ExecutionOrderAttribute{-100});

class Annotations : public EngineTest {};

TEST_F(Annotations, OrderValuesCountFromClassesThatRegisterLater) {
    // The leader has -100, following it adds 10, and the scout goes 25 before the follower: -90 -
    // 25 = -115.
    EXPECT_EQ(TypeRegistry::Find(typeid(OrderedFollower))->order.Value(), -90);
    EXPECT_EQ(TypeRegistry::Find(typeid(OrderedScout))->order.Value(), -115);
}

TEST_F(Annotations, StrictLoadingChecksRangesAndLayers) {
    EXPECT_NO_THROW(Spawn(R"({"AnnotatedFields": {"pitch": [0.5, 2], "layer": 31}})"));
    // Both numbers of [2, 1] are within range, but the lower bound comes second, which is refused
    // too.
    for (const char* field : {R"("pitch": [0.4, 1])", R"("pitch": [1, 3])", R"("pitch": [2, 1])", R"("layer": 32)"})
        EXPECT_THROW(Spawn(fmt::format(R"({{"AnnotatedFields": {{{}}}}})", field)), AssetError) << field;
}

TEST_F(Annotations, AnEnumeratorGivesItsFirstOfAKind) {
    EXPECT_EQ(EnumHelper::GetAttributeOfType<Caption>(Mood::Angry)->text, "first");
    EXPECT_EQ(EnumHelper::GetAttributeOfType<Caption>(Mood::Calm), nullptr);
}

} // namespace
