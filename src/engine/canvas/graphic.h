#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/math/color.h"

class Material;
class Reader;
template <class T>
struct Codec;

/// A gradient across a rectangle. In data: [top, bottom], [top left, top right, bottom left, bottom right], or
/// {"from": colour, "to": colour, "angle": degrees}.
struct CornerColors {
    Color topLeft;
    Color topRight;
    Color bottomLeft;
    Color bottomRight;

    /// At 0 degrees it runs from left to right, at 90 upward.
    static CornerColors Linear(Color from, Color to, float degrees);
    /// (0, 0) is the bottom left corner.
    Color At(Vec2 fraction) const;
};

template <>
struct Codec<CornerColors> {
    static void Read(CornerColors& colors, const Reader& reader);
};

/// Something that a canvas draws in its object's rectangle: an image or a text.
class Graphic : public CanvasElement {
public:
    Color GetColor() const { return m_color; }
    void SetColor(Color color) { m_color = color; }
    float Alpha() const { return m_color.a; }
    void SetAlpha(float alpha) { m_color.a = alpha; }

    /// Multiplies the colour.
    const std::optional<CornerColors>& GetGradient() const { return m_gradient; }
    void SetGradient(const std::optional<CornerColors>& gradient) { m_gradient = gradient; }

    /// Null for the canvas's own. Its shader includes `canvas.glsl`; blending and depth are the canvas's to choose.
    Ref<Material> GetMaterial() const { return m_material; }
    void SetMaterial(const Ref<Material> material) { m_material = material; }

    /// Unless it is set, boxes and plain rectangles of screen canvases stop fingers, even unseen, and nothing else
    /// does.
    void SetBlocksTouches(bool blocks) { m_blocksTouches = blocks; }

    void Paint(CanvasPainter& painter, const CanvasState& state) const final;
    std::optional<Rect> TouchArea(const CanvasState& state) const final;

protected:
    void Describe(Fields& fields) override;

private:
    virtual bool IsSolid() const { return false; }
    /// `color` has the alpha of the groups around it applied.
    virtual void PaintIn(CanvasPainter& painter, const Rect& rect, Color color) const = 0;

    Color m_color;
    std::optional<CornerColors> m_gradient;
    Ref<Material> m_material;
    std::optional<bool> m_blocksTouches;
};
