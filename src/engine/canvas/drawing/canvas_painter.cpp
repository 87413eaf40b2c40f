/*
 * Gathers strokes into batches and hands them to the draw context in as few calls as their
 * overlaps allow. Between Begin and End, each element calls BeginElement, may then set a shape
 * rectangle, a part or a wedge, and paints. Paint cuts the stroke, finds it a batch and appends
 * quads in canvas space. Flush draws the batches in order; End calls it, and so does
 * PaintRenderer, so that a model lands on top of the strokes before it.
 */
#include "engine/canvas/drawing/canvas_painter.h"

#include "engine/canvas/graphic.h"
#include "engine/render/draw_context.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"

namespace {

// Indexed by the value of Brush, so the order must follow the enum.
constexpr std::array kBrushShaders{"canvas/flat", "canvas/box", "canvas/radiance", "canvas/field", "canvas/picture"};
/// Two triangles would show their diagonal in a four-corner gradient.
constexpr int kGradientCells = 4;
/// A model cannot be drawn faintly, so it shows only while what it stands in is the clearer half of a fade.
constexpr float kFaintestWithModels = 0.5f;

/// What is left of a convex polygon on the side of a line that `normal` points to.
std::vector<Vec2> CutByLine(const std::vector<Vec2>& polygon, Vec2 through, Vec2 normal) {
    std::vector<Vec2> kept;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vec2& from = polygon[i];
        const Vec2& to = polygon[(i + 1) % polygon.size()];
        const float fromSide = glm::dot(from - through, normal), toSide = glm::dot(to - through, normal);
        if (fromSide >= 0)
            kept.push_back(from);
        // The edge crosses the line here. Sides of 3 and -1 put the cut 3/4 of the way along, and
        // since one side is negative and the other is not, the divisor cannot be zero.
        if ((fromSide >= 0) != (toSide >= 0))
            kept.push_back(glm::mix(from, to, fromSide / (fromSide - toSide)));
    }
    return kept;
}

/// The way in which a clock's hand at that angle is moving.
Vec2 ClockwiseAt(float degrees) {
    // At 0 degrees the hand points up and moves right, (1, 0); at 90 it points right and moves
    // down, (0, -1).
    return {std::cos(degrees * Math::kDegToRad), -std::sin(degrees * Math::kDegToRad)};
}

} // namespace

void CanvasPainter::Begin(DrawContext& context, const Mat4& canvasToWorld, Depth depth) {
    m_context = &context;
    m_canvasToWorld = canvasToWorld;
    m_canvasToClip = context.ViewProjection() * canvasToWorld;
    m_depth = depth;
    // Whatever was drawn before this canvas may have left depth behind, so its first model must
    // clear it when depth is ignored.
    m_depthIsFresh = false;
    m_batchCount = 0;
}

void CanvasPainter::End() {
    Flush();
    // Otherwise the clip of the last draw would stay on the context for whoever draws next.
    m_context->SetClip({});
    m_context = nullptr;
}

void CanvasPainter::BeginElement(const CanvasState& state, const Rect& rect, const CornerColors* gradient,
                                 const Material* material) {
    m_state = state;
    // The element's rectangle places gradients and the middle of a wedge, and the shape rectangle
    // feeds the shader. They start out equal, and only the second can be changed by SetShapeRect.
    m_rect = m_shapeRect = rect;
    m_gradient = gradient;
    m_material = material;
    m_part.reset();
    m_wedge.reset();
}

float CanvasPainter::PixelsPerUnit() const {
    // Measures one unit along the element's x axis on the screen. The axis has a w of 0, so adding
    // it to the origin gives another point. Under perspective the result holds near the origin
    // only.
    const Vec4 origin = m_state.toCanvas[3];
    return glm::distance(ToPixels(origin), ToPixels(origin + m_state.toCanvas[0]));
}

bool CanvasPainter::IsFarOutOfView() const {
    const Vec2 target = m_context->TargetSize();
    // On a target 1000 pixels wide the middle is at 500, so an origin at -500 or 1500 counts as
    // out. Only the origin is tested, not the element's extent.
    const Vec2 fromMiddle = glm::abs(ToPixels(m_state.toCanvas[3]) - target / 2.0f);
    return m_context->GetCamera() && !glm::all(glm::lessThan(fromMiddle, target));
}

