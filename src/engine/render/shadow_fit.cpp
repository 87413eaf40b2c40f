#include "engine/render/shadow_fit.h"

#include "engine/render/camera.h"

#include <glm/ext/matrix_clip_space.hpp>

namespace {

constexpr float kLowestReceiver = -0.5f;
constexpr float kHighestReceiver = 5;
constexpr float kExtentStep = 3;   ///< Metres.
constexpr int kTexelsPerMove = 64; ///< Between two moves, the shadows of still things need not be drawn again.
constexpr float kMargin = 2.5f;    ///< Metres.
constexpr float kCasterReach = 40; ///< Metres towards the sun, beyond what is seen.

/// The points where the edges of the view enter and leave the layer of things that take shadows.
std::vector<Vec3> SeenPoints(const Camera& camera, float distance) {
    std::vector<Vec3> points;
    for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
        const Vec3 from = camera.ViewportToWorldPoint({corner, camera.nearClip});
        const Vec3 to = camera.ViewportToWorldPoint({corner, std::min(distance, camera.farClip)});
        if (to.y < from.y && from.y > kLowestReceiver) {
            for (const float height : {kHighestReceiver, kLowestReceiver})
                points.push_back(glm::mix(from, to, Math::InverseLerp(from.y, to.y, height)));
        } else {
            points.insert(points.end(), {from, to, Math::WithY(to, kLowestReceiver)});
        }
    }
    return points;
}

} // namespace

ShadowFit FitShadows(const Camera& camera, Vec3 sunDirection, float distance, int mapSize) {
    // The map's long side lies along +Z, as the floor under a portrait screen does.
    const Vec3 up = std::abs(sunDirection.z) < 0.95f ? Math::kForward : Math::kUp;
    const Mat4 toSun = glm::mat4_cast(glm::conjugate(Math::LookRotation(sunDirection, up)));
    const std::vector<Vec3> points = SeenPoints(camera, distance);
    const Vec3 first = toSun * Vec4(points.front(), 1);
    Bounds seen{first, first};
    for (const Vec3& point : points)
        seen.Include(toSun * Vec4(point, 1));

    ShadowFit fit;
    fit.mapSize = {mapSize * 3 / 4, mapSize};
    const Vec3 extent = glm::ceil((seen.Size() + kMargin) / kExtentStep) * kExtentStep;
    const Vec2 texel = Vec2(extent) / Vec2(fit.mapSize);
    const Vec2 move = texel * static_cast<float>(kTexelsPerMove);
    const Vec2 min = glm::round((Vec2(seen.Centre()) - Vec2(extent) / 2.0f) / move) * move;
    const float nearest = std::floor(seen.min.z / kExtentStep) * kExtentStep;
    fit.texelSize = std::max(texel.x, texel.y);
    fit.viewProjection = glm::orthoLH_NO(min.x, min.x + extent.x, min.y, min.y + extent.y, nearest - kCasterReach,
                                         nearest + extent.z + kExtentStep) *
                         toSun;
    return fit;
}
