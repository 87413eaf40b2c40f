/*
 * Times the shared crowd through the engine's objects, components and frame. The engine must be
 * running with an active scene before the room and walkers are created; each frame then steers
 * every walker and lets the engine advance. Untimed frames pack the crowd before measuring.
 */
#include "crowd_layout.h"

#include "engine/base/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigidbody.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"

#include <benchmark/benchmark.h>

namespace {

using namespace CrowdLayout;

// Radius, start position and zero friction match the plain Bullet benchmark, so that the two times
// can be compared.
Ref<Rigidbody> SpawnWalker(int index) {
    const Ref<Object> walker = Object::Create("Walker");
    walker->SetLayer(Layers::Index("Zombie"));
    walker->SetPosition({StartX(index), 0, StartZ(index)});
    walker->AddComponent<SphereCollider>()->SetRadius(kRadius);
    return walker->AddComponent<Rigidbody>([](Rigidbody& body) {
        body.SetLock(BodyLock::Plane);
        body.SetFriction(0);
    });
}

/// A whole frame of one physics step, with the crowd steered and turned through its objects and standing in a trigger.
void EngineCrowd(benchmark::State& state) {
    // The link resolves to the running executable, so the assets are found beside it whatever the
    // working directory.
    Engine engine({.assetFolders = {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets"}});
    Scenes::SetActive(Scenes::CreateEmpty("Bench"));

    const Ref<Object> room = Object::Create("Room");
    room->SetLayer(Layers::Index("Room"));
    room->SetLocalScale(100);
    // A trigger reports overlaps without pushing, so the walkers can stand inside the box.
    room->AddComponent<BoxCollider>()->SetTrigger(true);
    std::vector<Ref<Rigidbody>> bodies;
    bodies.reserve(state.range(0));
    for (int i = 0; i < state.range(0); ++i)
        bodies.push_back(SpawnWalker(i));

    const auto frame = [&] {
        for (const auto& body : bodies) {
            const Vec3 heading = Math::Normalized(-body->Position());
            body->SetVelocity(heading * kSpeed);
            body->Owner().SetForward(heading);
        }
        engine.Frame(Time::kPhysicsStep);
    };
    for (int i = 0; i < kSettleSteps; ++i)
        frame();
    for (auto _ : state)
        frame();
}

BENCHMARK(EngineCrowd)->Arg(300)->Unit(benchmark::kMicrosecond);

} // namespace
