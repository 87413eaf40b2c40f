#pragma once

#include "engine/canvas/drawing/canvas_painter.h"

struct Sprite;

void PaintSprite(CanvasPainter& painter, const Sprite& sprite, const Rect& area, Color tint);

/// Paints a distance field whose em is `em` units long, grown by `grow` ems all round.
void PaintField(CanvasPainter& painter, const Atlas::Entry& field, Vec2 origin, float em, float grow, Color color,
                bool takesGradient);

/// The colour for an outline that lies behind something translucent. It fades faster, or it would show through.
Color BehindFading(Color outline, float alpha);
