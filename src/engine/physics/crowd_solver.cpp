/*
 * Solves contacts that only push, without friction, bounce or turning, in a list of its own and
 * leaves the others to Bullet's sequential impulse solver. `convertContacts` sorts the manifolds
 * and fills `m_contacts`; `Relax` then goes over that list, first for overlap and later for speed,
 * alongside Bullet's own iterations. Both work on the same pool of solver bodies, so each sees
 * what the other has changed. The finish stores the impulses in the contact points and empties the
 * list for the next group.
 */
#include "engine/physics/crowd_solver.h"

#include <BulletCollision/NarrowPhaseCollision/btPersistentManifold.h>
#include <BulletDynamics/Dynamics/btRigidBody.h>

namespace {

bool CannotTurn(const btCollisionObject* object) {
    return object->isStaticObject() || btRigidBody::upcast(object)->getAngularFactor().isZero();
}

bool IsPlainPush(const btPersistentManifold& manifold) {
    // Empty manifolds go to `AddContacts`, which drops them. In the others, the first point
    // answers for the friction and bounce of all.
    if (manifold.getNumContacts() == 0)
        return true;
    const btManifoldPoint& point = manifold.getContactPoint(0);
    return point.m_combinedFriction == 0 && point.m_combinedRestitution == 0 && CannotTurn(manifold.getBody0()) &&
           CannotTurn(manifold.getBody1());
}

float InverseMassOf(const btSolverBody& body) {
    return body.m_originalBody ? body.m_originalBody->getInvMass() : 0;
}

btVector3 FreeVelocityOf(const btSolverBody& body) {
    return body.m_linearVelocity + body.m_externalForceImpulse;
}

} // namespace

void CrowdSolver::convertContacts(btPersistentManifold** manifolds, int count, const btContactSolverInfo& info) {
    for (btPersistentManifold* manifold : std::span(manifolds, count))
        IsPlainPush(*manifold) ? AddContacts(*manifold, info) : convertContact(manifold, info);
}

void CrowdSolver::AddContacts(btPersistentManifold& manifold, const btContactSolverInfo& info) {
    if (manifold.getNumContacts() == 0)
        return;
    const int a = getOrInitSolverBody(const_cast<btCollisionObject&>(*manifold.getBody0()), info.m_timeStep);
    const int b = getOrInitSolverBody(const_cast<btCollisionObject&>(*manifold.getBody1()), info.m_timeStep);
    // Looked up only after both calls, since adding a body can make the pool move its elements.
    const btSolverBody& bodyA = m_tmpSolverBodyPool[a];
    const btSolverBody& bodyB = m_tmpSolverBodyPool[b];
    const float inverseMass = InverseMassOf(bodyA) + InverseMassOf(bodyB);
    // Two immovable bodies get no contact, which also keeps the division by `inverseMass` from
    // meeting 0.
    for (int i = 0; i < manifold.getNumContacts() && inverseMass > 0; ++i) {
        btManifoldPoint& point = manifold.getContactPoint(i);
        if (point.getDistance() > manifold.getContactProcessingThreshold())
            continue;
        const float mass = 1 / inverseMass;
        // If positive, the speed that closes the gap in just this step, so only a faster approach
        // is stopped; if negative, overlap. With no slop, a step of 0.02 and a mass of 0.5,
        // distance 0.1 gives 5, and bodies closing at 8 want an impulse of (8 - 5) * 0.5 = 1.5.
        const float gapSpeed = (point.getDistance() + info.m_linearSlop) / info.m_timeStep;
        const float parting = point.m_normalWorldOnB.dot(FreeVelocityOf(bodyA) - FreeVelocityOf(bodyB));
        const Goal speed{-(parting + std::max(gapSpeed, 0.0f)) * mass,
                         point.m_appliedImpulse * info.m_warmstartingFactor};
        const Goal overlap{std::max(-gapSpeed, 0.0f) * info.m_erp2 * mass};
        m_contacts.push_back({a, b, point.m_normalWorldOnB, mass, speed, overlap, &point});
        // The bodies must already carry the first guess, because `Relax` takes `applied` to be
        // part of their velocity change.
        Push(m_contacts.back(), &btSolverBody::m_deltaLinearVelocity, speed.applied);
    }
}

void CrowdSolver::Push(const Contact& contact, btVector3 btSolverBody::* velocity, float impulse) {
    btSolverBody& a = m_tmpSolverBodyPool[contact.a];
    btSolverBody& b = m_tmpSolverBodyPool[contact.b];
    a.*velocity += contact.normal * a.m_invMass * impulse;
    b.*velocity -= contact.normal * b.m_invMass * impulse;
}

float CrowdSolver::Relax(Goal Contact::* which, btVector3 btSolverBody::* velocity) {
    float largest = 0;
    for (Contact& contact : m_contacts) {
        Goal& goal = contact.*which;
        // A contact without overlap takes no part in the position push, but a speed goal of 0 must
        // still answer pushes from neighbours.
        if (which == &Contact::overlap && goal.wanted == 0)
            continue;
        const btVector3 apart = m_tmpSolverBodyPool[contact.a].*velocity - m_tmpSolverBodyPool[contact.b].*velocity;
        // The impulses of a contact may not add up to less than 0, or it would pull. With 2
        // applied and nothing else acting, a goal of 1 changes it by -1, and a goal of -3 by -2
        // instead of -5.
        const float change = std::max(goal.wanted - contact.normal.dot(apart) * contact.mass, -goal.applied);
        goal.applied += change;
        Push(contact, velocity, change);
        largest = std::max(largest, change * change);
    }
    return largest;
}

void CrowdSolver::solveGroupCacheFriendlySplitImpulseIterations(btCollisionObject** bodies, int bodyCount,
                                                                btPersistentManifold** manifolds, int manifoldCount,
                                                                btTypedConstraint** joints, int jointCount,
                                                                const btContactSolverInfo& info, btIDebugDraw* drawer) {
    // Push velocity shifts the bodies in this step without adding to their speed.
    for (int i = 0; i < info.m_numIterations; ++i)
        Relax(&Contact::overlap, &btSolverBody::m_pushVelocity);
    btSequentialImpulseConstraintSolver::solveGroupCacheFriendlySplitImpulseIterations(
        bodies, bodyCount, manifolds, manifoldCount, joints, jointCount, info, drawer);
}

btScalar CrowdSolver::solveSingleIteration(int iteration, btCollisionObject** bodies, int bodyCount,
                                           btPersistentManifold** manifolds, int manifoldCount,
                                           btTypedConstraint** joints, int jointCount, const btContactSolverInfo& info,
                                           btIDebugDraw* drawer) {
    const float others = btSequentialImpulseConstraintSolver::solveSingleIteration(
        iteration, bodies, bodyCount, manifolds, manifoldCount, joints, jointCount, info, drawer);
    // Reports the larger of the two, so that Bullet does not stop early while either part is still
    // changing.
    return std::max(others, Relax(&Contact::speed, &btSolverBody::m_deltaLinearVelocity));
}

btScalar CrowdSolver::solveGroupCacheFriendlyFinish(btCollisionObject** bodies, int count,
                                                    const btContactSolverInfo& info) {
    // Gives the next step its first guess; this has to come before the list is cleared.
    for (const Contact& contact : m_contacts)
        contact.point->m_appliedImpulse = contact.speed.applied;
    m_contacts.clear();
    return btSequentialImpulseConstraintSolver::solveGroupCacheFriendlyFinish(bodies, count, info);
}
