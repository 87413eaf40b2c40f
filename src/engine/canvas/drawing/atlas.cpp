/*
 * Packs glyph bitmaps into shared pages when they are first asked for, and remembers their places
 * so that later calls are only lookups. Letters, silhouettes and polygons share single-channel
 * pages, while icons go to four-channel ones. Model pictures bypass the pages: each gets its own
 * texture, found again by model, size and still.
 */
#include "engine/canvas/drawing/atlas.h"

#include "engine/render/halved_pixels.h"
#include "engine/render/texture.h"

#include <bit>

namespace {

/// Empty texels around each entry, so that filtering never reaches a neighbour.
constexpr int kGutter = 2;

// The box stays as it was, so a smaller level still covers the same place in ems.
GlyphBitmap Halved(const GlyphBitmap& picture) {
    return {glm::max(picture.size / 2, 1), picture.min, picture.max, HalvedPixels(picture.pixels, picture.size, 4)};
}

template <class Map, class Make>
const Atlas::Entry& Cached(Map& map, const typename Map::key_type& key, Make make) {
    // References into a std::map survive later insertions, so callers may hold an entry while
    // others are added.
    const auto found = map.find(key);
    return found != map.end() ? found->second : map.emplace(key, make()).first->second;
}

} // namespace

Atlas::Entry Atlas::Shelves::Add(const GlyphBitmap& bitmap) {
    if (bitmap.pixels.empty())
        return {};
    // The gutter is added once per entry: a bitmap of 30 by 40 at (2, 2) moves the cursor to x =
    // 34 and makes the row 42 high, so the next row starts at y = 44.
    const glm::ivec2 room = bitmap.size + kGutter;
    if (cursor.x + room.x > kPageSize) {
        cursor = {kGutter, cursor.y + rowHeight};
        rowHeight = 0;
    }
    // This comes after the row break, because the new row may be the one that no longer fits. Full
    // pages live on through the entries that refer to them.
    if (!page || cursor.y + room.y > kPageSize) {
        page = Texture::Create({kPageSize, kPageSize}, {.singleChannel = channels == 1});
        cursor = {kGutter, kGutter};
        rowHeight = 0;
    }
    page->SetPixels(cursor, bitmap.size, bitmap.pixels);
    const Rect uv{Vec2(cursor) / float(kPageSize), Vec2(cursor + bitmap.size) / float(kPageSize)};
    cursor.x += room.x;
    rowHeight = std::max(rowHeight, room.y);
    return {page, uv, {bitmap.min, bitmap.max}};
}

const Atlas::Entry& Atlas::Letter(char32_t code) {
    return Cached(m_letters, code, [&] { return m_fields.Add(Font::LetterField(code)); });
}

const Atlas::Entry& Atlas::Icon(char32_t code, int level) {
    return Cached(m_icons, {code, level}, [&] {
        GlyphBitmap picture = Font::IconPicture(code);
        for (int i = 0; i < level; ++i)
            picture = Halved(picture);
        return m_pictures.Add(picture);
    });
}

const Atlas::Entry& Atlas::Silhouette(char32_t code) {
    return Cached(m_silhouettes, code, [&] { return m_fields.Add(Font::IconField(code)); });
}

const Atlas::Entry& Atlas::Polygon(const std::vector<Vec2>& corners) {
    std::vector<float> key;
    for (const Vec2& corner : corners)
        key.insert(key.end(), {corner.x, corner.y});
    return Cached(m_polygons, key, [&] { return m_fields.Add(Font::PolygonField(corners)); });
}

Ref<Texture> Atlas::ModelPicture(const ModelStill& still, float pixels) {
    constexpr int kSmallest = 128, kLargest = 1024;
    // Powers of two let a slowly changing size reuse one picture: 300 pixels give 512, 50 give 128
    // and 3000 give 1024.
    const int side = int(std::bit_ceil(unsigned(std::clamp(Math::CeilToInt(pixels), kSmallest, kLargest))));
    auto& taken = m_modelPictures[{still.model.Get(), side}];
    const auto found = std::ranges::find(taken, still, &std::pair<ModelStill, Ref<Texture>>::first);
    return found != taken.end() ? found->second : taken.emplace_back(still, still.TakePicture(side)).second;
}
