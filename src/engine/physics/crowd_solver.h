#pragma once

#include <BulletDynamics/ConstraintSolver/btSequentialImpulseConstraintSolver.h>

#include <vector>

/// Bullet's solver, with a short way for the contacts that a crowd consists of. Between bodies that neither turn, rub
/// nor bounce, a contact is one push along its normal; Bullet would set up lever arms and friction for each.
class CrowdSolver final : public btSequentialImpulseConstraintSolver {
private:
    /// One of the two things that a contact mends: the speed at which its bodies close, and their overlap.
    struct Goal {
        float wanted = 0;  ///< As an impulse.
        float applied = 0; ///< So far; never negative.
    };
    struct Contact {
        int a;
        int b;
        btVector3 normal;
        float mass; ///< Of the pair, along the normal.
        Goal speed;
        Goal overlap;
        btManifoldPoint* point;
    };

    void convertContacts(btPersistentManifold** manifolds, int count, const btContactSolverInfo& info) override;
    void solveGroupCacheFriendlySplitImpulseIterations(btCollisionObject** bodies, int bodyCount,
                                                       btPersistentManifold** manifolds, int manifoldCount,
                                                       btTypedConstraint** joints, int jointCount,
                                                       const btContactSolverInfo& info, btIDebugDraw* drawer) override;
    btScalar solveSingleIteration(int iteration, btCollisionObject** bodies, int bodyCount,
                                  btPersistentManifold** manifolds, int manifoldCount, btTypedConstraint** joints,
                                  int jointCount, const btContactSolverInfo& info, btIDebugDraw* drawer) override;
    btScalar solveGroupCacheFriendlyFinish(btCollisionObject** bodies, int count,
                                           const btContactSolverInfo& info) override;

    void AddContacts(btPersistentManifold& manifold, const btContactSolverInfo& info);
    void Push(const Contact& contact, btVector3 btSolverBody::* velocity, float impulse);
    /// One pass over the contacts. Returns the square of the largest change.
    float Relax(Goal Contact::* goal, btVector3 btSolverBody::* velocity);

    std::vector<Contact> m_contacts;
};
