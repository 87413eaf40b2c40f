#pragma once

#include "engine/render/draw_types.h"

#include <optional>
#include <span>

class BakedClips;
class Camera;
class Material;
class MaterialValues;
class Model;
class Renderer;
struct MergeRecord;

/// A place in baked clips: two rows of their table and the share of the second.
struct BakedPose {
    const BakedClips* clips = nullptr;
    int rowA = 0;
    int rowB = 0;
    float blend = 0;
};

/// One instance of one material slot of a model: at rest, posed by a matrix for each joint, or posed from baked clips.
struct ModelDraw {
    const Model& model;
    const Material& material;
    const MaterialValues* values = nullptr;
    glm::mat4 toWorld{1};
    int slot = 0;
    std::span<const glm::mat4> joints{};
    BakedPose baked{};
    MergeRecord* merge = nullptr; ///< Kept by the caller from frame to frame, it lets a still model be merged.
};

/// What renderers and canvases draw through. It only records, so it needs no graphics driver, and it copies all it is
/// given. Consecutive draws with equal materials, values and clip become one draw call by themselves.
class DrawContext {
public:
    virtual ~DrawContext() = default;

    /// Empty in the overlay pass, where a unit is a pixel, the origin is bottom left and z may span +-10000.
    virtual const Camera* GetCamera() const = 0;
    virtual glm::ivec2 TargetSize() const = 0;
    virtual const glm::mat4& ViewProjection() const = 0;
    /// The viewer's right, up, forward and position as columns, for things that face it.
    virtual const glm::mat4& ViewerToWorld() const = 0;

    /// Four vertices a quad, in order round its edge. Both sides of a stream are drawn. `values` may be null.
    virtual void DrawQuads(const Material& material, const MaterialValues* values,
                           std::span<const StreamVertex> vertices, const glm::mat4& toWorld = glm::mat4(1)) = 0;
    virtual void DrawTriangles(const Material& material, const MaterialValues* values,
                               std::span<const StreamVertex> vertices, std::span<const std::uint32_t> indices,
                               const glm::mat4& toWorld = glm::mat4(1)) = 0;
    virtual void DrawModel(const ModelDraw& draw) = 0;

    /// Confines what follows; empty lifts it.
    virtual void SetClip(std::optional<ClipRect> clip) = 0;
    /// Gives what follows fresh depth, so that a model covers all that was drawn before it.
    virtual void ClearDepth() = 0;
    /// Says how much of all that has been drawn the next thing hides: a veil over the whole target, or a wall when 1.
    virtual void Veil(float opacity) = 0;
    /// Draws a renderer here and now, in even studio light without fog or shadows.
    virtual void DrawRenderer(Renderer& renderer) = 0;
};
