/*
 * Draws a sprite in its rectangle, or only a part of it while the fill amount is below 1. Radial
 * fills make the painter keep a wedge; straight fills shrink the rectangle of a box, but cut other
 * sprites to the part that is filled.
 */
#include "engine/canvas/image.h"

#include "engine/assets/fields.h"
#include "engine/canvas/drawing/canvas_painter.h"
#include "engine/canvas/drawing/sprite_strokes.h"

REGISTER_COMPONENT(Image, -20000);
REGISTER_SHORTHAND("sprite", Image, "sprite");

void Image::Describe(Fields& fields) {
    Graphic::Describe(fields);
    fields.Optional("sprite", m_sprite);
    fields.Optional("fill", m_fill);
    fields.Optional("fillAmount", m_fillAmount);
    fields.Optional("fillStart", m_fillStart);
    fields.Operation("SetSprite", this, &Image::SetSprite);
    fields.Operation("SetFillAmount", this, &Image::SetFillAmount);
}

void Image::SetTexture(const Ref<Texture> texture) {
    if (m_sprite.GetKind() != Sprite::Kind::Texture)
        m_sprite = {};
    m_sprite.texture = texture;
    m_sprite.awaitsTexture = true;
}

bool Image::IsSolid() const {
    const Sprite::Kind kind = m_sprite.GetKind();
    // A box with a thickness or softness does not count as solid, so by default it lets touches
    // through.
    return kind == Sprite::Kind::Plain || (kind == Sprite::Kind::Box && m_sprite.thickness + m_sprite.softness == 0);
}

// Meant for the four straight fills. At 0.25 of a width of 200, 150 is missing: `FromLeft` takes
// it off the right side and leaves 50.
Rect Image::FilledPart(const Rect& rect) const {
    const int axis = m_fill == Fill::FromLeft || m_fill == Fill::FromRight ? 0 : 1;
    const float missing = rect.Size()[axis] * (1 - m_fillAmount);
    Rect part = rect;
    if (m_fill == Fill::FromLeft || m_fill == Fill::FromBottom)
        part.max[axis] -= missing;
    else
        part.min[axis] += missing;

    // A stub of a bar that is shorter than its own round end also thins, so that it stays inside its track.
    const float thinning = std::min(m_sprite.radius, rect.Size()[1 - axis] / 2) - part.Size()[axis] / 2;
    // With a radius of 20 and a height of 40, a stub 10 long is thinned by 15 on both sides and
    // ends up 10 high.
    if (thinning > 0) {
        part.min[1 - axis] += thinning;
        part.max[1 - axis] -= thinning;
    }
    return part;
}

void Image::PaintIn(CanvasPainter& painter, const Rect& rect, Color color) const {
    if (m_fillAmount <= 0)
        return;
    Rect area = rect;
    if (m_fillAmount < 1) {
        const float sweep = 360 * m_fillAmount;
        // The painter takes a start and a sweep, so an anticlockwise fill starts earlier by its
        // sweep: a quarter from 0 is the wedge from -90 to 0.
        if (m_fill == Fill::Clockwise || m_fill == Fill::Anticlockwise)
            painter.KeepWedge(m_fill == Fill::Clockwise ? m_fillStart : m_fillStart - sweep, sweep);
        else if (m_sprite.GetKind() == Sprite::Kind::Box)
            area = FilledPart(rect);
        else
            painter.KeepPart(FilledPart(rect));
    }
    PaintSprite(painter, m_sprite, area, color);
}
