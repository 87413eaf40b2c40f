/*
 * Turns one sprite into strokes for the canvas painter, with a routine for each kind that needs
 * more than a single stroke. Strokes are painted from back to front, so outlines come before the
 * bodies they surround. The painter must already have begun the element, since several routines
 * ask it how many pixels a unit covers to choose a level of detail or the width of an edge.
 */
#include "engine/canvas/drawing/sprite_strokes.h"

#include "engine/canvas/sprite.h"
#include "engine/render/texture.h"

namespace {

/// In square canvas units. Above this the middle of a box is worth a cheap stroke of its own.
constexpr float kLargeArea = 300 * 300;
/// The furthest that the gloss reaches down from the outline; see `canvas.glsl`.
constexpr float kGlossDepth = 62;
constexpr float kSmoothingPixels = 2;
// Passed as the thickness of a box that has none, which is one filled to its middle.
constexpr float kSolid = 1e6f;

Color BodyColor(const Sprite& sprite, Color tint) {
    const Color color = sprite.color * tint;
    // The weights add up to 1, so white stays white. The tint is already in the colour and is
    // greyed with it.
    const float light = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
    return sprite.grey ? Color{light, light, light, color.a} : color;
}

/// The largest rectangle of that shape in the middle of `area`.
Rect FitInside(const Rect& area, Vec2 shape) {
    // The tighter side decides: a square shape in an area of 200 by 100 becomes 100 by 100 in the
    // middle.
    const Vec2 half = shape * std::min(area.Width() / shape.x, area.Height() / shape.y) / 2.0f;
    return {area.Centre() - half, area.Centre() + half};
}

void PaintBox(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint) {
    // A radius of 40 in a box of 80 by 30 is cut to 15, where the round ends meet.
    const float radius = std::min({sprite.radius, area.Width() / 2, area.Height() / 2});
    const Vec2 shape(radius, sprite.outline);
    Stroke stroke{Brush::Box, area, BodyColor(sprite, tint)};
    // With equal ends the coordinates do not vary across the stroke, so they carry the radius and
    // outline unchanged to each vertex, whichever piece of the box is painted.
    stroke.uv = {shape, shape};
    stroke.detail = {sprite.lip, sprite.gloss, sprite.softness, sprite.thickness > 0 ? sprite.thickness : kSolid};
    stroke.outlineColor = sprite.outlineColor.WithAlpha(sprite.outlineColor.a * tint.a);

    // A rectangle this far in clears the round corners and all that is drawn along the edge.
    const float edge = radius * 0.3f + sprite.outline + sprite.softness + sprite.thickness +
                       kSmoothingPixels / std::max(painter.PixelsPerUnit(), 0.01f);
    // On its diagonal, a round corner's arc is about 0.293 of the radius away from both sides, so
    // 0.3 just clears it. Gloss needs extra room at the top, and the lip at the bottom.
    const Rect middle = Insets{edge, edge + (sprite.gloss > 0 ? kGlossDepth : 0), edge, edge + sprite.lip}.Shrink(area);
    if (middle.Width() <= 0 || middle.Width() * middle.Height() < kLargeArea)
        return painter.Paint(stroke);

    // A box with a thickness is hollow, so its middle stays unpainted.
    if (sprite.thickness <= 0)
        painter.Paint({Brush::Flat, middle, stroke.color});
    // Bands along the bottom and top take the full width, and the left and right pieces fit
    // between them. Nothing overlaps, so a translucent colour is not blended twice. The shape
    // rectangle still describes the whole box, which keeps the pieces parts of one outline.
    for (const Rect& side : {Rect{area.min, {area.max.x, middle.min.y}}, Rect{{area.min.x, middle.max.y}, area.max},
                             Rect{{area.min.x, middle.min.y}, {middle.min.x, middle.max.y}},
                             Rect{{middle.max.x, middle.min.y}, {area.max.x, middle.max.y}}}) {
        stroke.area = side;
        painter.Paint(stroke);
    }
}

void PaintIcon(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint) {
    const Rect square = FitInside(area, Vec2(1));
    const float texelsPerPixel = Atlas::kIconTexels / std::max(square.Height() * painter.PixelsPerUnit(), 1.0f);
    // A square 40 pixels high gives 128 / 40 = 3.2 texels per pixel, whose logarithm is 1.68; with
    // 0.2 added it rounds down to level 1. The addition moves on to the smaller picture a little
    // early.
    const int level = std::clamp(Math::FloorToInt(std::log2(texelsPerPixel) + 0.2f), 0, Atlas::kIconLevels - 1);
    const Atlas::Entry& icon = painter.GetAtlas().Icon(sprite.icon, level);
    // The icon's box is in ems, and one em is the side of the square.
    const Rect placed{square.min + icon.box.min * square.Size(), square.min + icon.box.max * square.Size()};
    painter.Paint({Brush::Picture, placed, sprite.color * tint, icon.page, icon.uv, {sprite.grey, 0, 1, 0}});
}

void PaintSymbol(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint) {
    Atlas& atlas = painter.GetAtlas();
    const Atlas::Entry& field = sprite.icon ? atlas.Silhouette(sprite.icon) : atlas.Polygon(sprite.polygon);
    const Rect square = FitInside(area, Vec2(1));
    const float em = square.Width();
    if (sprite.outline > 0) {
        const Color ink = BehindFading(sprite.outlineColor, tint.a);
        // With a lip the outline is painted twice, first lowered by the lip and then in place, and
        // the body covers the middle of both.
        if (sprite.lip > 0)
            PaintField(painter, field, square.min - Vec2(0, sprite.lip), em, sprite.outline / em, ink, false);
        PaintField(painter, field, square.min, em, sprite.outline / em, ink, false);
    }
    PaintField(painter, field, square.min, em, 0, BodyColor(sprite, tint), true);
}

void PaintTexture(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint) {
    if (!sprite.texture)
        return;
    const Vec2 texels = sprite.texture->Size();
    const Vec4 detail(sprite.grey, sprite.silhouette, sprite.texture.As<RenderTexture>() ? 1 : 0, 0);
    Stroke stroke{Brush::Picture, area, sprite.color * tint, sprite.texture, {{0, 0}, {1, 1}}, detail};
    if (sprite.border == Insets{}) {
        stroke.area = sprite.stretch ? area : FitInside(area, texels);
        return painter.Paint(stroke);
    }
    // The borders give way when the area is too small for them.
    const Vec2 squeeze = glm::min(area.Size() / glm::max(sprite.border.Total(), 1.0f), 1.0f);
    const Vec2 low(sprite.border.left, sprite.border.bottom), high(sprite.border.right, sprite.border.top);
    const std::array<Vec2, 4> cuts{area.min, area.min + low * squeeze, area.max - high * squeeze, area.max};
    // These use the full borders even when the area squeezes them, so a smaller corner still shows
    // its whole picture.
    const std::array<Vec2, 4> uvs{Vec2(0), low / texels, 1.0f - high / texels, Vec2(1)};
    for (std::size_t y = 0; y < 3; ++y) {
        for (std::size_t x = 0; x < 3; ++x) {
            stroke.area = {{cuts[x].x, cuts[y].y}, {cuts[x + 1].x, cuts[y + 1].y}};
            stroke.uv = {{uvs[x].x, uvs[y].y}, {uvs[x + 1].x, uvs[y + 1].y}};
            painter.Paint(stroke);
        }
    }
}

void PaintModel(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint) {
    // Perspective makes a sign beside the camera huge, and it would ask for the largest of stills.
    if (painter.IsFarOutOfView())
        return;
    // The longer side is measured in screen pixels, so a model shown larger gets a finer picture.
    const auto picture =
        painter.GetAtlas().ModelPicture(sprite.still, std::max(area.Width(), area.Height()) * painter.PixelsPerUnit());
    // The room for the outline is taken off first, so that the shifted stamps stay within the
    // area.
    const Rect placed = FitInside({area.min + sprite.outline, area.max - sprite.outline}, picture->Size());
    const Rect whole{{0, 0}, {1, 1}};
    // The outline is the model's silhouette, stamped in a circle behind it.
    constexpr int kStamps = 8;
    for (int i = 0; i < kStamps && sprite.outline > 0; ++i) {
        const float angle = 2 * Math::kPi * float(i) / kStamps;
        const Vec2 shift = Vec2(std::cos(angle), std::sin(angle)) * sprite.outline;
        // The closing false keeps the element's gradient off the outline.
        painter.Paint({Brush::Picture,
                       {placed.min + shift, placed.max + shift},
                       BehindFading(sprite.outlineColor, tint.a),
                       picture,
                       whole,
                       {0, 1, 1, 0},
                       {},
                       false});
    }
    painter.Paint(
        {Brush::Picture, placed, sprite.color * tint, picture, whole, {sprite.grey, sprite.silhouette, 1, 0}});
}

} // namespace

