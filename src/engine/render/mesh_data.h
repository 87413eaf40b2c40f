#pragma once

#include <array>
#include <cstdint>
#include <glm/glm.hpp>
#include <vector>

/// One corner of a flat-shaded face, 40 bytes, ready to be uploaded as it is. Bytes are normalised (255 is 1), except
/// `joint`, which is an index.
struct MeshVertex {
    glm::vec3 position{0}; ///< Model space, rest pose.
    glm::vec3 normal{0, 1, 0};
    glm::vec2 uv{0};                                       ///< 0 to 1 across a four-sided face, as seen from outside.
    std::array<std::uint8_t, 4> color{255, 255, 255, 255}; ///< sRGB and alpha.
    std::uint8_t joint = 0; ///< The one joint that carries it; 0 is the model's own object.
    std::uint8_t glow = 0;  ///< How far it ignores light and feeds the bloom.
    std::uint8_t shine = 0; ///< Strength of the highlight of metal, ice and gems.
    std::uint8_t tint = 0;  ///< 255 on the parts that wear the figure's own colour: a zombie's skin, a player's suit.
};

/// The run of indices that one material draws.
struct MeshRange {
    int first = 0;
    int count = 0;
};

/// Triangles in memory. For each, cross(b - a, c - a) points outward, so a front face is clockwise on screen.
struct MeshData {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    std::vector<MeshRange> slots; ///< One for each material; most models have one.
    glm::vec3 boundsMin{0};
    glm::vec3 boundsMax{0};

    int TriangleCount() const { return static_cast<int>(indices.size() / 3); }
    glm::vec3 Center() const { return (boundsMin + boundsMax) * 0.5f; }
    glm::vec3 Size() const { return boundsMax - boundsMin; }
};
