/*
 * Gives the physics tests a shared fixture: stepping by whole physics steps, and spawning walkers,
 * a floor and walls with known surfaces. The distances that the tests expect follow from the sizes
 * given here.
 */
#pragma once

#include "engine/base/time.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigidbody.h"
#include "support/engine_test.h"

// Compares by straight distance, not axis by axis, and prints the actual point when it fails.
MATCHER_P2(IsNearPoint, expected, tolerance, "") {
    *result_listener << fmt::format("({}, {}, {})", arg.x, arg.y, arg.z);
    return glm::distance(arg, expected) <= tolerance;
}

/// Spawns the things that most physics tests need.
class PhysicsFixture : public EngineTest {
protected:
    void RunSteps(int count = 1) {
        // The tiny surplus keeps rounding from leaving a frame just short of a full step.
        for (int i = 0; i < count; ++i)
            Engine::Get().Frame(Time::kPhysicsStep + 1e-7);
    }

    Ref<Object> SpawnAt(Vec3 position, std::string_view json) {
        const Ref<Object> object = Spawn(json);
        object->SetPosition(position);
        return object;
    }
    // The sphere hangs from 0.6 to 1.4 above the object's origin, so casts must run at about
    // height 1 to meet it. Two walkers touch at a distance of 0.8.
    Ref<Rigidbody> SpawnWalker(Vec3 position) {
        return SpawnAt(position, R"({"name": "Walker", "layer": "Zombie", "Rigidbody": {"lock": "Plane", "friction": 0},
                                     "SphereCollider": {"radius": 0.4, "centre": [0, 1, 0]}})")
            ->GetComponent<Rigidbody>();
    }
    void SpawnFloor() {
        Spawn(R"({"name": "Floor", "layer": "Ground", "BoxCollider": {"size": [300, 2, 300], "centre": [0, -1, 0]}})");
    }
    /// Its near face is the plane z = `z`.
    Ref<Object> SpawnWall(float z) {
        // Spans 20 to each side of x = 0 and from y = 0 to 4.
        return SpawnAt({0, 0, z}, R"({"name": "Wall", "layer": "Obstacle",
                                      "BoxCollider": {"size": [40, 4, 0.5], "centre": [0, 2, 0.25]}})");
    }
};
