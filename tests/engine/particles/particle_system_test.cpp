/*
 * Plays particle effects, mostly written on the spot as JSON, and checks particle counts,
 * positions and stop reports after a set number of frames. Make writes an effect under a new name
 * and hands it to Load, which spawns an object with it and subscribes to its stop. The stop
 * counter belongs to the fixture, so it sums the stops of every system a test loads that way.
 */
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/particles/particle_system.h"
#include "support/engine_test.h"

namespace {

class ParticleTest : public EngineTest {
protected:
    /// A system at the origin with one emitter, whose particles last a second.
    Ref<ParticleSystem> Make(std::string_view emitter, std::string_view effect = "") {
        // A fresh number for each call keeps one system's effect file from being overwritten by
        // the next.
        const std::string name = fmt::format("test{}", ++m_effectCount);
        // The effect text lands in front of "emitters", so it must end with a comma unless it is
        // empty. The emitter text comes last and needs none.
        WriteAsset("particles/" + name + ".json",
                   fmt::format(R"({{ {} "emitters": [{{ "life": 1, "size": 0.2, {} }}] }})", effect, emitter));
        return Load(name);
    }

    Ref<ParticleSystem> Load(std::string_view name) {
        const auto system =
            Spawn(fmt::format(R"({{ "name": "Effect", "particles": "{}" }})", name))->GetComponent<ParticleSystem>();
        system->OnStopped.Add(this, [this] { ++m_stops; });
        return system;
    }

