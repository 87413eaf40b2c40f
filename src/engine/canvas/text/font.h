#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <vector>

/// Pixels of one glyph or icon, bottom row first, and the box that they cover in ems from the pen on the baseline.
struct GlyphBitmap {
    glm::ivec2 size{0};
    glm::vec2 min{0}, max{0};
    std::vector<uint8_t> pixels;
};

/// The game's two typefaces: the letters, which are drawn from distance fields, and the colour icons. Metrics need no
/// graphics, and nothing is rasterised until it is asked for. Lengths are in ems.
namespace Font {

/// How far a distance field reaches either side of the edge, which bounds the width of an outline.
inline constexpr float kFieldSpread = 0.2f;

bool HasLetter(char32_t code);
bool HasIcon(char32_t code);
float Advance(char32_t code);
float Kerning(char32_t left, char32_t right);
float CapHeight();

/// One byte a pixel, 128 on the edge and more inside.
GlyphBitmap LetterField(char32_t code);
/// The outline of an icon as a distance field, about the unit square.
GlyphBitmap IconField(char32_t code);
/// A polygon with corners in the unit square as a distance field.
GlyphBitmap PolygonField(std::span<const glm::vec2> corners);
/// Premultiplied RGBA, about the unit square.
GlyphBitmap IconPicture(char32_t code);

} // namespace Font
