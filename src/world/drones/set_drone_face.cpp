#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "engine/render/model_renderer.h"
#include "engine/render/texture.h"

/// Gives the drone an expression for as long as a state of its animator plays.
class SetDroneFace : public StateBehaviour {
    static constexpr int kFaceSlot = 1;

    void Describe(Fields& fields) override { fields.Required("m_texture", m_texture); }

    // The drone and its copy in the inventory share this instance, so the renderer is not kept.
    void OnStateEnter(Animator& animator, const AnimatorStateInfo& /*state*/, int /*layer*/) override {
        animator.GetComponentInChildren<ModelRenderer>()->OwnMaterial(kFaceSlot)->SetMainTexture(m_texture);
    }

    Ref<Texture> m_texture;
};

REGISTER_TYPE(SetDroneFace);
