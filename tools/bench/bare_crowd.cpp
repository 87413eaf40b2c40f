/*
 * Times one step of a crowd of spheres in plain Bullet. The bodies start on the shared layout, are
 * steered toward the origin before each step, and settle in untimed steps first.
 */
#include "crowd_layout.h"

#include <benchmark/benchmark.h>
#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

namespace {

using namespace CrowdLayout;

/// Bullet alone, with its default settings, stepping the crowd once: the yardstick for the game's frame.
void BareCrowd(benchmark::State& state) {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btSphereShape sphere(kRadius);
    std::vector<std::unique_ptr<btRigidBody>> bodies;
    // Declared last so that it is destroyed first, while the bodies and solver it points to still
    // exist.
    btDiscreteDynamicsWorld world(&dispatcher, &broadphase, &solver, &configuration);

    for (int i = 0; i < state.range(0); ++i) {
        btRigidBody& body = *bodies.emplace_back(std::make_unique<btRigidBody>(1, nullptr, &sphere));
        body.getWorldTransform().setOrigin({StartX(i), 0, StartZ(i)});
        body.setLinearFactor({1, 0, 1});
        body.setAngularFactor(0);
        body.setFriction(0);
        // Packed bodies barely move and would otherwise fall asleep, making later steps cheaper.
        body.setActivationState(DISABLE_DEACTIVATION);
        world.addRigidBody(&body);
    }

    const auto step = [&] {
        for (const auto& body : bodies)
            body->setLinearVelocity((-body->getWorldTransform().getOrigin()).safeNormalize() * kSpeed);
        // Zero substeps makes Bullet take a single step of exactly the given length.
        world.stepSimulation(kStepSeconds, 0);
    };
    for (int i = 0; i < kSettleSteps; ++i)
        step();
    for (auto _ : state)
        step();
}

BENCHMARK(BareCrowd)->Arg(300)->Unit(benchmark::kMicrosecond);

} // namespace
