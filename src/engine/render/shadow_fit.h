#pragma once

#include "engine/math/math.h"

class Camera;

/// The sun's view of what a camera sees on and above the floor.
struct ShadowFit {
    Mat4 viewProjection{1};
    glm::ivec2 mapSize{0};
    float texelSize = 0; ///< Metres.
};

/// Its extent changes only in steps and it moves only by whole texels, so shadows do not crawl as the camera moves.
ShadowFit FitShadows(const Camera& camera, Vec3 sunDirection, float distance, int mapSize);
