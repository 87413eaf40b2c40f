/*
 * Builds a flight of two curves that meet at the apex, where the control points lie level on
 * either side so that the path has no kink; the last one, above `target`, makes it come down
 * steeply.
 */
#include "combat/projectiles/curved_path.h"

#include "combat/h_math_utils.h"
#include "engine/scene/object.h"

Tween FlyCurvedPath(Object& projectile, Vec3 target, float apexHeight, float seconds) {
    constexpr float kLookAhead = 0.01f;
    const Vec3 start = projectile.Position();
    const Vec3 along = HMathUtils::FastNormalized(Math::Flat(target - start));
    const Vec3 apex = Math::WithY((start + target) * 0.5f, apexHeight);
    return Tween::Path(projectile,
                       {{start + projectile.Forward(), apex - along, apex}, {apex + along, target + Math::kUp, target}},
                       seconds, kLookAhead);
}
