/*
 * Draws laid-out text in layers: the dropped outline, the outline around the letters, then their
 * faces. A last pass over the same characters adds what is not a letter, inline pictures and
 * strike lines. `text` and `layout.characters` are walked with one index, so the layout must hold
 * an entry for each character.
 */
#include "engine/canvas/drawing/text_strokes.h"

#include "engine/canvas/drawing/sprite_strokes.h"
#include "engine/canvas/sprite.h"

namespace {

constexpr float kBoldGrowth = 0.015f;
constexpr float kStrikeThickness = 0.09f;

bool IsBlank(char32_t code) {
    return code <= ' ' || code == 0xa0 || code == 0x202f;
}

// A negative `styled.sprite` means that the character itself names the picture, by its code. When
// no inline sprite is found, nothing is painted.
void PaintPicture(CanvasPainter& painter, const StyledChar& styled, Vec2 centre, float em, float alpha) {
    Sprite emoji;
    emoji.icon = styled.code;
    const Sprite* sprite = styled.sprite >= 0 ? InlineSprite(styled.sprite) : &emoji;
    const float half = em * TextLayout::kPictureSize / 2;
    if (sprite)
        PaintSprite(painter, *sprite, {centre - half, centre + half}, Color::White().WithAlpha(alpha));
}

} // namespace

void PaintText(CanvasPainter& painter, std::span<const StyledChar> text, const TextLayout& layout, Vec2 origin,
               const TextLook& look) {
    const auto faceColor = [&](const StyledChar& styled) {
        return styled.color ? styled.color->WithAlpha(styled.color->a * look.color.a) : look.color;
    };
    // Layer by layer over the whole text, so that no letter's outline covers its neighbour.
    const auto paintLetters = [&](bool face, float drop) {
        for (std::size_t i = 0; i < text.size(); ++i) {
            const TextLayout::Placed& placed = layout.characters[i];
            if (placed.isPicture || IsBlank(text[i].code))
                continue;
            const Color color = faceColor(text[i]);
            // Bold grows the outline as well as the face, so the rim keeps its width: with an
            // outline of 0.1, the outline grows by 0.115 and the face by 0.015.
            const float grow = (face ? 0 : look.outline) + (text[i].bold ? kBoldGrowth : 0);
            PaintField(painter, painter.GetAtlas().Letter(text[i].code),
                       origin + placed.pen - Vec2(0, drop * placed.em), placed.em, grow,
                       face ? color : BehindFading(look.outlineColor, color.a), face);
        }
    };
    // The drop is the outline painted again further down, so text without an outline has none.
    if (look.outline > 0 && look.drop > 0)
        paintLetters(false, look.drop);
    if (look.outline > 0)
        paintLetters(false, 0);
    paintLetters(true, 0);

    for (std::size_t i = 0; i < text.size(); ++i) {
        const TextLayout::Placed& placed = layout.characters[i];
        const Vec2 centre = origin + placed.pen + Vec2(placed.advance, placed.em * Font::CapHeight()) / 2.0f;
        // Half the strike's size. It spans the full advance, so the lines of struck neighbours
        // join up.
        const Vec2 strike = Vec2(placed.advance, placed.em * kStrikeThickness) / 2.0f;
        if (placed.isPicture)
            PaintPicture(painter, text[i], centre, placed.em, look.color.a);
        if (text[i].struck)
            painter.Paint({Brush::Flat, {centre - strike, centre + strike}, faceColor(text[i])});
    }
}
