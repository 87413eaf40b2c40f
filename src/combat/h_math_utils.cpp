/*
 * Looks for a single collider, since one settles the question; a layer outside the defaults gives
 * false without a query.
 */
#include "combat/h_math_utils.h"

#include "engine/physics/physics.h"

bool HMathUtils::IsObstacleWithinSphere(Vec3 center, float radius, int obstacleLayer) {
    std::array<Ref<Collider>, 1> found;
    return Physics::kDefaultLayers.Contains(obstacleLayer) &&
           Physics::OverlapSphere(center, radius, found, LayerMask::Of(obstacleLayer)) > 0;
}
