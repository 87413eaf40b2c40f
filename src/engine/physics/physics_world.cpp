/*
 * Drives Bullet and the engine's own trigger tests through one fixed sequence per step. Changed
 * bodies wait in a queue until `Flush` syncs them, then joints follow, Bullet steps, and the
 * results go back to the objects before events are gathered and sent. Between steps, the
 * interpolation stage only places the dynamic bodies' objects.
 */
#include "engine/physics/physics_world.h"

#include "engine/base/time.h"
#include "engine/physics/joint.h"
#include "engine/physics/physics_body.h"
#include "engine/physics/physics_settings.h"

namespace {
constexpr float kSecondsToSleep = 0.5f;
constexpr float kSlowestBounce = 1; ///< Metres a second; slower impacts do not bounce, so that bodies settle.
} // namespace

PhysicsWorld::PhysicsWorld() {
    const PhysicsSettings& settings = PhysicsSettings::Get();
    m_native.setGravity(ToBullet(settings.gravity));
    // Bullet then refreshes the bounds of active bodies only, so a resting or static body that is
    // moved needs its bounds updated separately.
    m_native.setForceUpdateAllAabbs(false);
    m_native.getDispatchInfo().m_deterministicOverlappingPairs = true;
    m_native.getSolverInfo().m_numIterations = settings.solverIterations;
    m_native.getSolverInfo().m_restitutionVelocityThreshold = kSlowestBounce;
    gDeactivationTime = kSecondsToSleep;
}

void PhysicsWorld::Flush() {
    for (PhysicsBody* body : m_queue) {
        body->m_queued = false;
        body->Sync();
    }
    m_queue.clear();
}

void PhysicsWorld::Queue(PhysicsBody& body) {
    if (!std::exchange(body.m_queued, true))
        m_queue.push_back(&body);
}

void PhysicsWorld::Forget(PhysicsBody& body) {
    if (body.m_queued)
        std::erase(m_queue, &body);
}

void PhysicsWorld::Add(PhysicsBody& body, LayerMask layer, LayerMask partners) {
    m_native.addRigidBody(&body.Native(), static_cast<int>(layer.bits), static_cast<int>(partners.bits));
    if (!body.IsDynamic())
        return;
    body.m_depth = 0;
    for (Ref<Object> parent = body.m_object->Parent(); parent; parent = parent->Parent())
        ++body.m_depth;
    // Depth counts the parents: a root has 0, its grandchild 2. Inserting behind equal depths
    // keeps the list sorted without sorting it again.
    m_dynamicBodies.insert(std::ranges::upper_bound(m_dynamicBodies, body.m_depth, {}, &PhysicsBody::m_depth), &body);
}

void PhysicsWorld::Remove(PhysicsBody& body) {
    m_native.removeRigidBody(&body.Native());
    // `IsDynamic` must still answer as it did in `Add`, or the pointer would stay in the list.
    if (body.IsDynamic())
        std::erase(m_dynamicBodies, &body);
}

void PhysicsWorld::Run(FrameStage stage) {
    if (stage == FrameStage::Physics) {
        Step();
    } else if (stage == FrameStage::Interpolate) {
        Flush();
        const float blend = Time::PhysicsBlend();
        for (PhysicsBody* body : m_dynamicBodies)
            body->Interpolate(blend);
    }
}

void PhysicsWorld::Step() {
    Flush();
    for (Joint* joint : m_joints)
        joint->Sync();
    // With 0 substeps Bullet simulates exactly the time given, as one step, and keeps no remainder
    // of its own.
    m_native.stepSimulation(Time::kPhysicsStep, 0);
    for (PhysicsBody* body : m_dynamicBodies)
        body->AfterStep();
    m_events.FindNewContacts(m_dispatcher);
    // Taking over the step's result can move objects and so queue bodies again; the overlap test
    // needs them caught up.
    Flush();
    m_events.FindOverlaps(m_colliders);
    // Sent last, so hooks cannot disturb the gathering of either list.
    m_events.Send();
}
