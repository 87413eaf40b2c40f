#include "core/pools/master_pool.h"

#include "core/components/rotate.h"
#include "core/pools/master_pool_reference.h"
#include "support/game_test.h"

#include <unordered_set>

namespace {

class MasterPoolTest : public GameTest {
protected:
    MasterPoolTest() {
        for (const char* name : {"spark", "plain", "bar"})
            WriteAsset(fmt::format("templates/{}.json", name), R"({"Rotate": {}})");
        spark = Assets::Template("spark");
    }

    Ref<Object> Take() { return MasterPool::SpawnObject(spark, {}); }
    static std::size_t Queued(const Ref<Object>& source) { return MasterPool::GetAllObjectsInPool(source).size(); }

    Ref<Object> spark;
};

TEST_F(MasterPoolTest, AGrowingPoolNeverHandsOutAnInstanceTwice) {
    MasterPool::RegisterObject(spark, false, 2);
    MasterPool::RegisterObject(spark, true, 9);
    EXPECT_EQ(Queued(spark), 2u);
    const Ref<Object> first = Take(), second = Take(), third = Take();
    EXPECT_TRUE(third->IsActive());
    EXPECT_NE(third, first);

    MasterPool::ReturnObject(spark, second, false);
    EXPECT_TRUE(second->IsActive());
    MasterPool::ReturnObject(spark, second);
    EXPECT_FALSE(second->IsActive());
    EXPECT_EQ(Take(), second);
    EXPECT_NE(Take(), second);
}

TEST_F(MasterPoolTest, ACircularPoolCyclesThroughAFixedSet) {
    MasterPool::RegisterObject(spark->GetComponent<Rotate>(), true, 2);
    const Ref<Object> first = Take(), second = Take();
    MasterPool::ReturnObject(spark, second);
    EXPECT_EQ(Queued(spark), 2u);
    EXPECT_EQ(MasterPool::SpawnObject<Rotate>(spark, {1, 2, 3}), first->GetComponent<Rotate>());
    EXPECT_EQ(first->Position(), Vec3(1, 2, 3));

    second->Destroy();
    RunFrames();
    EXPECT_TRUE(Take()->IsActive());
    EXPECT_EQ(Queued(spark), 2u);

    MasterPool::DestroyPool(spark, true);
    EXPECT_THROW(Take(), std::out_of_range);
}

TEST_F(MasterPoolTest, StrangersAndLateComersAreLeftAlone) {
    MasterPool::RegisterObject(spark, false, 2);
    const Ref<Object> stranger = Instantiate(spark);
    MasterPool::ReturnObject(spark, stranger);
    EXPECT_TRUE(stranger->IsActive());
    EXPECT_EQ(TakeWarnings().size(), 1u);

    const Ref<Object> out = Take(), idle = MasterPool::GetAllObjectsInPool(spark).at(0);
    MasterPool::DestroyPool(spark);
    MasterPool::ReturnObject(spark, out);
    EXPECT_TRUE(out->IsActive());
    EXPECT_TRUE(idle->IsDestroyed());
    EXPECT_THROW(Take(), std::out_of_range);
}

TEST_F(MasterPoolTest, TheSceneFillsTheSharedPools) {
    constexpr std::string_view kPools = R"({"MasterPoolReference": {"m_zombieTemplates": ["@spark"],
        "m_zombieTemplateFallbacks": [null, "@plain"], "BarricadeHealthBar": "@bar"}})";
    Spawn(kPools);
    EXPECT_EQ(Queued(spark), 200u);
    EXPECT_FALSE(MasterPool::HasPool(Assets::Template("plain")));
    std::unordered_set<Ref<Object>> bars;
    for (int i = 0; i < 20; ++i)
        bars.insert(MasterPool::SpawnObject(Assets::Template("bar"), {}));
    EXPECT_EQ(bars.size(), 20u);

    MasterPoolReference::InFallbackMode = true;
    Spawn(kPools);
    EXPECT_EQ(Queued(Assets::Template("plain")), 30u);
}

} // namespace
