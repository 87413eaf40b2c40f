/*
 * Drives rigid bodies, joints and the character mover through whole scenes and checks where things
 * end up. Crowd tests spawn rows of walkers and set their velocity anew before each step, so they
 * keep pressing against whatever stops them. ContactLog gathers the contacts of one object for the
 * tests that need them. The mover tests build on the same fixture and move their hero by hand
 * after each frame or step.
 */
#include "engine/physics/character_mover.h"
#include "engine/physics/physics_fixture.h"

#include <LinearMath/btAlignedAllocator.h>

namespace {

// Stores copies, in order of arrival, so a test can read the contacts after the steps are over.
struct ContactLog : Component {
    void OnContactBegin(const Contact& contact) override { contacts.push_back(contact); }

    std::vector<Contact> contacts;
};

class RigidbodyTest : public PhysicsFixture {
protected:
    std::vector<Ref<Rigidbody>> SpawnCrowd(int count = 60) {
        std::vector<Ref<Rigidbody>> crowd;
        for (int i = 0; i < count; ++i) {
            const int row = i / 16;
            // Rows of 16, one unit apart. The shift of 0.01 per walker keeps the rows from lining
            // up: number 17 stands at x = 1 - 8 + 0.17 = -6.83, z = -2.
            crowd.push_back(SpawnWalker({float(i % 16) - 8 + 0.01f * float(i), 0, -1 - float(row)}));
        }
        return crowd;
    }
    void Press(const std::vector<Ref<Rigidbody>>& crowd, Vec3 goal, int steps) {
        for (int i = 0; i < steps; ++i) {
            for (const auto& body : crowd) {
                // Set again before every step, because collisions change the velocity and the
                // goal's direction shifts as the body moves.
                body->SetVelocity(Math::Normalized(goal - body->Position()) * 5.0f);
                body->Owner().LookAt(goal);
            }
            RunSteps();
        }
    }
};

TEST_F(RigidbodyTest, AWalkerIsDrawnSmoothlyAndLosesNoGroundByBeingTurned) {
    const auto walker = SpawnWalker(Vec3(0));
    // The upward 5 must have no effect on a walker locked to the plane.
    walker->SetVelocity({3, 5, 0});
    RunFrames(3);
    for (int frame = 0; frame < 30; ++frame) {
        const Vec3 before = walker->Position();
        walker->Owner().Rotate({0, 3, 0});
        RunFrames();
        // Checked per drawn frame, not per physics step: 3 units a second at 60 frames a second is
        // 0.05 each time. Turning the object in between must not cost any of it.
        ASSERT_THAT(walker->Position() - before, IsNearPoint(Vec3(0.05f, 0, 0), 1e-3f));
    }
    EXPECT_NEAR(walker->Owner().EulerAngles().y, 90, 0.01f);
}

TEST_F(RigidbodyTest, KinematicLockedAndSleepingBodiesStayPut) {
    const auto kinematic = SpawnWalker({0, 0, 0});
    kinematic->SetKinematic(true);
    kinematic->SetVelocity({5, 0, 0});
    const auto locked = SpawnWalker({5, 0, 0});
    locked->SetLock(BodyLock::All);
    const auto sleeper = SpawnWalker({10, 0, 0});
    // Sleep comes after the velocity, so the body has to stay put despite it.
    sleeper->SetVelocity({5, 0, 0});
    sleeper->Sleep();
    const std::array pushers{SpawnWalker({0, 0, -2}), SpawnWalker({5, 0, -2})};
    for (int i = 0; i < 100; ++i) {
        for (const auto& pusher : pushers)
            pusher->SetVelocity({0, 0, 3});
        RunSteps();
    }
    EXPECT_EQ(kinematic->Position(), Vec3(0));
    EXPECT_THAT(locked->Position(), IsNearPoint(Vec3(5, 0, 0), 1e-4f));
    EXPECT_THAT(sleeper->Position(), IsNearPoint(Vec3(10, 0, 0), 1e-4f));
    // The pushers stop where two spheres of radius 0.4 touch, 0.8 before the bodies at z = 0.
    for (const auto& pusher : pushers)
        EXPECT_NEAR(pusher->Position().z, -0.8f, 0.05f);
}

TEST_F(RigidbodyTest, AFullCrowdStaysApartAndBehindAWallAndGoesTheSameWayEveryTime) {
    const auto play = [&] {
        // Both runs must start from the same state, or their positions couldn't be compared for
        // equality.
        RestartEngine();
        SpawnWall(1);
        auto crowd = SpawnCrowd(300);
        Press(crowd, {0, 0, 5}, 300);
        // Switches off the first ten walkers, each before it's erased from the list, so that
        // bodies leaving a packed crowd are part of the repeated run.
        for (; crowd.size() > 290; crowd.erase(crowd.begin()))
            crowd.front()->Owner().SetActive(false);
        Press(crowd, {0, 0, 5}, 100);
        std::vector<Vec3> positions;
        for (const auto& body : crowd)
            positions.push_back(body->Position());
        return positions;
    };
    const auto first = play();
    float spacing = 0;
    for (const Vec3& position : first) {
        // The wall's face is at z = 1 and a walker's radius is 0.4, which leaves 0.6 for its
        // centre plus 0.05 of give. The goal at z = 5 lies behind the wall, so the pressure never
        // lets up.
        EXPECT_LT(position.z, 0.65f);
        float nearest = Math::kInfinity;
        // Compares addresses to skip the walker itself, whose distance would be 0. Two walkers in
        // the same spot still count as 0 apart.
        for (const Vec3& other : first)
            nearest = &other == &position ? nearest : std::min(nearest, glm::distance(position, other));
        spacing += nearest / float(first.size());
    }
    EXPECT_GT(spacing, 0.68f); // Walkers that only just touch are 0.8 apart.
    EXPECT_EQ(play(), first);
}

TEST_F(RigidbodyTest, BulletAllocatesNothingForASettledCrowd) {
    const auto crowd = SpawnCrowd();
    // Lets Bullet's buffers grow to the size this crowd needs before counting starts.
    Press(crowd, Vec3(0), 400);
    // Static because the lambda below has to become a plain function pointer and so can't capture.
    static int allocations = 0;
    btAlignedAllocSetCustom([](std::size_t size) { return ++allocations, std::malloc(size); }, std::free);
    Press(crowd, Vec3(0), 50);
    // Null brings back Bullet's own functions. The hook holds for the whole process and would
    // otherwise stay in place for later tests.
    btAlignedAllocSetCustom(nullptr, nullptr);
    EXPECT_EQ(allocations, 0);
}

TEST_F(RigidbodyTest, APooledCoinBouncesSleepsAndStartsAfreshEachTime) {
    SpawnFloor();
    const auto coin = Spawn(R"({"layer": "Coin", "Rigidbody": {"mass": 2, "bounciness": 0.4},
                                "BoxCollider": {"size": [0.4, 0.1, 0.4]}})");
    const auto body = coin->GetComponent<Rigidbody>();
    const auto log = coin->AddComponent<ContactLog>();
    // The same coin is used twice, 60 units apart, so that anything left over from the first round
    // would show in the second.
    for (const float x : {0.0f, 60.0f}) {
        coin->SetActive(true);
        coin->SetPosition({x, 1, 0});
        body->SetKinematic(false);
        body->SetDetectCollisions(true);
        body->AddForce({2, 10, 0}, ForceMode::Impulse);
        body->AddTorque({20, 5, 9}, ForceMode::VelocityChange);
        // An impulse is divided by the mass, (2, 10, 0) / 2, and can be read before a step runs.
        // Any speed left from the round before would be added here.
        EXPECT_EQ(body->Velocity(), Vec3(1, 5, 0));
        ASSERT_TRUE(RunUntil([&] { return body->IsSleeping(); }, 6));
        EXPECT_THAT(coin->Position(), IsNearPoint(Vec3(x + 1.5f, 0, 0), 2));
        EXPECT_NEAR(coin->Position().y, 0.12f, 0.1f);
        ASSERT_FALSE(log->contacts.empty());
        EXPECT_EQ(log->contacts[0].other->Owner().Name(), "Floor");
        EXPECT_THAT(log->contacts[0].normal, IsNearPoint(Math::kUp, 0.01f));
        // Empties the log for the next round. The bound makes sure that a contact is reported when
        // it begins, not on every step it lasts.
        EXPECT_LT(std::exchange(log->contacts, {}).size(), 10);
        // The coin is put away as a pool would do it: collisions off, kinematic, one step, then
        // inactive. The start of the loop undoes this.
        body->SetDetectCollisions(false);
        body->SetKinematic(true);
        RunSteps();
        coin->SetActive(false);
    }
}

