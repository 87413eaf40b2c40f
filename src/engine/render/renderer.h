#pragma once

#include "engine/render/draw_types.h"
#include "engine/render/material_values.h"
#include "engine/scene/component.h"

#include <optional>

class DrawContext;
class Material;

/// Anything on an object that cameras draw, while it is enabled and they see the object's layer.
class Renderer : public Component {
public:
    /// What the slot is drawn with. Changing it changes everything else that uses it, unless it is the renderer's own.
    Ref<Material> GetMaterial(int slot = 0) const;
    /// An empty material stands for the default one.
    void SetMaterial(const Ref<Material>& material, int slot = 0);
    /// A copy of the slot's material for this renderer alone, made on the first call.
    Ref<Material> OwnMaterial(int slot = 0);
    virtual int MaterialCount() const { return 1; }

    /// Values for this renderer alone, which win over its materials'.
    MaterialValues& Values() { return m_values; }
    const MaterialValues& Values() const { return m_values; }
    /// "_Color", as it is drawn.
    Color GetColor() const;
    void SetColor(Color color) { m_values.SetColor(ShaderProperty::MainColor(), color); }
    /// From 0, its own colours, to 1, pure white.
    void SetFlash(float amount);

    /// True when it has nothing to draw just now, so that cameras and canvases can pass it over.
    virtual bool IsBlank() const { return false; }
    virtual DrawBounds WorldBounds() const = 0;
    /// May be called several times a frame, or never; it must not change the game.
    virtual void Draw(DrawContext& context) = 0;

    SortingLayer sortingLayer = SortingLayer::Default; ///< Outside the default one, even opaque things are sorted.
    int sortingOrder = 0;
    bool castShadows = true; ///< Only opaque models do.
    bool receiveShadows = true;

protected:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnEnable() override;
    void OnDisable() override;

    virtual Ref<Material> DefaultMaterial(int slot) const;
    /// Its colour when neither it nor its material gives one.
    virtual Color DefaultColor() const { return Color::White(); }

private:
    friend class RenderSystem;

    std::vector<Ref<Material>> m_materials;
    std::vector<Ref<Material>> m_ownMaterials;
    MaterialValues m_values;
    Ref<Material> m_authoredMaterial;
    std::optional<Color> m_authoredColor;
    int m_listed = -1; ///< Its place among the system's renderers.
};
