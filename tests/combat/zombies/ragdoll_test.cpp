#include "combat/zombies/ragdoll.h"

#include "combat/zombies/ragdoll_manager.h"
#include "core/pools/master_pool.h"
#include "economy/pickups/coin_object.h"
#include "engine/physics/rigidbody.h"
#include "support/crowd_test.h"
#include "world/worlds/world_manager.h"

using enum EZombieType;
using enum Ragdoll::RagdollMaterial;

namespace {

class Ragdolls : public CrowdTest {
protected:
    static Ref<Ragdoll> Drop(EZombieType type, Vec3 position, Ragdoll::RagdollMaterial material = DEFAULT) {
        const ZombiePtr zombie = AddStanding(type, position);
        Kill(zombie);
        return Ragdoll::Spawn(*zombie, material);
    }
    static std::size_t Lying() { return Shortcuts::Get<RagdollManager>()->EnabledRagdolls().size(); }
};

TEST_F(Ragdolls, EveryBodyIsThrownFallsAndComesToRestOnTheFloor) {
    std::vector<Ref<Ragdoll>> ragdolls;
    for (const EZombieType type : EnumValues<EZombieType>()) {
        ragdolls.push_back(Drop(type, {40 + 8 * static_cast<int>(type), 0, 40}));
        ragdolls.back()->ApplyImpulse({0, 0, 7});
        ragdolls.back()->ApplyImpulse({0, 0, 8});
    }
    RunSeconds(6);
    for (const auto& ragdoll : ragdolls) {
        const Ref<Object> head = ragdoll->Owner().FindDescendant("Head");
        const float size = ragdoll->Owner().LocalScale().y;
        EXPECT_THAT(head->Position().y / size, testing::FloatNear(0.3f, 0.3f)) << ragdoll->Position().x;
        EXPECT_THAT(head->Position().z, testing::FloatNear(44.5f, 3.5f));
        EXPECT_TRUE(ragdoll->GetComponentInChildren<Rigidbody>()->IsSleeping()) << ragdoll->Position().x;
    }
}

TEST_F(Ragdolls, TheBurntDissolveAtOnceAndTheOldestMakeRoom) {
    Drop(NORMAL, {0, 0, 20}, FIRE);
    RunSeconds(1.4);
    EXPECT_EQ(Lying(), 1);
    RunSeconds(0.2);
    EXPECT_EQ(Lying(), 0);

    std::vector<Ref<Ragdoll>> ragdolls;
    for (int i = 0; i < 20; ++i)
        ragdolls.push_back(Drop(NORMAL, {i, 0, 20}));
    RunSeconds(1.1);
    EXPECT_THAT(Shortcuts::Get<RagdollManager>()->EnabledRagdolls(),
                testing::ElementsAreArray(std::span(ragdolls).subspan(2)));
    RunSeconds(10);
    EXPECT_EQ(Lying(), 0);
}

TEST_F(Ragdolls, ANewWorldReturnsOnlyTheRagdollsAndCoinsInUse) {
    Drop(NORMAL, {0, 0, 20}, LIGHTNING);
    RunSeconds(1);
    const std::size_t pooled = MasterPool::GetAllObjectsInPool(Pools().ZombieRagdoll).size();
    Drop(NORMAL, {0, 0, 30});
    RunSeconds(0.3);
    ASSERT_FALSE(InPlay<CoinObject>().empty());

    const Ref<WorldManager> worlds = Shortcuts::Get<WorldManager>();
    worlds->SwitchToNewWorld(worlds->CurrentWorldDefinition());
    EXPECT_EQ(Lying() + InPlay<CoinObject>().size(), 0);
    EXPECT_EQ(MasterPool::GetAllObjectsInPool(Pools().ZombieRagdoll).size(), pooled);
}

} // namespace