TEST_F(RigidbodyTest, AContinuousGrenadeCannotSkipThroughAWall) {
    SpawnWall(5.2f);
    const auto grenade = Spawn(R"({"layer": "Projectile", "position": [0, 2, 0], "SphereCollider": {"radius": 0.1},
                                   "Rigidbody": {"continuous": true, "useGravity": false}})");
    const auto log = grenade->AddComponent<ContactLog>();
    // The wall is 0.5 thick and the grenade 0.2 wide. At 50 units a second a step longer than
    // 0.014 seconds covers more than both together, so checking only end positions could miss the
    // wall.
    grenade->GetComponent<Rigidbody>()->SetVelocity({0, 0, 50});
    RunSteps(20);
    EXPECT_LT(grenade->Position().z, 5.2f);
    EXPECT_FALSE(log->contacts.empty());
}

TEST_F(RigidbodyTest, DebrisIsBlownAwayShrinksToNothingAndLosesItsBody) {
    SpawnFloor();
    const auto piece = Spawn(R"({"layer": "Debris", "position": [2, 0.5, 0], "Rigidbody": {},
                                 "BoxCollider": {}, "SphereCollider": {"centre": [0, 1, 0]}})");
    const auto body = piece->GetComponent<Rigidbody>();
    // The blast is level with the piece and beside it, so the push has to run along x alone.
    body->AddExplosionForce(300, {0, 0.5f, 0}, 3);
    EXPECT_THAT(body->Velocity(), IsNearPoint(Vec3(3, 0, 0), 1e-3f));
    // Goes from full size through exactly 0 to a scale of -0.2, with a step at each size.
    for (int i = 10; i >= -2; --i) {
        piece->SetLocalScale(float(i) / 10);
        RunSteps();
    }
    body->DestroyComponent();
    RunSteps();
    const Vec3 rest = piece->Position();
    // Without its body the piece must no longer fall or drift, even though its colliders remain.
    RunSteps(10);
    EXPECT_TRUE(Math::IsFinite(rest));
    EXPECT_EQ(piece->Position(), rest);
}

