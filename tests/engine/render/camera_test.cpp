/*
 * These tests compare the camera's conversions and the shadow map's fit with the matrices that the
 * picture is drawn with. Points are sent through both ways and have to land in the same place,
 * within a small rounding error.
 */
#include "engine/render/camera.h"
#include "engine/render/shadow_fit.h"
#include "support/engine_test.h"

using CameraTest = EngineTest;

TEST_F(CameraTest, ConversionsAgreeWithTheMatricesThatDraw) {
    const Ref<Camera> camera =
        Spawn(R"({"position": [3, 18, -12], "rotation": [55, 10, 0], "Camera": {}})")->GetComponent<Camera>();
    const Vec3 point{5, 1, 4};
    for (const bool orthographic : {false, true}) {
        camera->orthographic = orthographic;
        const Vec3 screen = camera->WorldToScreenPoint(point);
        const Vec4 clip = camera->ProjectionMatrix() * camera->ViewMatrix() * Vec4(point, 1);
        // Clip space runs from -1 to 1, so adding 1 and multiplying by half the size gives pixels,
        // here on a screen of 540 by 960. The division by w matters only for the perspective
        // camera.
        EXPECT_NEAR(screen.x, (clip.x / clip.w + 1) * 270, 0.01f);
        EXPECT_NEAR(screen.y, (clip.y / clip.w + 1) * 480, 0.01f);
        EXPECT_LT(glm::distance(camera->ScreenToWorldPoint(screen), point), 1e-3f);
        const Ray ray = camera->ScreenPointToRay(screen);
        EXPECT_LT(glm::distance(ray.At(glm::distance(ray.origin, point)), point), 1e-3f);
        // This point lies behind the camera, which the sign of z has to tell.
        EXPECT_LT(camera->WorldToScreenPoint({3, 30, -30}).z, 0);
    }
}

TEST_F(CameraTest, TheTaggedCameraIsTheMainOneWhileEnabled) {
    const Ref<Object> other = Spawn(R"({"Camera": {}})");
    // The tagged camera is spawned second, so it cannot win merely by being first.
    const Ref<Object> tagged = Spawn(R"({"tag": "MainCamera", "Camera": {}})");
    EXPECT_EQ(Camera::Main(), tagged->GetComponent<Camera>());
    tagged->SetActive(false);
    EXPECT_EQ(Camera::Main(), other->GetComponent<Camera>());
}

TEST_F(CameraTest, TheShadowMapCoversTheViewAndMovesByWholeTexels) {
    const Ref<Camera> camera =
        Spawn(R"({"position": [0, 18, -12], "rotation": [55, 0, 0], "Camera": {}})")->GetComponent<Camera>();
    const Vec3 sun = glm::normalize(Vec3(0.5f, -0.8f, 0.3f));
    const auto texelOfOrigin = [&] {
        const ShadowFit fit = FitShadows(*camera, sun, 60, 1024);
        for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
            const Ray ray = camera->ViewportPointToRay(corner);
            // Follows the ray through a corner of the view down to the ground at y = 0. That spot
            // has to lie inside the shadow map.
            const Vec3 mapped = fit.viewProjection * Vec4(ray.At(-ray.origin.y / ray.direction.y), 1);
            EXPECT_TRUE((Bounds{Vec3(-1), Vec3(1)}.Contains(mapped)));
        }
        // The last column is where the world's origin lands. Half the map size turns its -1 to 1
        // into texels.
        return Vec2(fit.viewProjection[3]) * Vec2(fit.mapSize) / 2.0f;
    };
    const Vec2 before = texelOfOrigin();
    camera->Owner().SetPosition({1.2345f, 18, -9.876f});
    const Vec2 moved = texelOfOrigin() - before;
    // Without this, a map that never moved would pass the next check with a shift of zero.
    EXPECT_GT(glm::length(moved), 10);
    // A shift by part of a texel would make shadow edges shimmer as the camera moves.
    EXPECT_LT(glm::distance(moved, glm::round(moved)), 0.01f);
}
