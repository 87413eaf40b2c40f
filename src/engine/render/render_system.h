#pragma once

#include "engine/assets/asset.h"
#include "engine/render/environment.h"
#include "engine/render/merged_scenery.h"
#include "engine/render/pending_pictures.h"
#include "engine/render/rendering.h"
#include "engine/scene/engine.h"

#include <array>
#include <map>

class BakedClips;
class Camera;
class Renderer;

/// The renderer's state, for its own files. Everything else goes through `Rendering` and the components.
class RenderSystem : public EngineSystem {
public:
    struct Host {
        DrawHost* host = nullptr;
        Ref<Object> root;
    };
    /// One call of `Rendering::DrawInstanced`.
    struct LooseDraw {
        Ref<const Model> model;
        Ref<const Material> material;
        int layer = 0;
        std::vector<Mat4> matrices;
        ShaderProperty property;
        std::vector<float> values;
    };

    /// What the picture of a world that stands still depends on.
    struct Moment {
        float time = 0;
        int changes = 0; ///< Renderers that came and went.
        int context = 0;
        glm::ivec2 size{0};
        std::vector<Mat4> views;

        /// Whether nobody could tell their pictures apart. A camera that rests may still tremble by rounding errors.
        bool LooksLike(const Moment& other) const;
    };

    static RenderSystem& Get() { return Engine::System<RenderSystem>(); }
    void Run(FrameStage stage) override;

    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    const std::vector<Renderer*>& Renderers() const { return m_renderers; }
    int RendererChanges() const { return m_rendererChanges; }

    /// Holds a material or texture that code made, until it is released or its owner, if it has one, goes.
    template <class T>
    Ref<T> Keep(std::unique_ptr<T> asset, const Referable* owner) {
        const Ref<T> kept = asset.get();
        m_kept.push_back({std::move(asset), owner ? owner->Identity() : RefId{}});
        return kept;
    }
    void Release(const Asset& asset);

    /// The real seconds that have passed since `Time::Now()` reached `moment`; `limit` when that is longer ago, or
    /// still to come.
    float RealSecondsSince(float moment, float limit) const;

    enum class MeshUse {
        Any,
        FlatFaces,   ///< Corners are shared.
        OpaqueFaces, ///< The same, without the faces that other parts hide.
        Shadow,
    };
    /// One material slot of a model.
    const std::shared_ptr<const DrawMesh>& MeshOf(const Model& model, int slot, MeshUse use);
    const std::shared_ptr<const PoseTable>& PosesOf(const BakedClips& clips);

    // These hold what is enabled, in the order of enabling.
    std::vector<Camera*> cameras;
    std::vector<Sun*> suns;
    std::vector<Bloom*> blooms;
    std::vector<Host> hosts;

    RenderSettings settings;
    Environment environment;
    MaterialValues globals;
    std::vector<LooseDraw> looseDraws;
    std::vector<Ref<RenderTexture>> spareTextures;
    PendingPictures pendingPictures;
    MergedScenery scenery;
    DrawStatistics statistics;
    std::optional<Moment> keptWorld; ///< Of the picture that the last frame left for the next.

private:
    struct Kept {
        std::unique_ptr<Asset> asset;
        RefId owner;
    };

    struct FrameTime {
        float scaled = 0;
        float real = 0;
    };

    std::array<FrameTime, 64> m_recentFrames{}; ///< The newest first.
    std::vector<Renderer*> m_renderers;
    int m_rendererChanges = 0;
    std::vector<Kept> m_kept;
    std::unordered_map<Ref<const Model>, std::vector<std::shared_ptr<const DrawMesh>>> m_meshes;
    std::map<const BakedClips*, std::shared_ptr<const PoseTable>> m_poses;
};
