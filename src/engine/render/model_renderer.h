#pragma once

#include "engine/animation/skeleton.h"
#include "engine/render/draw_context.h"
#include "engine/render/merged_scenery.h"
#include "engine/render/renderer.h"

/// Shows a model; `"model": "tree"` on an object is short for it. The joints of a jointed model become objects below
/// this one, and it is drawn as they stand. Models that stand still are merged into one draw without being told to.
class ModelRenderer : public Renderer {
public:
    Ref<Model> GetModel() const { return m_model; }
    void SetModel(const Ref<Model>& model);

    /// Poses it from baked clips instead of joint objects, as one of a crowd. Called before the create hook, it also
    /// saves making those objects.
    void SetBakedPose(const BakedPose& pose) {
        m_baked = pose;
        m_inCrowd = true;
    }

    int MaterialCount() const override;
    DrawBounds WorldBounds() const override;
    void Draw(DrawContext& context) override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    Ref<Material> DefaultMaterial(int slot) const override;
    Color DefaultColor() const override;

private:
    bool HasJointObjects() const;

    Ref<Model> m_model;
    Skeleton m_skeleton;
    BakedPose m_baked;
    bool m_inCrowd = false;
    std::vector<MergeRecord> m_merges; ///< One for each slot.
};
