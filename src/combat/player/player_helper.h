#pragma once

#include "combat/zombies/zombie_ptr.h"
#include "engine/math/math.h"
#include "engine/physics/layers.h"

#include <vector>

/// The target scans that the player and the bots run every frame. Ranges are squared and measured along the floor.
/// Both scans leave their distance in each zombie's `SqrDistanceToPlayer`, and neither allocates once its lists have
/// grown to the size of the crowd.
class PlayerHelper {
public:
    static constexpr std::size_t kMaxVisibleTargets = 4;

    /// The `range` of a scan for a reach in metres.
    static float SqrScanRange(float reach);
    /// Whether the target of the scan just made is near enough to hurt whoever made it.
    static bool IsBiting(const ZombiePtr& target);

    /// Whether `a` is nearer than `b`.
    static bool ClosestZombieComparison(const ZombiePtr& a, const ZombiePtr& b);

    /// Lists the zombies in range and the first few of them in sight, nearest first, and returns the nearest in sight.
    /// Kamikaze and frozen zombies that have come within a metre go off, and are listed in `closeKamizake` instead.
    static ZombiePtr UpdateZombiesInRange(Vec3 position, std::vector<ZombiePtr>& zombiesInRange,
                                          std::vector<ZombiePtr>& raycastedZombiesInRange,
                                          std::vector<ZombiePtr>& closeKamizake, LayerMask bulletObstacleMask,
                                          float range);

    /// The nearest zombie in sight, also one that guns ignore.
    static ZombiePtr FindClosestZombieInRange(Vec3 position, LayerMask bulletObstacleMask, float range);
};
