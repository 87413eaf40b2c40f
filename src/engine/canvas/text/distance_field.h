#pragma once

#include "engine/canvas/text/font.h"

/// Turns a coverage picture into a signed distance field with one pixel for every `oversample` (odd) squared of the
/// source, grown on all sides by Font::kFieldSpread.
GlyphBitmap MakeDistanceField(const GlyphBitmap& coverage, int oversample);
