#pragma once

#include "engine/base/ref.h"
#include "engine/canvas/text/font.h"
#include "engine/render/model_picture.h"

#include <map>

class Texture;

/// The textures that letters, icons and symbols are packed into, each when it is first drawn.
class Atlas {
public:
    static constexpr int kPageSize = 1024;
    /// Each level of an icon is half the size of the one before, and the first about this many texels high.
    static constexpr int kIconLevels = 3;
    static constexpr float kIconTexels = 128;

    struct Entry {
        Ref<Texture> page; ///< Null for a glyph without ink.
        Rect uv;
        Rect box; ///< In ems.
    };

    const Entry& Letter(char32_t code);
    const Entry& Icon(char32_t code, int level);
    const Entry& Silhouette(char32_t code);
    const Entry& Polygon(const std::vector<Vec2>& corners);
    /// A texture of its own, with at least that many pixels along its longer side, within reason.
    Ref<Texture> ModelPicture(const ModelStill& still, float pixels);

private:
    /// Fills a page row by row, and starts another when it is full.
    struct Shelves {
        int channels = 1;
        Ref<Texture> page;
        glm::ivec2 cursor{0};
        int rowHeight = 0;

        Entry Add(const GlyphBitmap& bitmap);
    };

    Shelves m_fields{.channels = 1, .page = {}};
    Shelves m_pictures{.channels = 4, .page = {}};
    std::map<char32_t, Entry> m_letters, m_silhouettes;
    std::map<std::pair<char32_t, int>, Entry> m_icons;
    std::map<std::vector<float>, Entry> m_polygons;
    std::map<std::pair<const Model*, int>, std::vector<std::pair<ModelStill, Ref<Texture>>>> m_modelPictures;
};