void CanvasPainter::Paint(const Stroke& stroke) {
    const Rect area =
        m_part ? Rect{glm::max(stroke.area.min, m_part->min), glm::min(stroke.area.max, m_part->max)} : stroke.area;
    // A part that lies beside the stroke leaves a negative size, and this form of the test turns
    // away NaN as well.
    if (!(area.Width() > 0 && area.Height() > 0) || m_state.IsClippedAway(area))
        return;
    const Rect bounds = m_state.BoundsOf(area);
    if (const float veil = VeilOf(stroke, bounds); veil > 0) {
        // The waiting batches would be hidden completely by this stroke, so they are dropped
        // before they cost a draw.
        if (veil == 1)
            m_batchCount = 0;
        m_context->Veil(veil);
    }
    Batch& batch = BatchFor(stroke, bounds, m_state.clip);
    batch.covered.push_back(bounds);

    // A gradient splits the stroke into 4 by 4 cells, so colours are worked out at 25 points and
    // not just at the corners.
    const int cells = m_gradient && !stroke.texture ? kGradientCells : 1;
    const auto corner = [&](int x, int y) { return glm::mix(area.min, area.max, Vec2(x, y) / float(cells)); };
    for (int y = 0; y < cells; ++y) {
        for (int x = 0; x < cells; ++x)
            AddCell(batch, stroke, {corner(x, y), corner(x + 1, y + 1)});
    }
}

float CanvasPainter::VeilOf(const Stroke& stroke, const Rect& bounds) const {
    // Only for an upright element are the bounds the very area that gets painted; a turned one
    // would leave their corners bare.
    const bool isUpright = m_state.toCanvas[0].y == 0 && m_state.toCanvas[1].x == 0;
    if (m_context->GetCamera() || stroke.brush != Brush::Flat || m_material || m_wedge || !isUpright)
        return 0;
    Rect shown = bounds;
    if (m_state.clip)
        shown = {glm::max(shown.min, m_state.clip->min), glm::min(shown.max, m_state.clip->max)};
    // A pixel is filled when its middle is.
    constexpr float kSlack = 0.4f;
    // The first pixel's middle is at 0.5, so a low edge at 0.3 still fills it. On a target 1000
    // wide the high edge has to reach 999.6.
    const Vec2 low = ToPixels(Vec4(shown.min, 0, 1)), high = ToPixels(Vec4(shown.max, 0, 1));
    if (glm::any(glm::greaterThan(low, Vec2(kSlack))) ||
        glm::any(glm::lessThan(high, Vec2(m_context->TargetSize()) - kSlack)))
        return 0;

    constexpr float kOpaque = 0.998f;
    // The faintest corner decides, since the veil must hold for each pixel. Values above the limit
    // become exactly 1, which Paint compares with.
    float alpha = stroke.color.a;
    if (m_gradient && stroke.takesGradient)
        alpha *= std::min(
            {m_gradient->topLeft.a, m_gradient->topRight.a, m_gradient->bottomLeft.a, m_gradient->bottomRight.a});
    return alpha > kOpaque ? 1 : alpha;
}

CanvasPainter::Batch& CanvasPainter::BatchFor(const Stroke& stroke, const Rect& bounds,
                                              const std::optional<Rect>& clip) {
    // Looks from the latest batch backwards. The background of a second card can pass over the
    // letters of the first and join its background, as long as the cards do not overlap. A batch
    // of the same kind accepts even overlapping strokes, because its quads keep their order. The
    // reference holds only until the next call, which may grow the list.
    for (std::size_t i = m_batchCount; i-- > 0;) {
        Batch& batch = m_batches[i];
        if (batch.brush == stroke.brush && batch.texture == stroke.texture && batch.material == m_material &&
            batch.clip == clip)
            return batch;
        if (std::ranges::any_of(batch.covered, [&](const Rect& covered) { return covered.Overlaps(bounds); }))
            break;
    }
    if (m_batchCount == m_batches.size())
        m_batches.emplace_back();
    Batch& batch = m_batches[m_batchCount++];
    batch.brush = stroke.brush;
    batch.texture = stroke.texture;
    batch.material = m_material;
    batch.clip = clip;
    batch.vertices.clear();
    batch.covered.clear();
    return batch;
}

void CanvasPainter::AddCell(Batch& batch, const Stroke& stroke, const Rect& cell) const {
    const std::array<Vec2, 4> corners{cell.min, Vec2(cell.max.x, cell.min.y), cell.max, Vec2(cell.min.x, cell.max.y)};
    if (!m_wedge) {
        for (const Vec2& corner : corners)
            batch.vertices.push_back(VertexAt(stroke, corner));
        return;
    }
    // Each half of a wedge is convex.
    const float half = m_wedge->y / 2;
    // Two lines can enclose 180 degrees at most, so a sweep of 270 is cut as two of 135.
    for (const float start : {m_wedge->x, m_wedge->x + half}) {
        const auto polygon = CutByLine(CutByLine({corners.begin(), corners.end()}, m_rect.Centre(), ClockwiseAt(start)),
                                       m_rect.Centre(), -ClockwiseAt(start + half));
        // Fans the polygon out from its first corner, two triangles to a quad. Five corners give
        // 0, 1, 2, 3 and 0, 3, 4, 4, where the repeated corner turns the last quad into a
        // triangle. Fewer than three corners give nothing.
        for (std::size_t i = 1; i + 1 < polygon.size(); i += 2) {
            for (const std::size_t corner : {std::size_t(0), i, i + 1, std::min(i + 2, polygon.size() - 1)})
                batch.vertices.push_back(VertexAt(stroke, polygon[corner]));
        }
    }
}

