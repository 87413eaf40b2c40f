#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/drawing/atlas.h"
#include "engine/math/color.h"
#include "engine/render/draw_types.h"

#include <array>

class DrawContext;
class Material;
class Renderer;
struct CornerColors;

/// The functions of `canvas.glsl`. Each has a shader of its own, since a software rasteriser pays for every branch.
enum class Brush { Flat, Box, Radiance, Field, Picture };

/// One rectangle of an element, in the element's space.
struct Stroke {
    Brush brush = Brush::Flat;
    Rect area;
    Color color;
    Ref<Texture> texture{};
    Rect uv{};
    Vec4 detail{0};
    Color outlineColor{};
    bool takesGradient = true;
};

/// Turns the elements of a canvas into few draws. A stroke joins the latest batch of its kind unless something that it
/// overlaps has been painted since, so a list of cards costs as many draws as one card does.
class CanvasPainter {
public:
    enum class Depth { Ignore, Test };

    void Begin(DrawContext& context, const Mat4& canvasToWorld, Depth depth);
    void End();

    /// The pointers stay valid until the canvas ends.
    void BeginElement(const CanvasState& state, const Rect& rect, const CornerColors* gradient,
                      const Material* material);
    /// The rectangle that boxes and glows are shaped to, when it is not the element's.
    void SetShapeRect(const Rect& rect) { m_shapeRect = rect; }
    /// These two cut the rest of the element's strokes. Angles are clockwise from the top, about its middle.
    void KeepPart(const Rect& part) { m_part = part; }
    void KeepWedge(float startDegrees, float sweepDegrees) { m_wedge = Vec2(startDegrees, sweepDegrees); }
    void Paint(const Stroke& stroke);
    void PaintRenderer(Renderer& renderer, const CanvasState& state);

    /// About how many pixels a unit of the element covers.
    float PixelsPerUnit() const;
    /// Whether the element stands in the world, more than half a screen beside what the camera sees.
    bool IsFarOutOfView() const;
    Atlas& GetAtlas() { return m_atlas; }

private:
    struct Batch {
        Brush brush = Brush::Flat;
        Ref<Texture> texture;
        const Material* material = nullptr;
        std::optional<Rect> clip;
        std::vector<StreamVertex> vertices;
        std::vector<Rect> covered;
    };

    /// How much the stroke hides of every pixel of the screen.
    float VeilOf(const Stroke& stroke, const Rect& bounds) const;
    Batch& BatchFor(const Stroke& stroke, const Rect& bounds, const std::optional<Rect>& clip);
    void AddCell(Batch& batch, const Stroke& stroke, const Rect& cell) const;
    StreamVertex VertexAt(const Stroke& stroke, Vec2 point) const;
    void Flush();
    void Draw(const Batch& batch);
    Material& MaterialFor(const Batch& batch);
    void ApplyClip(const std::optional<Rect>& clip);
    Vec2 ToPixels(const Vec4& inCanvas) const;

    Atlas m_atlas;
    std::array<Ref<Material>, 5> m_brushMaterials;
    Ref<Material> m_borrowed;     ///< An element's own material, with the canvas's blending.
    std::vector<Batch> m_batches; ///< Kept for their memory; the first `m_batchCount` are in use.
    std::size_t m_batchCount = 0;

    DrawContext* m_context = nullptr;
    Mat4 m_canvasToWorld;
    Mat4 m_canvasToClip;
    Depth m_depth = Depth::Ignore;
    bool m_depthIsFresh = false;

    CanvasState m_state;
    Rect m_rect;
    Rect m_shapeRect;
    const CornerColors* m_gradient = nullptr;
    const Material* m_material = nullptr;
    std::optional<Rect> m_part;
    std::optional<Vec2> m_wedge;
};
