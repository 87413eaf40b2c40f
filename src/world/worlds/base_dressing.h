#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

class Material;
class ModelRenderer;

/// Shows one of two versions of the base's content, by `EnableNewBaseContent`.
class BaseContentPolytry : public Component {
    void Describe(Fields& fields) override;
    void OnStart() override;

    Ref<Object> originalContent;
    Ref<Object> polyTrialContent;
};

/// Shows one of two sets of props, by `EnableNewProps`.
class PropsPolytry : public Component {
    void Describe(Fields& fields) override;
    void OnStart() override;

    Ref<Object> originalProps;
    Ref<Object> polyTrialProps;
};

/// Shows the detailed surroundings for the intro, and the light ones otherwise.
class DecoMapSwapper : public Component {
public:
    void SetHighPolyDecoMap();
    void SetLowPolyDecoMap();
    void TransitionToLowPoly();
    static void SetAlpha(Material& material, float alpha);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;

    Ref<Object> m_highPolyDecoMap;
    Ref<Object> m_lowPolyDecoMap;
    bool m_TestTransition = false;
};

/// The ground around the base.
class MainGround : public Component {
public:
    /// Changes the ground alone, whatever else shares its material.
    Color GroundColor() const;
    void SetGroundColor(Color color);
    Ref<Material> GroundMaterial() const;
    bool GroundEnabled() const;
    void SetGroundEnabled(bool enabled);

private:
    void OnCreate() override;

    Ref<ModelRenderer> m_meshRenderer;
};

/// The root of the scenery around the base.
class MainOutsideDecoration : public Component {
public:
    bool Enabled() const { return Owner().IsActiveSelf(); }
    /// Switches its whole object.
    void SetEnabled(bool enabled) { Owner().SetActive(enabled); }

private:
    void OnCreate() override;
};

namespace MaterialExtensions {

/// Solid, with holes where its alpha is low.
void ToCutoutMode(Material& material);
/// See-through by its alpha.
void ToFadeMode(Material& material);

} // namespace MaterialExtensions