    int m_effectCount = 0;
    int m_stops = 0;
};

TEST_F(ParticleTest, EmitsWhatItsScheduleSays) {
    // Particles live a second, so none dies within the half second and the counts are pure
    // emission. Three bursts of 2 fall at 0, 0.2 and 0.4; a loop of 0.2 seconds restarts at the
    // same times and gives 3 * 3 = 9. A rate of 21 gives 10.5, which counts as 10, or 5.25 within
    // a duration of 0.25, which counts as 5.
    const struct {
        const char* emitter;
        const char* effect;
        int afterHalfASecond;
    } cases[] = {
        {R"("burst": 5)", "", 5},
        {R"("burst": 2, "cycles": 10, "interval": 0.2)", "", 6},
        {R"("burst": 2, "at": 0.6)", "", 0},
        {R"("burst": 3)", R"("loop": true, "duration": 0.2,)", 9},
        {R"("rate": 21)", R"("loop": true,)", 10},
        {R"("rate": 21)", R"("duration": 0.25,)", 5},
        {R"("perMetre": 1.5)", R"("loop": true,)", 4},
        {R"("burst": 100, "max": 7)", "", 7},
    };
    for (const auto& [emitter, effect, expected] : cases) {
        const auto system = Make(emitter, effect);
        system->Play();
        for (int frame = 0; frame < 30; ++frame) {
            // The last position is 2.9 along x, so 1.5 particles a metre make 4.35, of which 4
            // exist. The other emitters don't depend on this movement.
            system->Owner().SetPosition({0.1f * frame, 0, 0});
            RunFrames();
        }
        EXPECT_EQ(system->ParticleCount(), expected) << emitter << effect;
    }
}

TEST_F(ParticleTest, ReportsItsStopOnceAfterTheLastParticleButNotWhenDeactivated) {
    const auto system = Make(R"("rate": 30)", R"("loop": true,)");
    system->Play();
    RunSeconds(2);
    system->Stop();
    // Shorter than the one second a particle lives, so those emitted just before the stop still
    // keep the system playing.
    RunSeconds(0.8);
    EXPECT_TRUE(system->IsPlaying());
    EXPECT_EQ(m_stops, 0);
    RunSeconds(2);
    EXPECT_FALSE(system->IsPlaying());
    EXPECT_EQ(m_stops, 1);

    system->Play();
    RunSeconds(0.5);
    // Deactivating drops the particles at once and must not count as a stop, hence the unchanged 1
    // below.
    system->Owner().SetActive(false);
    RunFrames(2);
    EXPECT_EQ(system->ParticleCount(), 0);
    EXPECT_EQ(m_stops, 1);
}

TEST_F(ParticleTest, CanBePlayedAgainFromItsOwnStop) {
    const auto system = Make(R"("burst": 1)");
    // Runs in addition to the counting handler from Load. Switching the object off and on inside
    // the report must neither raise another stop nor block the new Play.
    system->OnStopped.Add(this, [system] {
        system->Owner().SetActive(false);
        system->Owner().SetActive(true);
        system->Play();
    });
    system->Play();
    // Each round lasts about a second, so three have ended and the fourth particle is halfway
    // through its life.
    RunSeconds(3.5);
    EXPECT_EQ(m_stops, 3);
    EXPECT_EQ(system->ParticleCount(), 1);
}

TEST_F(ParticleTest, PlayAndStopReachTheSystemsBelow) {
    const auto parent = Make(R"("burst": 1)");
    const auto child = Make(R"("burst": 2)");
    // Only the parent is played and stopped from here on; the child's burst of 2 tells its
    // particles from the parent's.
    child->Owner().SetParent(parent->Owner());
    parent->Play();
    RunFrames();
    EXPECT_EQ(child->ParticleCount(), 2);
    parent->Stop(ParticleStop::StopEmittingAndClear);
    EXPECT_FALSE(child->IsPlaying());
}

TEST_F(ParticleTest, CodeCanEmitReadAndWriteInOneFrame) {
    const auto system = Make(R"("max": 2)");
    // Emit works without Play, and the particles can be read before a frame has run. The third
    // call fails because "max" is 2.
    EXPECT_TRUE(system->Emit({.position = Vec3(1, 2, 3), .payload = 5}));
    EXPECT_TRUE(system->Emit({.payload = 7}));
    EXPECT_FALSE(system->Emit());
    EXPECT_EQ(system->Particles()[0].position, Vec3(1, 2, 3));
    // Less than one frame, so this particle dies in the next one and the other moves down to index
    // 0. Indices therefore don't identify a particle across frames; the payload does.
    system->Particles()[0].remainingLifetime = 0.01f;
    system->Particles()[1].position = {4, 0, 0};
    RunFrames();
    ASSERT_EQ(system->ParticleCount(), 1);
    EXPECT_EQ(system->Particles()[0].payload, 7u);
    EXPECT_EQ(system->Particles()[0].position, Vec3(4, 0, 0));
}

TEST_F(ParticleTest, ChangedSettingsHoldForThatSystemAlone) {
    const auto changed = Make(R"("burst": 1, "interval": 0.2, "speed": 1)");
    // Copied before the setters run. Both come from the same effect, so a setter that wrote to the
    // effect itself would show in the copy.
    const auto copy = Instantiate(changed);
    changed->SetBurstCycles(3);
    changed->SetBurstCount(2);
    changed->SetSimulationSpeed(2);
    changed->SetStartSpeed(9, 9);
    changed->SetSpeedLimit(6);
    changed->SetStartColor(Color::Black());
    changed->Play();
    copy->Play();
    // At double speed this is 0.6 seconds of simulation, enough for bursts at 0, 0.2 and 0.4: 3 *
    // 2 = 6 particles. The start speed of 9 is held at the limit of 6.
    RunSeconds(0.3);
    ASSERT_EQ(changed->ParticleCount(), 6);
    EXPECT_NEAR(glm::length(changed->Particles()[0].velocity), 6, 1e-3);
    EXPECT_EQ(changed->Particles()[0].color, Color::Black());
    ASSERT_EQ(copy->ParticleCount(), 1);
    EXPECT_NEAR(glm::length(copy->Particles()[0].velocity), 1, 1e-3);
}

TEST_F(ParticleTest, TheObjectAimsAndScalesAWorldEffectAndCarriesALocalOne) {
    const char* forward = R"("burst": 1, "from": "Cone", "direction": [0, 0, 1], "speed": 2)";
    const auto world = Make(forward);
    const auto local = Make(forward, R"("local": true,)");
    for (const auto& system : {world, local}) {
        system->Owner().SetEulerAngles({0, 90, 0});
        system->Owner().SetLocalScale(3);
        system->Play();
    }
    // One frame to be born and 30 to age: 0.5 seconds * speed 2 * scale 3 = 3 units, turned from
    // +z to +x by the yaw of 90 degrees.
    RunFrames(31);
    // No frame runs after this move, so the local bounds have to follow the object at once while
    // the world ones stay behind.
    for (const auto& system : {world, local})
        system->Owner().SetPosition({0, 10, 0});
    EXPECT_LT(glm::distance(world->WorldBounds().center, {3, 0, 0}), 0.01f);
    EXPECT_LT(glm::distance(local->WorldBounds().center, {3, 10, 0}), 0.01f);
}

TEST_F(ParticleTest, OnlyUnscaledEffectsRunWhileTheGameIsPaused) {
    const auto scaled = Make(R"("burst": 1)");
    const auto unscaled = Make(R"("burst": 1)", R"("unscaled": true,)");
    scaled->Play();
    unscaled->Play();
    Time::SetScale(0);
    // Longer than the particle's one second, so the unscaled effect ends while the scaled one
    // hasn't aged at all.
    RunSeconds(2);
    EXPECT_TRUE(scaled->IsPlaying());
    EXPECT_FALSE(unscaled->IsPlaying());
}

TEST_F(ParticleTest, EachDropReportsWhereItMetThePlane) {
    const auto system = Make(R"("burst": 6, "speed": 2, "gravity": 30, "bounce": 0, "dieOnHit": true)");
    system->Owner().SetPosition({0, 3, 0});
    // The plane lies at y = 1, two units below the emitter. The reported point must be on the
    // plane itself, not where the particle had got to by the end of the frame.
    system->AddCollisionPlane(Spawn(R"({ "name": "Floor", "position": [0, 1, 0] })"));
    std::vector<float> heights;
    system->OnCollision.Add(this, [&](std::span<const ParticleCollision> hits) {
        for (const ParticleCollision& hit : hits)
            heights.push_back(hit.point.y);
    });
    system->Play();
    RunSeconds(0.6);
    EXPECT_THAT(heights, testing::AllOf(testing::SizeIs(6), testing::Each(testing::FloatNear(1, 1e-4f))));
    // Each drop dies on its first hit, so there are exactly six reports and the system ends by
    // itself.
    EXPECT_EQ(m_stops, 1);
}

TEST_F(ParticleTest, EveryEffectEmitsAndEndsWithoutTouchingTheGamesGenerator) {
    // A copy of the generator, compared at the end: one number drawn from the shared generator by
    // any effect would shift the next one.
    RandomGenerator before = Random::State();
    for (const std::string& name : Assets::List(ParticleEffect::kFolder)) {
        SCOPED_TRACE(name);
        const auto system = Load(name);
        system->Play();
        // These two get a particle by hand, so the wait below doesn't depend on their own
        // emission.
        if (name == "base/money_stream" || name == "zombies/death_splatter")
            system->Emit();
        EXPECT_TRUE(RunUntil(
            [&] {
                // Keeps the object moving so that effects that emit by distance get their
                // particles too.
                system->Owner().SetPosition(system->Position() + Vec3(0.1f, 0, 0));
                return system->ParticleCount() > 0;
            },
            1));
        // A looping effect wouldn't end by itself, and the wait below would time out.
        if (system->Effect()->loop)
            system->Stop();
        EXPECT_TRUE(RunUntil([&] { return !system->IsPlaying(); }, 15));
    }
    EXPECT_EQ(Random::Shared().Next(), before.Next());
}

} // namespace
