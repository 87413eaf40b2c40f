#pragma once

#include "engine/physics/collider_index.h"
#include "engine/physics/crowd_dynamics.h"
#include "engine/physics/crowd_solver.h"
#include "engine/physics/physics_events.h"
#include "engine/scene/engine.h"

#include <btBulletDynamicsCommon.h>

class Joint;

/// The one simulation. Bullet moves the bodies; triggers and queries work from the collider index. For the physics'
/// own use: the game talks to components and to `Physics`.
class PhysicsWorld : public EngineSystem {
public:
    static PhysicsWorld& Get() { return Engine::System<PhysicsWorld>(); }

    PhysicsWorld();

    btDiscreteDynamicsWorld& Native() { return m_native; }
    ColliderIndex& Colliders() { return m_colliders; }
    /// Catches up with every change made to bodies and colliders.
    void Flush();

    void Queue(PhysicsBody& body);
    void Forget(PhysicsBody& body);
    void Add(PhysicsBody& body, LayerMask layer, LayerMask partners);
    void Remove(PhysicsBody& body);
    void Add(Joint& joint) { m_joints.push_back(&joint); }
    void Remove(Joint& joint) { std::erase(m_joints, &joint); }

private:
    /// In deterministic mode Bullet sorts a fresh copy of all pairs in every step. Their own order already depends on
    /// no address, so this keeps that order; contacts are still sorted for the solver.
    class PairCache final : public btHashedOverlappingPairCache {
        void processAllOverlappingPairs(btOverlapCallback* callback, btDispatcher* dispatcher,
                                        const btDispatcherInfo&) override {
            processAllOverlappingPairs(callback, dispatcher);
        }
        using btHashedOverlappingPairCache::processAllOverlappingPairs;
    };

    void Run(FrameStage stage) override;
    void Step();

    btDefaultCollisionConfiguration m_configuration;
    btCollisionDispatcher m_dispatcher{&m_configuration};
    PairCache m_pairs;
    btDbvtBroadphase m_broadphase{&m_pairs};
    CrowdSolver m_solver;
    CrowdDynamics m_native{m_dispatcher, m_broadphase, m_solver, m_configuration};

    ColliderIndex m_colliders;
    PhysicsEvents m_events;
    std::vector<PhysicsBody*> m_queue;
    std::vector<PhysicsBody*> m_dynamicBodies; ///< Parents before children, since moving one moves the other.
    std::vector<Joint*> m_joints;
};
