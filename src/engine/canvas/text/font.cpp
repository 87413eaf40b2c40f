#include "engine/canvas/text/font.h"

#include "engine/canvas/text/distance_field.h"
#include "engine/canvas/text/kerning.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H
#include FT_TRUETYPE_TAGS_H

#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>
#include <unordered_map>

namespace {

constexpr int kOversample = 3;
constexpr int kCoveragePixelsPerEm = 72 * kOversample;

/// The open font files and what has been looked up in them.
struct Faces {
    Faces() {
        if (FT_Init_FreeType(&library))
            throw std::runtime_error("Cannot start FreeType");
        letters = Open(HOLDFAST_TEXT_FONT);
        icons = Open(HOLDFAST_ICON_FONT);
        FT_Set_Pixel_Sizes(letters, 0, kCoveragePixelsPerEm);
        FT_Select_Size(icons, 0);

        FT_ULong length = 0;
        if (!FT_Load_Sfnt_Table(letters, TTAG_GPOS, 0, nullptr, &length)) {
            std::vector<uint8_t> table(length);
            FT_Load_Sfnt_Table(letters, TTAG_GPOS, 0, table.data(), &length);
            kerning = KerningTable(std::move(table));
        }
        FT_Load_Char(letters, 'H', FT_LOAD_NO_SCALE);
        capHeight = ToEms(letters->glyph->metrics.horiBearingY);
    }
    ~Faces() { FT_Done_FreeType(library); }

    FT_Face Open(const char* path) const {
        FT_Face face = nullptr;
        if (FT_New_Face(library, path, 0, &face))
            throw std::runtime_error(fmt::format("Cannot open the font {}", path));
        return face;
    }
    float ToEms(long fontUnits) const { return float(fontUnits) / float(letters->units_per_EM); }

    FT_Library library = nullptr;
    FT_Face letters = nullptr, icons = nullptr;
    KerningTable kerning;
    float capHeight = 0;
    std::unordered_map<char32_t, float> advances;
    std::unordered_map<uint64_t, float> pairs;
};

Faces& TheFaces() {
    static Faces faces;
    return faces;
}

std::vector<uint8_t> RowsBottomFirst(const FT_Bitmap& bitmap, size_t bytesPerPixel) {
    std::vector<uint8_t> pixels;
    for (ptrdiff_t y = ptrdiff_t(bitmap.rows) - 1; y >= 0; --y) {
        const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
        pixels.insert(pixels.end(), row, row + bitmap.width * bytesPerPixel);
    }
    return pixels;
}

} // namespace

bool Font::HasLetter(char32_t code) {
    return FT_Get_Char_Index(TheFaces().letters, code) != 0;
}

bool Font::HasIcon(char32_t code) {
    // The icon font also maps the digits and a few signs, as parts of key caps.
    return code > 0xff && FT_Get_Char_Index(TheFaces().icons, code) != 0;
}

float Font::Advance(char32_t code) {
    Faces& faces = TheFaces();
    auto [entry, isNew] = faces.advances.try_emplace(code);
    if (isNew) {
        FT_Fixed advance = 0;
        FT_Get_Advance(faces.letters, FT_Get_Char_Index(faces.letters, code), FT_LOAD_NO_SCALE, &advance);
        entry->second = faces.ToEms(advance);
    }
    return entry->second;
}

float Font::Kerning(char32_t left, char32_t right) {
    Faces& faces = TheFaces();
    auto [entry, isNew] = faces.pairs.try_emplace(uint64_t(left) << 32 | right);
    if (isNew)
        entry->second = faces.ToEms(
            faces.kerning.Between(FT_Get_Char_Index(faces.letters, left), FT_Get_Char_Index(faces.letters, right)));
    return entry->second;
}

float Font::CapHeight() {
    return TheFaces().capHeight;
}

GlyphBitmap Font::LetterField(char32_t code) {
    FT_Face face = TheFaces().letters;
    if (FT_Load_Char(face, code, FT_LOAD_RENDER | FT_LOAD_NO_HINTING))
        return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    GlyphBitmap coverage;
    coverage.size = {bitmap.width, bitmap.rows};
    const glm::vec2 corner(face->glyph->bitmap_left, face->glyph->bitmap_top - coverage.size.y);
    coverage.min = corner / float(kCoveragePixelsPerEm);
    coverage.max = (corner + glm::vec2(coverage.size)) / float(kCoveragePixelsPerEm);
    coverage.pixels = RowsBottomFirst(bitmap, 1);
    return MakeDistanceField(coverage, kOversample);
}

GlyphBitmap Font::IconField(char32_t code) {
    GlyphBitmap coverage = IconPicture(code);
    const size_t count = coverage.pixels.size() / 4;
    for (size_t i = 0; i < count; ++i)
        coverage.pixels[i] = coverage.pixels[4 * i + 3];
    coverage.pixels.resize(count);
    return MakeDistanceField(coverage, 1);
}

GlyphBitmap Font::PolygonField(std::span<const glm::vec2> corners) {
    constexpr int kSide = 2 * kCoveragePixelsPerEm;
    constexpr float kSubpixels = 64;
    std::vector<FT_Vector> points;
    for (const glm::vec2& corner : corners)
        points.push_back({FT_Pos(corner.x * kSide * kSubpixels), FT_Pos(corner.y * kSide * kSubpixels)});
    // The integer types of these fields differ between FreeType releases.
    FT_Outline outline{};
    std::vector<std::remove_pointer_t<decltype(outline.tags)>> tags(points.size(), FT_CURVE_TAG_ON);
    auto last = std::remove_pointer_t<decltype(outline.contours)>(points.size() - 1);
    outline.n_contours = 1;
    outline.n_points = decltype(outline.n_points)(points.size());
    outline.points = points.data();
    outline.tags = tags.data();
    outline.contours = &last;

    std::vector<uint8_t> pixels(size_t(kSide) * kSide);
    FT_Bitmap bitmap{};
    bitmap.rows = bitmap.width = bitmap.pitch = kSide;
    bitmap.buffer = pixels.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    FT_Outline_Get_Bitmap(TheFaces().library, &outline, &bitmap);
    return MakeDistanceField({{kSide, kSide}, {0, 0}, {1, 1}, RowsBottomFirst(bitmap, 1)}, kOversample);
}

GlyphBitmap Font::IconPicture(char32_t code) {
    FT_Face face = TheFaces().icons;
    if (FT_Load_Char(face, code, FT_LOAD_COLOR) || face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    GlyphBitmap picture;
    picture.size = {bitmap.width, bitmap.rows};
    const float halfWidth = 0.5f * float(bitmap.width) / float(bitmap.rows);
    picture.min = {0.5f - halfWidth, 0};
    picture.max = {0.5f + halfWidth, 1};
    picture.pixels = RowsBottomFirst(bitmap, 4);
    for (size_t i = 0; i < picture.pixels.size(); i += 4)
        std::swap(picture.pixels[i], picture.pixels[i + 2]);
    return picture;
}
