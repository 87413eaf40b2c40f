/*
 * Draws a model slot by slot, posed by joint objects or by baked clips. HasJointObjects decides
 * between the two, and binding, bounds and drawing all ask it. SetModel binds the skeleton once
 * the component is created; before that it just stores the model, and OnCreate sends it through
 * SetModel again.
 */
#include "engine/render/model_renderer.h"

#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/render/model.h"

// Early, so that the joints are there for the create hooks of other components.
REGISTER_COMPONENT(ModelRenderer, -20000);
REGISTER_SHORTHAND("model", ModelRenderer, "model");
REGISTER_SHORTHAND("material", ModelRenderer, "material");

void ModelRenderer::SetModel(const Ref<Model>& model) {
    m_model = model;
    if (IsCreated() && HasJointObjects())
        m_skeleton.Bind(Owner(), *m_model);
}

int ModelRenderer::MaterialCount() const {
    return m_model ? static_cast<int>(m_model->Mesh().slots.size()) : 1;
}

DrawBounds ModelRenderer::WorldBounds() const {
    if (!m_model)
        return {Position()};
    const MeshData& mesh = m_model->Mesh();
    DrawBounds local = DrawBounds::Between(mesh.boundsMin, mesh.boundsMax);
    if (m_model->IsJointed()) {
        // Limbs swing out of the rest pose, and a ragdoll's joints fly off without its object.
        constexpr float kReach = 1.3f;
        // The half diagonal serves for each axis, as a limb may swing any way: extents of 1, 2, 2
        // have length 3 and become 3.9 each.
        local.extents = Vec3(glm::length(local.extents) * kReach);
        if (HasJointObjects() && m_skeleton.JointCount() > 1) {
            std::array<Mat4, Model::kMaxJoints> joints;
            m_skeleton.SkinMatrices(std::span(joints).first(m_skeleton.JointCount()));
            // The rest centre stands in for joint 0, and the other joints each carry it to where
            // they have gone. If one takes it 10 along X, the box's centre moves by 5 and its half
            // size grows by 5.
            Bounds centres{local.center, local.center};
            for (int i = 1; i < m_skeleton.JointCount(); ++i)
                centres.Include(joints[i] * Vec4(local.center, 1));
            local = {centres.Centre(), centres.Size() * 0.5f + local.extents};
        }
    }
    return local.Transformed(Owner().WorldMatrix());
}

void ModelRenderer::Draw(DrawContext& context) {
    if (!m_model)
        return;
    std::vector<Mat4> joints(HasJointObjects() ? m_skeleton.JointCount() : 0);
    if (!joints.empty())
        m_skeleton.SkinMatrices(joints);
    // Resizing before the loop keeps the pointers to the records valid while it runs. Records of
    // earlier draws stay in their slots.
    m_merges.resize(MaterialCount());
    for (int slot = 0; slot < MaterialCount(); ++slot)
        context.DrawModel(
            {*m_model, *GetMaterial(slot), &Values(), Owner().WorldMatrix(), slot, joints, m_baked, &m_merges[slot]});
}

void ModelRenderer::Describe(Fields& fields) {
    Renderer::Describe(fields);
    fields.Optional("model", m_model);
}

void ModelRenderer::OnCreate() {
    SetModel(m_model);
}

Ref<Material> ModelRenderer::DefaultMaterial(int /*slot*/) const {
    static Ref<Material> lit;
    if (!lit)
        lit = Assets::Load<Material>("lit");
    return lit;
}

Color ModelRenderer::DefaultColor() const {
    return m_model ? m_model->DefaultTint() : Color::White();
}

bool ModelRenderer::HasJointObjects() const {
    return m_model && m_model->IsJointed() && !m_inCrowd;
}
