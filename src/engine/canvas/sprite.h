#pragma once

#include "engine/base/ref.h"
#include "engine/canvas/insets.h"
#include "engine/math/color.h"
#include "engine/render/model_picture.h"

#include <vector>

class Fields;
class Texture;

/// What an image shows: a box drawn by the shader, a glow, an icon, a polygon, a texture or a still of a model. It is a
/// plain value, to be held in fields and swapped. In data it is an emoji, a name from `settings/canvas.json`, either of
/// those followed by
/// ":" and a colour, "grey" or "silhouette", or a record of the fields below, which "like" may base on such a string.
struct Sprite {
    enum class Kind { Plain, Box, Radiance, Icon, Symbol, Texture, Model };

    /// Reads the string form; throws `AssetError` for what does not exist.
    static Sprite Named(std::string_view name);
    static Sprite Of(const Ref<Texture> texture);
    static Sprite Of(const Ref<Model>& model);

    Kind GetKind() const;
    /// False for the default sprite, which an image draws as a plain rectangle.
    explicit operator bool() const { return *this != Sprite{}; }
    bool operator==(const Sprite&) const = default;
    void Describe(Fields& fields);

    Color color; ///< Multiplied by the image's. Its alpha spares the outline.
    Color outlineColor{0.106f, 0.122f, 0.231f, 1};

    // Lengths in canvas units.
    float radius = 0;    ///< Of a box's corners; a large one makes a pill or a circle.
    float outline = 0;   ///< Inside a box's edge, or around a polygon, a silhouette or a model.
    float lip = 0;       ///< The darker edge along the bottom of a box, or the drop below a symbol's outline.
    float gloss = 0;     ///< How white the highlight along the top of a box is, from 0 to 1.
    float softness = 0;  ///< The width over which a box's edge fades, for shadows.
    float thickness = 0; ///< Makes a box a frame, and a circle a ring.

    bool glow = false;
    int rays = 0;

    char32_t icon = 0;
    std::vector<Vec2> polygon; ///< Corners in the unit square.
    ModelStill still;
    Ref<Texture> texture;
    Insets border; ///< Texels at a texture's edges that do not stretch. With none, it keeps its shape unless `stretch`.
    bool awaitsTexture = false; ///< Shows nothing, instead of a plain rectangle, while it has no texture.
    bool stretch = false;
    bool grey = false;
    bool silhouette = false; ///< Only the shape, in white, for the colour to fill.
};

template <>
struct Codec<Sprite> {
    static void Read(Sprite& sprite, const Reader& reader);
};

/// The picture that `<sprite=N>` stands for; null when the table has none.
const Sprite* InlineSprite(int index);
