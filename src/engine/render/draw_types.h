#pragma once

#include <cstdint>
#include <glm/glm.hpp>

/// How a drawn pixel combines with what is already there.
enum class BlendMode : std::uint8_t { Opaque, Alpha, Premultiplied, Additive, Multiply };

/// The coarsest key in the order of transparent things.
enum class SortingLayer : std::uint8_t { Default, WorldUi, Ui };

/// Landmarks for `Material::Queue`. Below `kFirstSorted` things are batched in any order; from there on they are drawn
/// by sorting layer, sorting order, queue and then from far to near.
namespace RenderQueue {
inline constexpr int kOpaque = 2000;
inline constexpr int kFirstSorted = 2501;
inline constexpr int kTransparent = 3000;
} // namespace RenderQueue

/// A corner of geometry that is built anew for each frame: interface, particles, lines.
struct StreamVertex {
    glm::vec3 position{0};
    glm::vec2 uv{0};
    glm::vec4 color{1};
    glm::vec4 data0{0}; ///< Free for the shader, as `a_data0`. The lit shader reads a normal from it.
    glm::vec4 data1{0};
    glm::vec4 data2{0};
};

/// A box along the world's axes, for culling and sorting.
struct DrawBounds {
    glm::vec3 center{0};
    glm::vec3 extents{0}; ///< Half the size.

    static DrawBounds Between(glm::vec3 min, glm::vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }
    glm::vec3 Min() const { return center - extents; }
    glm::vec3 Max() const { return center + extents; }
    DrawBounds Transformed(const glm::mat4& matrix) const {
        return {glm::vec3(matrix * glm::vec4(center, 1)), glm::abs(glm::vec3(matrix[0])) * extents.x +
                                                              glm::abs(glm::vec3(matrix[1])) * extents.y +
                                                              glm::abs(glm::vec3(matrix[2])) * extents.z};
    }
};

/// Pixels of the target, from its bottom left corner.
struct ClipRect {
    glm::vec2 min{0};
    glm::vec2 max{0};

    bool operator==(const ClipRect&) const = default;
};

/// The graphics driver's copy of a texture, mesh or shader. It is made at the first real draw, if there ever is one.
class GpuCopy {
public:
    virtual ~GpuCopy() = default;
};
