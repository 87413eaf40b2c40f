#pragma once

#include <BulletDynamics/Dynamics/btDiscreteDynamicsWorld.h>

/// Bullet's world, made fit for hundreds of walkers that are driven into each other afresh in every step. Left to
/// itself, its solver lets such a crowd sink together and squeezes the front row through walls.
class CrowdDynamics final : public btDiscreteDynamicsWorld {
public:
    CrowdDynamics(btDispatcher& dispatcher, btBroadphaseInterface& broadphase, btConstraintSolver& solver,
                  btCollisionConfiguration& configuration);

private:
    void solveConstraints(btContactSolverInfo& info) override;
    void integrateTransforms(btScalar seconds) override;
};
