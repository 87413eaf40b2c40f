#pragma once

#include <cstdint>
#include <string>

// Value types that a record may hold beside the engine's Color, Vec2, Vec3, Vec4, Rect, glm::ivec2 and glm::ivec3.
namespace Dasko::Sdk::Configuration {

struct AssetReference {
    std::string AssetGuid;
};

struct Color32 {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 0;
};

struct RectInt {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

/// Hold it in a std::optional where a document may set it to null.
struct RectOffset {
    int left = 0;
    int right = 0;
    int top = 0;
    int bottom = 0;
};

} // namespace Dasko::Sdk::Configuration
