/*
 * Turns a graphic's colour, gradient and material into a painted element, and answers where it
 * stops touches. `Paint` applies the canvas's alpha and opens the element, then leaves the shapes
 * to the subclass's `PaintIn`. The forms that a gradient can have in data all end up as four
 * corner colours.
 */
#include "engine/canvas/graphic.h"

#include "engine/assets/fields.h"
#include "engine/canvas/drawing/canvas_painter.h"
#include "engine/canvas/rect_transform.h"
#include "engine/render/material.h"

namespace {

struct LinearGradient {
    Color from;
    Color to;
    float angle = 0;

    void Describe(Fields& fields) {
        fields.Required("from", from);
        fields.Required("to", to);
        fields.Optional("angle", angle);
    }
};

} // namespace

CornerColors CornerColors::Linear(Color from, Color to, float degrees) {
    Vec2 way(std::cos(degrees * Math::kDegToRad), std::sin(degrees * Math::kDegToRad));
    // Dividing by the sum of both parts makes the gradient reach its end colours exactly in the
    // corners. At 45 degrees `way` is (0.5, 0.5): the top right gets 1, the bottom left 0 and the
    // other two 0.5.
    way /= std::abs(way.x) + std::abs(way.y);
    const auto at = [&](float x, float y) { return Math::Lerp(from, to, 0.5f + 0.5f * glm::dot(way, Vec2(x, y))); };
    return {at(-1, 1), at(1, 1), at(-1, -1), at(1, -1)};
}

Color CornerColors::At(Vec2 fraction) const {
    return Math::Lerp(Math::Lerp(bottomLeft, bottomRight, fraction.x), Math::Lerp(topLeft, topRight, fraction.x),
                      fraction.y);
}

void Codec<CornerColors>::Read(CornerColors& colors, const Reader& reader) {
    if (reader.IsObject()) {
        const auto linear = reader.As<LinearGradient>();
        colors = CornerColors::Linear(linear.from, linear.to, linear.angle);
    } else if (reader.Size() == 2) {
        const auto [top, bottom] = reader.As<std::array<Color, 2>>();
        colors = {top, top, bottom, bottom};
    } else {
        const auto corners = reader.As<std::array<Color, 4>>();
        colors = {corners[0], corners[1], corners[2], corners[3]};
    }
}

void Graphic::Describe(Fields& fields) {
    fields.Optional("color", m_color);
    fields.Optional("gradient", m_gradient);
    fields.Optional("material", m_material);
    fields.Optional("blocksTouches", m_blocksTouches);
    fields.Operation("SetColor", this, &Graphic::SetColor);
}

void Graphic::Paint(CanvasPainter& painter, const CanvasState& state) const {
    // Alpha is capped before it is faded, so a stored 2 in a group at 0.5 gives 0.5 and not 1.
    const Color color = m_color.WithAlpha(std::min(m_color.a, 1.0f) * state.alpha);
    if (color.a <= 0)
        return;
    const Rect rect = Rectangle().LocalRect();
    painter.BeginElement(state, rect, m_gradient ? &*m_gradient : nullptr, m_material.Get());
    PaintIn(painter, rect, color);
}

std::optional<Rect> Graphic::TouchArea(const CanvasState& state) const {
    // A value that was set wins over both the shape and the canvas. The colour's alpha plays no
    // part.
    if (!m_blocksTouches.value_or(IsSolid() && state.picturesBlockTouches))
        return {};
    return Rectangle().LocalRect();
}
