#pragma once

#include "engine/canvas/text/text_layout.h"

class CanvasPainter;

struct TextLook {
    Color color;
    Color outlineColor;
    float outline = 0; ///< In ems.
    float drop = 0;    ///< In ems.
};

/// `origin` is the bottom left corner of the layout's box.
void PaintText(CanvasPainter& painter, std::span<const StyledChar> text, const TextLayout& layout, Vec2 origin,
               const TextLook& look);
