/*
 * Checks ray, sphere and box casts and overlap queries against single shapes, against several
 * walkers with a small buffer, and right after objects were changed. The expected distances are
 * worked out from the colliders' sizes and from the start of the cast.
 */
#include "engine/physics/physics_fixture.h"

namespace {

using QueryTest = PhysicsFixture;

TEST_F(QueryTest, EveryCastMeetsEveryShapeAtItsSurface) {
    // The second value is how far the shape reaches from its centre towards the caster. The sphere
    // takes the largest scale, 1 * 2; the turned box shows its edge at the root of 2; a capsule's
    // height includes its caps, so 6 along z gives 3.
    const std::pair<std::string, float> targets[] = {
        {R"({"SphereCollider": {"radius": 1}, "scale": [1, 2, 1]})", 2},
        {R"({"BoxCollider": {"size": [1, 1, 3]}})", 1.5f},
        {R"({"BoxCollider": {"size": 2}, "rotation": 45})", std::sqrt(2.0f)},
        {R"({"CapsuleCollider": {"radius": 0.5, "height": 6, "centre": [0, 2, 0]}})", 0.5f},
        {R"({"CapsuleCollider": {"radius": 0.5, "height": 6, "axis": "Z"}})", 3},
    };
    for (const auto& [json, reach] : targets) {
        SCOPED_TRACE(json);
        const auto target = SpawnAt({0, 0, 10}, json);
        // The direction has length 5 and the range is infinite; neither may disturb the hit point.
        const auto ray = Physics::Raycast(Vec3(0), {0, 0, 5}, Math::kInfinity);
        ASSERT_TRUE(ray);
        EXPECT_THAT(ray->point, IsNearPoint(Vec3(0, 0, 10 - reach), 1e-3f));
        // Not -1, because an edge turned by 45 degrees may report a normal with z near -0.707.
        EXPECT_LT(ray->normal.z, -0.7f);

        std::array<CastHit, 1> hits;
        ASSERT_EQ(Physics::SphereCast(Vec3(0), 0.3f, Math::kForward, 20, hits), 1);
        EXPECT_NEAR(hits[0].distance, 9.7f - reach, 1e-3f);
        // Sizes are half extents. The yaw of 90 degrees turns the 0.2 side forward, so the box
        // travels 10 - 0.2 - reach.
        ASSERT_EQ(Physics::BoxCast(Vec3(0), {0.2f, 5, 1}, Math::Euler(0, 90, 0), Math::kForward, 20, hits), 1);
        EXPECT_NEAR(hits[0].distance, 9.8f - reach, 1e-3f);

        EXPECT_FALSE(Physics::Linecast(Vec3(0), {0, 0, 9.99f - reach}));
        // Just outside the widest target, the sphere of radius 2.
        EXPECT_FALSE(Physics::Linecast({2.01f, 0, 0}, {2.01f, 0, 20}));
        target->Destroy();
    }
}

TEST_F(QueryTest, BuffersKeepTheNearestAndOnlyShapesReportTheirStart) {
    const std::array walkers{SpawnWalker({0, 0, 6}), SpawnWalker({0, 0, -0.1f}), SpawnWalker({0, 0, 3})};
    const auto owner = [&](int index) { return walkers[index]->GetComponent<Collider>(); };
    std::array<CastHit, 2> hits;
    // Three walkers are in the way but only two fit: number 1 overlaps the start and has distance
    // 0, number 2 comes next, and number 0 at z = 6 is dropped.
    ASSERT_EQ(Physics::SphereCast(Math::kUp, 0.1f, Math::kForward, 10, hits), 2);
    EXPECT_EQ(hits[0].collider, owner(1));
    EXPECT_EQ(hits[0].distance, 0);
    EXPECT_EQ(hits[1].collider, owner(2));

    // The ray starts inside number 1 and leaves it out, so the same buffer now holds 2 and 0.
    ASSERT_EQ(Physics::RaycastAll(Math::kUp, Math::kForward, 10, hits), 2);
    EXPECT_EQ(hits[0].collider, owner(2));

    std::array<Ref<Collider>, 2> found;
    ASSERT_EQ(Physics::OverlapSphere({0, 1, 4}, 10, found), 2);
    EXPECT_THAT(found, testing::ElementsAre(owner(2), owner(0)));
    // Turned, the box covers z from -4 to 4 and meets numbers 1 and 2; unturned it covers -1 to 1
    // and meets only number 1.
    EXPECT_EQ(Physics::OverlapBox({0, 1, 0}, {4, 1, 1}, Math::Euler(0, 90, 0), found), 2);
    EXPECT_EQ(Physics::OverlapBox({0, 1, 0}, {4, 1, 1}, {}, found), 1);
}

TEST_F(QueryTest, ChangesAreSeenWithoutAStep) {
    const auto walker = SpawnWalker({0, 0, 5});
    // The only steps in this test: every change below has to reach the next query without one.
    RunSteps(2);
    const auto isSeen = [](Triggers triggers = Triggers::Include) {
        return Physics::Linecast(Math::kUp, {0, 1, 10}, LayerMask::Named({"Zombie"}), triggers).has_value();
    };
    EXPECT_TRUE(isSeen());
    walker->Owner().SetPosition({3, 0, 5});
    EXPECT_FALSE(isSeen());
    // Put back before the next change, so that each miss has a single cause.
    walker->Owner().SetPosition({0, 0, 5});
    EXPECT_TRUE(isSeen());
    walker->Owner().SetActive(false);
    EXPECT_FALSE(isSeen());
    walker->Owner().SetActive(true);
    walker->GetComponent<Collider>()->SetTrigger(true);
    EXPECT_TRUE(isSeen());
    EXPECT_FALSE(isSeen(Triggers::Ignore));
    walker->Owner().SetLayer(Layers::Index("Player"));
    EXPECT_FALSE(isSeen());
}

} // namespace
