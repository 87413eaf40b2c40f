#pragma once

#include "engine/render/draw_context.h"
#include "engine/render/draw_list.h"

#include <map>

class RenderSystem;

/// Turns what renderers and canvases draw into a `DrawList` with as few commands as it can.
class DrawRecorder final : public DrawContext {
public:
    /// Each pass takes only the materials that belong in it. The first two gather their models by state, in any order.
    enum class Pass { Shadow, Opaque, Sorted, Everything };
    /// The list's views. The studio is the camera's view under even light, without fog or shadows.
    enum View { kWorldView, kClearAirView, kStudioView, kSunView, kViewCount };

    /// `list.views` has been filled.
    DrawRecorder(DrawList& list, const Camera* camera, glm::ivec2 size, const glm::mat4& viewerToWorld);

    /// Ends the pass before it.
    void Begin(Pass pass);
    /// What follows belongs to no renderer.
    void SetLighting(bool studio, bool receiveShadows);
    void Record(Renderer& renderer, bool studio);
    /// Runs a material over the whole target.
    void Cover(const Material& material, const MaterialValues* values);
    void Mark(DrawCommand::Kind kind);

    const Camera* GetCamera() const override { return m_camera; }
    glm::ivec2 TargetSize() const override { return m_size; }
    const glm::mat4& ViewProjection() const override { return m_list.views[kWorldView].viewProjection; }
    const glm::mat4& ViewerToWorld() const override { return m_viewerToWorld; }
    void DrawQuads(const Material& material, const MaterialValues* values, std::span<const StreamVertex> vertices,
                   const glm::mat4& toWorld) override;
    void DrawTriangles(const Material& material, const MaterialValues* values, std::span<const StreamVertex> vertices,
                       std::span<const std::uint32_t> indices, const glm::mat4& toWorld) override;
    void DrawModel(const ModelDraw& draw) override;
    void SetClip(std::optional<ClipRect> clip) override { m_clip = clip; }
    void ClearDepth() override { Mark(DrawCommand::Kind::ClearDepth); }
    void Veil(float opacity) override;
    void DrawRenderer(Renderer& renderer) override { Record(renderer, true); }

private:
    /// Models of one state: instances of its mesh, or else a choice of triangles from the merged scenery.
    struct Batch {
        DrawState state;
        std::vector<MeshInstance> instances;
        std::vector<std::uint32_t> mergedIndices;
    };
    /// What sets a model's state apart, besides its material and values.
    struct Shape {
        const std::shared_ptr<const DrawMesh>* mesh = nullptr;
        const std::shared_ptr<const PoseTable>* poses = nullptr;
        unsigned variant = 0;
        bool mirrored = false;

        auto operator<=>(const Shape&) const = default;
    };

    bool Takes(const Material& material) const;
    bool IsShadowed() const;
    DrawState StateOf(const Material& material, const MaterialValues* values, const Shape& shape) const;
    Batch& BatchOf(const ModelDraw& draw, const Shape& shape);
    void Pose(const ModelDraw& draw, MeshInstance& instance, Shape& shape);
    /// Lengthens the last command when it has this state and ends where this one begins.
    void Emit(DrawCommand::Kind kind, DrawState state, std::size_t first, std::size_t count);
    void EmitBatches();

    RenderSystem& m_system;
    DrawList& m_list;
    const Camera* m_camera;
    glm::ivec2 m_size;
    glm::mat4 m_viewerToWorld;

    Pass m_pass = Pass::Everything;
    bool m_studio = false;
    bool m_receiveShadows = false;
    std::optional<ClipRect> m_clip;
    std::vector<Batch> m_batches;
    std::map<std::tuple<const Material*, Shape, bool>, std::size_t> m_batchIndex;
    std::shared_ptr<PoseTable> m_jointPoses; ///< A row for each model that its joint objects pose.
    std::shared_ptr<const PoseTable> m_jointTable;
    std::shared_ptr<const DrawMesh> m_sceneryMesh;
    std::vector<std::uint32_t> m_quadIndices;
};