void PaintSprite(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint) {
    // Stops empty areas before a routine fetches atlas pictures that nothing would show.
    if (!(area.Width() > 0 && area.Height() > 0))
        return;
    switch (sprite.GetKind()) {
    case Sprite::Kind::Plain:
        return painter.Paint({Brush::Flat, area, BodyColor(sprite, tint)});
    case Sprite::Kind::Box:
        // The area can differ from the element's rectangle, and the corners must follow the area.
        painter.SetShapeRect(area);
        return PaintBox(painter, sprite, area, tint);
    case Sprite::Kind::Radiance:
        painter.SetShapeRect(area);
        return painter.Paint(
            {Brush::Radiance, area, BodyColor(sprite, tint), {}, {Vec2(sprite.rays), Vec2(sprite.rays)}});
    case Sprite::Kind::Icon:
        return PaintIcon(painter, sprite, area, tint);
    case Sprite::Kind::Symbol:
        return PaintSymbol(painter, sprite, area, tint);
    case Sprite::Kind::Model:
        return PaintModel(painter, sprite, area, tint);
    case Sprite::Kind::Texture:
        return PaintTexture(painter, sprite, area, tint);
    }
}

void PaintField(CanvasPainter& painter, const Atlas::Entry& field, Vec2 origin, float em, float grow, Color color,
                bool takesGradient) {
    if (!field.page)
        return;
    // The field is cut down to what can get ink, plus a little for the smoothed edge.
    constexpr float kEdgeRoom = 0.05f;
    // The field holds no distances beyond its spread, so a wider outline is held just short of it.
    grow = std::min(grow, Font::kFieldSpread * 0.85f);
    // Were the spread 0.2 ems, a growth of 0.05 would leave 0.1 to trim from each side.
    const float trim = std::max(Font::kFieldSpread - grow - kEdgeRoom, 0.0f);
    const Vec2 uvPerEm = field.uv.Size() / field.box.Size();
    const Rect area{origin + (field.box.min + trim) * em, origin + (field.box.max - trim) * em};
    // The same trim in texture units keeps the shape where it was.
    const Rect uv{field.uv.min + trim * uvPerEm, field.uv.max - trim * uvPerEm};
    const float valuePerEm = 0.5f / Font::kFieldSpread;
    // The first number is the field value where ink begins. It is 0.5 at the shape's own edge, and
    // growing by half the spread lowers it to 0.25. The second is how much the value changes per
    // unit of texture coordinate.
    const Vec4 detail(0.5f - grow * valuePerEm, valuePerEm / uvPerEm.x, 0, 0);
    painter.Paint({Brush::Field, area, color, field.page, uv, detail, {}, takesGradient});
}

Color BehindFading(Color outline, float alpha) {
    // The outline also lies beneath the body and would shine through as it fades. Cubing the alpha
    // makes it vanish sooner: at 0.5 only 0.125 of it is left, while at 1 it is unchanged.
    return outline.WithAlpha(outline.a * alpha * alpha * alpha);
}