TEST_F(RigidbodyTest, AScaledRagdollHoldsTogetherAndComesToRest) {
    SpawnFloor();
    const auto doll = Spawn(R"({"layer": "Ragdoll", "position": [0, 3, 0], "Rigidbody": {"isKinematic": true},
        "BoxCollider": {"size": [0.4, 0.6, 0.3], "centre": [0, 0.3, 0]}, "children": [
        {"name": "Thigh", "layer": "Ragdoll", "position": [0.1, 0, 0], "Rigidbody": {"isKinematic": true}, "Joint": {},
         "CapsuleCollider": {"radius": 0.1, "height": 0.5, "centre": [0, -0.25, 0]}, "children": [
            {"name": "Shin", "layer": "Ragdoll", "position": [0, -0.5, 0], "Rigidbody": {"isKinematic": true},
             "Joint": {"minAngles": 0, "maxAngles": [100, 0, 0]},
             "CapsuleCollider": {"radius": 0.1, "height": 0.5, "centre": [0, -0.25, 0]}}]}]})");
    RunSteps();
    // Scaled after a step has run with the joints at their first size, so their anchors have to
    // follow the change.
    doll->SetLocalScale(2);
    const auto bones = doll->GetComponentsInChildren<Rigidbody>();
    for (const auto& bone : bones) {
        bone->SetKinematic(false);
        bone->AddForce({0, 0, 15}, ForceMode::Impulse);
        bone->AddTorque({1, 2, -1}, ForceMode::Impulse);
    }
    ASSERT_TRUE(RunUntil([&] { return bones[0]->IsSleeping(); }, 10));
    EXPECT_GT(doll->Position().z, 5);
    EXPECT_NEAR(doll->Position().y, 0.4f, 0.4f);
    // Local positions don't include the scale of 2, so the bones must still be at the offsets
    // given in the JSON.
    EXPECT_THAT(doll->Find("Thigh")->LocalPosition(), IsNearPoint(Vec3(0.1f, 0, 0), 0.02f));
    EXPECT_THAT(doll->Find("Thigh/Shin")->LocalPosition(), IsNearPoint(Vec3(0, -0.5f, 0), 0.02f));
}

