#include "engine/physics/crowd_dynamics.h"

#include "engine/physics/physics_body.h"

#include <BulletCollision/NarrowPhaseCollision/btPersistentManifold.h>

#include <bit>

namespace {

constexpr float kAllowedDepth = 0.02f;   ///< A little overlap keeps the contact alive from step to step.
constexpr float kCarriedImpulse = 0.95f; ///< Of a contact's last impulse, as the first guess at its next.

bool IsWalker(const btCollisionObject& object) {
    const btRigidBody& body = *btRigidBody::upcast(&object);
    return !body.isStaticObject() && body.getAngularFactor().isZero();
}

bool IsScenery(const btCollisionObject& object) {
    return !PhysicsBody::Of(object).Driver();
}

/// Moves one of the two bodies back out of the other, as far as the contacts from before the move tell.
void PushOut(const btPersistentManifold& manifold, bool first) {
    btRigidBody& walker = PhysicsBody::Of(first ? *manifold.getBody0() : *manifold.getBody1()).Native();
    for (int i = 0; i < manifold.getNumContacts(); ++i) {
        const btManifoldPoint& contact = manifold.getContactPoint(i);
        const btVector3 apart = manifold.getBody0()->getWorldTransform() * contact.m_localPointA -
                                manifold.getBody1()->getWorldTransform() * contact.m_localPointB;
        const float excess = -apart.dot(contact.m_normalWorldOnB) - kAllowedDepth;
        if (excess > 0)
            walker.translate(contact.m_normalWorldOnB * walker.getLinearFactor() * (first ? excess : -excess));
    }
}

} // namespace

CrowdDynamics::CrowdDynamics(btDispatcher& dispatcher, btBroadphaseInterface& broadphase, btConstraintSolver& solver,
                             btCollisionConfiguration& configuration)
    : btDiscreteDynamicsWorld(&dispatcher, &broadphase, &solver, &configuration) {
    getSolverInfo().m_warmstartingFactor = kCarriedImpulse;
    // Every overlap is mended by position alone; mixing that with mending by speed makes a packed crowd tremble.
    getSolverInfo().m_splitImpulsePenetrationThreshold = 0;
}

void CrowdDynamics::solveConstraints(btContactSolverInfo& info) {
    // Two spheres get a new contact in every step, so the solver would have to find the crowd's pressure from nothing.
    // The last impulse is carried over in a field that Bullet leaves to its user.
    for (btPersistentManifold* manifold : ManifoldsOf(*getDispatcher())) {
        if (manifold->getNumContacts() == 1 && IsWalker(*manifold->getBody0()) && IsWalker(*manifold->getBody1()))
            manifold->getContactPoint(0).m_appliedImpulse = std::bit_cast<float>(manifold->m_companionIdB);
    }
    btDiscreteDynamicsWorld::solveConstraints(info);
    for (btPersistentManifold* manifold : ManifoldsOf(*getDispatcher())) {
        const float impulse = manifold->getNumContacts() == 1 ? manifold->getContactPoint(0).m_appliedImpulse : 0;
        manifold->m_companionIdB = std::bit_cast<int>(impulse);
    }
}

void CrowdDynamics::integrateTransforms(btScalar seconds) {
    btDiscreteDynamicsWorld::integrateTransforms(seconds);
    for (const btPersistentManifold* manifold : ManifoldsOf(*getDispatcher())) {
        const bool firstMoves = !manifold->getBody0()->isStaticObject();
        const btCollisionObject& mover = firstMoves ? *manifold->getBody0() : *manifold->getBody1();
        const btCollisionObject& other = firstMoves ? *manifold->getBody1() : *manifold->getBody0();
        if (other.isStaticObject() && mover.isActive() && IsWalker(mover) && IsScenery(other))
            PushOut(*manifold, firstMoves);
    }
}
