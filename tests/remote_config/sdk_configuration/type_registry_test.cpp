/*
 * Checks that registered classes can be looked up by a base class, by a template that their bases
 * are instances of, and by an attached mark. Results are compared as ordered lists.
 */
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"

namespace Dasko::Sdk {
namespace {

using testing::ElementsAre;

struct Rank {
    int Value;
};

template <class T>
struct ISupplier {
    virtual ~ISupplier() = default;
    virtual T Supply() = 0;
};
struct Counter : ISupplier<int> {
    int Supply() override { return 1; }
};
struct FastCounter : Counter {};
struct Scale : ISupplier<float> {
    float Supply() override { return 1; }
};

TEST(SdkTypeRegistry, AClassIsFoundByATemplateOfItsBasesAndByTheirMarks) {
    // FastCounter is registered before its base Counter, and only Counter is given the Rank. The
    // lookup by Rank must still return both, so a mark has to be inherited whatever the order of
    // registration. The lists follow that order too: fast, Scale, counter.
    ReflectionUtility::Register<FastCounter, Counter, ISupplier<int>>();
    ReflectionUtility::Register<Scale, ISupplier<float>>();
    ReflectionUtility::Register<Counter, ISupplier<int>>({Rank{2}});
    const ClassInfo* fast = &ReflectionUtility::TypeOf<FastCounter>();
    const ClassInfo* counter = &ReflectionUtility::TypeOf<Counter>();

    EXPECT_THAT(ReflectionUtility::GetImplementingTypes<ISupplier>(),
                ElementsAre(fast, &ReflectionUtility::TypeOf<Scale>(), counter));
    EXPECT_THAT(ReflectionUtility::GetImplementingTypes<ISupplier<int>>(), ElementsAre(fast, counter));
    ASSERT_THAT(ReflectionUtility::GetTypesWithAttribute<Rank>(), ElementsAre(fast, counter));
    EXPECT_EQ(fast->FindMark<Rank>()->Value, 2);
}

} // namespace
} // namespace Dasko::Sdk
