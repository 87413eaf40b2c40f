#include "combat/player/player_helper.h"

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/physics/physics.h"

namespace {

constexpr float kEyeHeight = 0.1f;
constexpr float kSqrDetonationDistance = 1;

std::span<const ZombiePtr> LiveZombies() {
    const Ref<CrowdController> crowd = Shortcuts::Get<CrowdController>();
    return crowd ? std::span(crowd->Zombies()) : std::span<const ZombiePtr>();
}

Vec3 EyeOf(Vec3 position) {
    return position + Math::kUp * kEyeHeight;
}

/// A zombie's own height does not count: it is measured as if it stood at eye level.
float MeasureDistance(ZombieInfo& zombie, Vec3 position) {
    zombie.SqrDistanceToPlayer = Math::SqrLength(Math::WithY(zombie.Position(), EyeOf(position).y) - position);
    return zombie.SqrDistanceToPlayer;
}

bool IsInSight(Vec3 eye, Vec3 point, LayerMask obstacles) {
    return !Physics::Linecast(eye, point, obstacles, Triggers::Ignore);
}

bool GoesOffWhenClose(const ZombieInfo& zombie) {
    return zombie.ZombieType == EZombieType::KAMIKAZE || zombie.ZombieType == EZombieType::FROZEN;
}

} // namespace

float PlayerHelper::SqrScanRange(float reach) {
    return reach * reach * Shortcuts::GameParameters().ShootRangeFactor.Value();
}

bool PlayerHelper::IsBiting(const ZombiePtr& target) {
    constexpr float kSqrContactDistance = 2.5f;
    // A zombie in no room is still outside, on the other side of a barricade.
    return target && !target->CurrentRooms.empty() && target->SqrDistanceToPlayer < kSqrContactDistance;
}

bool PlayerHelper::ClosestZombieComparison(const ZombiePtr& a, const ZombiePtr& b) {
    return a->SqrDistanceToPlayer < b->SqrDistanceToPlayer;
}

ZombiePtr PlayerHelper::UpdateZombiesInRange(Vec3 position, std::vector<ZombiePtr>& zombiesInRange,
                                             std::vector<ZombiePtr>& raycastedZombiesInRange,
                                             std::vector<ZombiePtr>& closeKamizake, LayerMask bulletObstacleMask,
                                             float range) {
    zombiesInRange.clear();
    raycastedZombiesInRange.clear();
    closeKamizake.clear();

    const Vec3 eye = EyeOf(position);
    for (const ZombiePtr& zombie : LiveZombies()) {
        if (zombie->WillDie() || zombie->NoTarget)
            continue;
        const float sqrDistance = MeasureDistance(*zombie, position);
        if (!(sqrDistance <= range))
            continue;
        if (!GoesOffWhenClose(*zombie) || sqrDistance >= kSqrDetonationDistance)
            zombiesInRange.push_back(zombie);
        else if (IsInSight(eye, Math::WithY(zombie->Position(), eye.y), bulletObstacleMask))
            closeKamizake.push_back(zombie);
    }

    // A kill changes the crowd's registry, so these wait for the end of the walk.
    for (const ZombiePtr& zombie : closeKamizake) {
        zombie->ShotLaunched(std::numeric_limits<float>::max());
        zombie->Hit(*zombie);
    }
    if (!closeKamizake.empty())
        std::erase_if(zombiesInRange, [](const ZombiePtr& zombie) { return zombie->IsDespawned(); });

    std::ranges::sort(zombiesInRange, ClosestZombieComparison);
    for (const ZombiePtr& zombie : zombiesInRange) {
        if (IsInSight(eye, zombie->Position(), bulletObstacleMask))
            raycastedZombiesInRange.push_back(zombie);
        if (raycastedZombiesInRange.size() == kMaxVisibleTargets)
            break;
    }
    return raycastedZombiesInRange.empty() ? nullptr : raycastedZombiesInRange.front();
}

ZombiePtr PlayerHelper::FindClosestZombieInRange(Vec3 position, LayerMask bulletObstacleMask, float range) {
    const ZombiePtr* closest = nullptr;
    for (const ZombiePtr& zombie : LiveZombies()) {
        if (zombie->WillDie() || !(MeasureDistance(*zombie, position) <= range))
            continue;
        const bool isCloser = !closest || ClosestZombieComparison(zombie, *closest);
        if (isCloser && IsInSight(EyeOf(position), zombie->Position(), bulletObstacleMask))
            closest = &zombie;
    }
    return closest ? *closest : nullptr;
}