StreamVertex CanvasPainter::VertexAt(const Stroke& stroke, Vec2 point) const {
    Color color = stroke.color;
    // The gradient runs over the whole element, not over each stroke, and a size below 1 counts as
    // 1 to avoid a division by zero.
    if (m_gradient && stroke.takesGradient)
        color = color * m_gradient->At((point - m_rect.min) / glm::max(m_rect.Size(), 1.0f));
    // Texture coordinates follow the point's place in the uncut stroke, so a part or wedge cuts
    // the picture off and does not squeeze it.
    return {m_state.toCanvas * Vec4(point, 0, 1),
            stroke.uv.min + stroke.uv.Size() * (point - stroke.area.min) / stroke.area.Size(),
            color.ToVec4(),
            Vec4(point - m_shapeRect.Centre(), m_shapeRect.Size() / 2.0f),
            stroke.detail,
            stroke.outlineColor.ToVec4()};
}

void CanvasPainter::PaintRenderer(Renderer& renderer, const CanvasState& state) {
    if (state.alpha < kFaintestWithModels)
        return;
    // The clip is in canvas space, so the world bounds are brought back there for the comparison.
    const DrawBounds bounds = renderer.WorldBounds().Transformed(glm::inverse(m_canvasToWorld));
    if (state.clip && !state.clip->Overlaps({bounds.Min(), bounds.Max()}))
        return;
    Flush();
    ApplyClip(state.clip);
    // Models that follow one another share their depth, as a figure and the gun in its hand must.
    if (m_depth == Depth::Ignore && !std::exchange(m_depthIsFresh, true))
        m_context->ClearDepth();
    m_context->DrawRenderer(renderer);
}

void CanvasPainter::Flush() {
    for (std::size_t i = 0; i < m_batchCount; ++i) {
        Draw(m_batches[i]);
        // These strokes leave older depth in place, which could hide the next model although it
        // belongs on top. Marking the depth as stale makes that model clear it.
        m_depthIsFresh = false;
    }
    m_batchCount = 0;
}

void CanvasPainter::Draw(const Batch& batch) {
    static const ShaderProperty kBrush("_Brush");
    MaterialValues values;
    values.SetFloat(kBrush, static_cast<float>(batch.brush));
    if (batch.texture)
        values.SetTexture(ShaderProperty::MainTexture(), batch.texture);
    ApplyClip(batch.clip);
    m_context->DrawQuads(MaterialFor(batch), &values, batch.vertices, m_canvasToWorld);
}

Material& CanvasPainter::MaterialFor(const Batch& batch) {
    const auto brush = static_cast<std::size_t>(batch.brush);
    // An element's material is copied into the borrowed one, so the settings below do not alter
    // the original. They must follow the copy, which would overwrite them.
    Ref<Material>& material = batch.material ? m_borrowed : m_brushMaterials[brush];
    if (!material)
        material = Material::Create(kBrushShaders[brush]);
    if (batch.material)
        *material = *batch.material;
    material->blend = BlendMode::Premultiplied;
    material->depthTest = m_depth == Depth::Test;
    material->SetWritesDepth(false);
    return *material;
}

void CanvasPainter::ApplyClip(const std::optional<Rect>& clip) {
    if (!clip)
        return m_context->SetClip({});
    // A clip whose maximum lies below its minimum is flattened to nothing first; otherwise sorting
    // the two corners below would turn it into a real opening.
    const Vec2 low = ToPixels(Vec4(clip->min, 0, 1)), high = ToPixels(Vec4(glm::max(clip->min, clip->max), 0, 1));
    m_context->SetClip(ClipRect{glm::min(low, high), glm::max(low, high)});
}

Vec2 CanvasPainter::ToPixels(const Vec4& inCanvas) const {
    const Vec4 clip = m_canvasToClip * inCanvas;
    // Maps -1 to 1 onto 0 to the target's size. The lower limit on w keeps points at or behind the
    // camera from dividing by zero or changing sides.
    return (Vec2(clip) / std::max(clip.w, 1e-6f) * 0.5f + 0.5f) * Vec2(m_context->TargetSize());
}