TEST_F(RigidbodyTest, AJointBendsOnlyWithinItsAngles) {
    // Pushes the joint both ways. The parent is kinematic and the child has no gravity, so only
    // this torque moves it until it rests at a limit.
    for (const auto [push, expected] : {std::pair(1.0f, 60.0f), std::pair(-1.0f, -10.0f)}) {
        const auto knee = Spawn(R"({"layer": "Ragdoll", "Rigidbody": {"isKinematic": true}, "SphereCollider": {},
            "children": [{"layer": "Ragdoll", "Rigidbody": {"useGravity": false}, "SphereCollider": {},
                          "Joint": {"minAngles": [-10, 0, 0], "maxAngles": [60, 0, 0]}}]})")
                              ->Child(0);
        for (int i = 0; i < 100; ++i) {
            knee->GetComponent<Rigidbody>()->AddTorque({push, 0, 0});
            RunSteps();
        }
        // Angles may be read as 350 instead of -10; DeltaAngle brings both to -10.
        EXPECT_NEAR(Math::DeltaAngle(0, knee->LocalEulerAngles().x), expected, 2);
    }
}

class CharacterMoverTest : public RigidbodyTest {
protected:
    void Walk(Vec3 velocity, int frames) {
        for (int i = 0; i < frames; ++i) {
            RunFrames();
            // Runs after the frame so that Delta is that frame's time. The small downward speed
            // keeps the hero pressed to the floor, which IsGrounded needs to find it.
            hero->Move((velocity - Math::kUp * 0.2f) * Time::Delta());
        }
    }

    Ref<CharacterMover> hero =
        Spawn(R"({"layer": "Player", "CharacterMover": {"centre": [0, 1, 0]}})")->GetComponent<CharacterMover>();
};

TEST_F(CharacterMoverTest, SlidesAlongWallsAndTheirSeamsAndStopsInACorner) {
    // There is no floor yet, so the hero can't be grounded.
    Walk(Vec3(0), 1);
    EXPECT_FALSE(hero->IsGrounded());
    SpawnFloor();
    // The two walls meet at x = 3, in the middle of the hero's way, and the seam must not catch
    // it. The third wall is turned so that its face is at x = 8.
    SpawnWall(2)->SetPosition({-17, 0, 2});
    SpawnWall(2)->SetPosition({23, 0, 2});
    SpawnWall(0)->SetPositionAndRotation({8, 0, 0}, Math::Euler(0, 90, 0));
    Walk({6, 0, 6}, 60);
    EXPECT_TRUE(hero->IsGrounded());
    // One second at 6 along x; along z it's held 0.5 before the wall at 2. The velocity keeps only
    // the part along the wall.
    EXPECT_THAT(hero->Position(), IsNearPoint(Vec3(6, 0, 1.5f), 0.02f));
    EXPECT_THAT(hero->Velocity(), IsNearPoint(Vec3(6, 0, 0), 0.02f));
    // Ten units a frame on each axis, far more than a wall's thickness, must still end in the
    // corner.
    Walk({600, 0, 600}, 5);
    EXPECT_THAT(hero->Position(), IsNearPoint(Vec3(7.5f, 0, 1.5f), 0.01f));
    // Ten frames at 6 a second take it one unit back on both axes, so it isn't stuck there.
    Walk({-6, 0, -6}, 10);
    EXPECT_THAT(hero->Position(), IsNearPoint(Vec3(6.5f, 0, 0.5f), 0.01f));
}

TEST_F(CharacterMoverTest, HoldsItsGroundInACrowd) {
    SpawnFloor();
    const auto crowd = SpawnCrowd();
    hero->Owner().SetPosition({0, 0, 2});
    for (int i = 0; i < 200; ++i) {
        // The goal is the hero's own position, so the whole crowd closes in on it while it only
        // moves down a little.
        Press(crowd, hero->Position(), 1);
        hero->Move({0, -0.01f, 0});
    }
    EXPECT_THAT(hero->Position(), IsNearPoint(Vec3(0, 0, 2), 0.01f));
    for (const auto& body : crowd)
        EXPECT_GT(glm::distance(body->Position(), hero->Position()), 0.75f);
}

} // namespace
