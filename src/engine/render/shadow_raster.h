#pragma once

#include "engine/render/draw_list.h"

#include <span>

/// A shadow map that is drawn in memory. A software driver takes more than twice as long over the same triangles, since
/// it runs a shader for every few texels and then holds up the frame until the map is whole.
class ShadowRaster {
public:
    /// Texels from `min` up to, but without, `max`.
    struct Region {
        glm::ivec2 min{std::numeric_limits<int>::max()};
        glm::ivec2 max{0};

        bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
        Region United(const Region& other) const { return {glm::min(min, other.min), glm::max(max, other.max)}; }
    };

    /// A caster is pushed away from the sun by this many texels of its slope, and this many steps of depth.
    static constexpr float kSlopeOffset = 1.2f;
    static constexpr float kConstantOffset = 4;

    explicit ShadowRaster(glm::ivec2 size);

    /// Draws the list's shadows, and answers with the texels that may have changed. Those of the merged scenery are
    /// taken from the last time, unless `sceneryChanged`.
    Region Draw(const DrawList& list, bool sceneryChanged);

    /// From 0 nearest to the sun, bottom row first.
    std::span<const std::uint16_t> Depths() const { return m_depths; }

private:
    void DrawMerged(const DrawList& list, const DrawCommand& command);
    void DrawInstances(const DrawList& list, const DrawCommand& command);
    glm::mat4 WorldToMap(const DrawList& list, const DrawState& state) const;
    /// Corners are in texels and steps of depth.
    void DrawTriangle(glm::vec3 a, glm::vec3 b, glm::vec3 c, const DrawState& state);
    void RestoreScenery(const Region& region);

    glm::ivec2 m_size;
    std::vector<std::uint16_t> m_depths;
    std::vector<std::uint16_t> m_sceneryDepths;
    Region m_drawn; ///< Since the depths were the scenery's.
    std::vector<glm::mat4> m_joints;
    std::vector<glm::vec3> m_corners;
};
