/*
 * Paints particle pictures into the cells of one texture, each when an emitter first asks for it.
 * CellOf looks for the picture by key and, on a miss, has PaintCell compute every texel from a
 * font icon or from the drawing function of a look. Most drawing functions work with signed
 * depths, which they join with max, cut with min and divide by roughly the greatest depth. A look
 * stores depth, shade, halo and core in the four channels, an icon its own four. Cells are never
 * given back.
 */
#include "engine/particles/particle_atlas.h"

#include "engine/canvas/text/font.h"
#include "engine/render/texture.h"

namespace {

constexpr int kCellSize = 128;
constexpr int kCellsAcross = 8;
// 1024 texels a side, which makes 64 cells.
constexpr int kAtlasSize = kCellSize * kCellsAcross;
constexpr float kBorder = 4; ///< Texels round a cell's picture, against bleeding.

// A look is drawn within [-1, 1] on both axes. Depths are positive inside it.

struct Texel {
    // Starting outside means that a look which sets only halo or core has no solid part.
    float depth = -1; ///< 1 at the look's deepest.
    float shade = 1;
    float halo = 0;
    float core = 0;
};

float Step(float from, float to, float value) {
    // A reversed range falls instead of rising: Step(10, 6, x) is 1 up to 6 and 0 from 10.
    return Math::SmoothStep(0, 1, Math::InverseLerp(from, to, value));
}

float InCircle(Vec2 p, Vec2 centre, float radius) {
    return radius - glm::distance(p, centre);
}

float InBox(Vec2 p, Vec2 half) {
    return std::min(half.x - std::abs(p.x), half.y - std::abs(p.y));
}

/// A stroke with round ends whose half width changes along it.
float InStroke(Vec2 p, Vec2 from, Vec2 to, float fromRadius, float toRadius) {
    // Clamping the position along the line is what rounds the ends. The two ends must differ, or
    // this divides by zero.
    const float t = Math::Clamp01(glm::dot(p - from, to - from) / Math::SqrLength(to - from));
    return Math::Lerp(fromRadius, toRadius, t) - glm::distance(p, Math::Lerp(from, to, t));
}

/// Joins two depths with a fillet.
float Melt(float a, float b, float width) {
    // Depths further apart than the width give the plain maximum, and equal ones gain a quarter of
    // the width: 0 and 0 with a width of 0.2 give 0.05.
    const float overlap = std::max(width - std::abs(a - b), 0.0f) / width;
    return std::max(a, b) + overlap * overlap * width / 4;
}

Vec2 Polar(float degrees, float radius) {
    return radius * Vec2(std::sin(degrees * Math::kDegToRad), std::cos(degrees * Math::kDegToRad));
}

/// Clockwise from straight up, in degrees.
float Bearing(Vec2 p) {
    return std::atan2(p.x, p.y) * Math::kRadToDeg;
}

/// Folds the plane into the right half of the top one of `count` sectors.
Vec2 Fold(Vec2 p, int count) {
    const float sector = 360.0f / static_cast<float>(count);
    // With 5 sectors of 72 degrees, a bearing of 80 becomes 116, wraps to 44 and ends as 8. A
    // shape drawn once near the top is thus mirrored and repeated all round.
    return Polar(std::abs(Math::Repeat(Bearing(p) + sector / 2, sector) - sector / 2), glm::length(p));
}

float Halo(Vec2 p, float strength) {
    // Eases from full strength at the centre to nothing at radius 1, so a glow has no visible rim.
    const float nearness = Math::Clamp01(1 - glm::length(p));
    return strength * nearness * nearness * (3 - 2 * nearness);
}

Texel Puff(Vec2 p) {
    const auto inCloud = [](Vec2 q) {
        // Each lump is a centre and a radius.
        static const Vec3 kLumps[] = {{0, 0, 0.62f},          {-0.48f, -0.15f, 0.47f}, {0.5f, -0.1f, 0.46f},
                                      {-0.22f, 0.45f, 0.46f}, {0.33f, 0.42f, 0.4f},    {0.05f, -0.48f, 0.44f}};
        float depth = -1;
        for (const Vec3& lump : kLumps)
            depth = std::max(depth, InCircle(q, Vec2(lump), lump.z));
        return depth;
    };
    // The shade tests the same cloud moved up and left, so what that copy fails to cover, along
    // the lower right, is darker.
    return {inCloud(p) / 0.62f, 0.84f + 0.16f * Step(-0.02f, 0.02f, inCloud(p - Vec2(-0.1f, 0.22f)))};
}

Texel Splat(Vec2 p) {
    // Each drop is a bearing, a distance from the centre and a radius.
    static const Vec3 kDrops[] = {{10, 0.66f, 0.17f}, {62, 0.55f, 0.22f}, {118, 0.78f, 0.12f}, {165, 0.58f, 0.2f},
                                  {222, 0.7f, 0.17f}, {268, 0.52f, 0.2f}, {318, 0.84f, 0.09f}};
    float depth = InCircle(p, {0, 0}, 0.52f);
    for (const Vec3& drop : kDrops)
        depth = Melt(depth, InCircle(p, Polar(drop.x, drop.y), drop.z), 0.2f);
    return {depth / 0.52f};
}

Texel Star(Vec2 p) {
    const Vec2 tip{0, 0.98f};
    const Vec2 edge = glm::normalize(Polar(36, 0.5f) - tip);
    // After folding, a single straight edge from the tip to the notch at 36 degrees describes all
    // five arms. The other term in the minimum trims the tips at radius 0.9.
    const Vec2 q = Fold(p, 5);
    const float depth = std::min(glm::dot(q - tip, Vec2(edge.y, -edge.x)), 0.9f - glm::length(p)) / 0.45f;
    return {depth, 0.82f + 0.18f * Step(0.15f, 0.2f, depth)};
}

Texel Spark(Vec2 p) {
    // What four large circles leave between them.
    const float depth = std::min(-InCircle(glm::abs(p), {1.1f, 1.1f}, 1.135f), 0.4f * (1 - glm::length(p))) / 0.4f;
    return {depth, 1, Halo(p * 1.3f, 0.5f), Step(0.4f, 0.9f, depth)};
}

Texel Flame(Vec2 p) {
    const Vec2 bent{p.x + 0.07f * std::sin(p.y * 4), p.y};
    return {InStroke(bent, {0, -0.35f}, {0, 0.92f}, 0.6f, 0.02f) / 0.6f, 1, 0,
            0.4f * Step(-0.03f, 0.03f, InStroke(bent, {0, -0.45f}, {0, 0.25f}, 0.32f, 0.02f))};
}

Texel Arc(Vec2 p) {
    // A crescent that is thickest near its leading, clockwise end.
    const float along = Math::InverseLerp(-85, 70, Bearing(p));
    // Squaring moves the thickest point from the middle to about 0.71 of the way, near a bearing
    // of 25 degrees. The small subtraction makes the width negative at both ends, which closes
    // them.
    const float halfWidth = 0.17f * std::sin(Math::kPi * along * along) - 0.005f;
    // The centre line moves inward as the width grows, so the outer edge keeps to radius 0.97.
    return {(halfWidth - std::abs(glm::length(p) - 0.97f + halfWidth)) / 0.165f};
}

Texel Bolt(Vec2 p) {
    static const Vec2 kPath[] = {{0.1f, 0.92f},   {-0.3f, 0.5f},    {0.25f, 0.36f}, {-0.22f, -0.1f},
                                 {0.28f, -0.25f}, {-0.12f, -0.62f}, {0, -0.95f}};
    // Measured as if it were tall, which it is always drawn.
    const Vec2 tall{1, 2.5f};
    float depth = -1;
    for (size_t i = 1; i < std::size(kPath); ++i)
        depth = std::max(depth, InStroke(p * tall, kPath[i - 1] * tall, kPath[i] * tall, 0.13f, 0.11f));
    // The last factor of the halo fades it out towards the top and bottom, before the cell cuts it
    // off.
    return {depth / 0.13f, 1, 0.35f * Step(-0.3f, 0.1f, depth) * Step(1, 0.85f, std::abs(p.y)),
            Step(0.03f, 0.07f, depth)};
}

Texel Crack(Vec2 p) {
    float depth = InCircle(p, {0, 0}, 0.13f);
    for (int i = 0; i < 7; ++i) {
        // Seven arms share the circle at about 51.4 degrees each. The sines below only scatter
        // their bends, and do so alike every time.
        const float angle = 51.4f * static_cast<float>(i);
        const float kink = 16 * std::sin(angle * 7);
        const Vec2 bend = Polar(angle + kink, 0.35f);
        const Vec2 elbow = Polar(angle - kink * 0.6f, 0.58f);
        const Vec2 end = Polar(angle + kink * 0.4f, 0.85f + 0.1f * std::cos(angle * 3));
        // Each stroke starts with the half width at which the one before ended, so an arm tapers
        // without steps.
        depth = std::max({depth, InStroke(p, {0, 0}, bend, 0.07f, 0.05f), InStroke(p, bend, elbow, 0.05f, 0.035f),
                          InStroke(p, elbow, end, 0.035f, 0.005f)});
    }
    return {depth / 0.13f};
}

Texel Outlined(float depth) {
    return {depth, 0.7f + 0.3f * Step(0.25f, 0.35f, depth)};
}

Texel TexelOf(ParticleLook look, Vec2 p) {
    const float radius = glm::length(p);
    switch (look) {
    case ParticleLook::Dot:
        return {.halo = Halo(p, 1)};
    case ParticleLook::Disc:
        return {(0.95f - radius) / 0.95f};
    case ParticleLook::Ring:
        return {1 - std::abs(radius - 0.86f) / 0.1f};
    case ParticleLook::Spark:
        return Spark(p);
    case ParticleLook::Star:
        return Star(p);
    case ParticleLook::Streak:
        return {InStroke(p * Vec2(1, 3), {0, 2}, {0, -2.8f}, 0.9f, 0.1f) / 0.9f};
    case ParticleLook::Puff:
        return Puff(p);
    case ParticleLook::Flame:
        return Flame(p);
    case ParticleLook::Splat:
        return Splat(p);
    case ParticleLook::Square:
    case ParticleLook::Cube:
        return {InBox(p, {0.9f, 0.9f}) / 0.9f};
    case ParticleLook::Arc:
        return Arc(p);
    case ParticleLook::Bolt:
        return Bolt(p);
    case ParticleLook::Rays:
        // Ten rays, full within 6 degrees of their middle and gone at 10. The smaller halo fills
        // the centre, where they would otherwise pinch together.
        return {.halo = Halo(p, 1) * std::max(Step(10, 6, Bearing(Fold(p, 10))), Halo(p * 1.6f, 1))};
    case ParticleLook::Beam:
        // Passing 0 for y makes the glow depend on x alone, giving a column; the two steps fade
        // its top and bottom.
        return {.halo = Halo({p.x, 0}, 1) * Step(1, 0, p.y) * Step(-1, -0.75f, p.y), .core = Halo({p.x * 2, 0}, 0.8f)};
    case ParticleLook::Crack:
        return Crack(p);
    case ParticleLook::Target:
        return {std::max({0.05f - std::abs(radius - 0.82f), InStroke(Fold(p, 4), {0, 0.55f}, {0, 0.92f}, 0.05f, 0.05f),
                          0.1f - radius}) /
                0.1f};
    case ParticleLook::Arrow:
        // The factor 0.69 is 1 / sqrt(1 + 1.05 * 1.05), which turns the slanted edge's value into
        // a true distance comparable with the others.
        return Outlined(std::max(std::min((0.95f - p.y - std::abs(p.x) * 1.05f) * 0.69f, p.y),
                                 InBox(p + Vec2(0, 0.25f), {0.38f, 0.65f})) /
                        0.4f);
    }
    return {};
}

/// Filters between the four nearest pixels; clear outside the picture.
Vec4 Sample(const GlyphBitmap& picture, Vec2 p) {
    // Pixel centres lie at halves, hence the last subtraction: in a picture 64 wide, the middle
    // falls at 31.5, evenly between pixels 31 and 32. Scaling both axes by the width keeps the
    // proportions.
    const Vec2 place = (p * static_cast<float>(picture.size.x) + Vec2(picture.size)) * 0.5f - 0.5f;
    const glm::ivec2 corner = glm::floor(place);
    const auto pixel = [&](int dx, int dy) {
        const glm::ivec2 at = corner + glm::ivec2(dx, dy);
        if (at.x < 0 || at.y < 0 || at.x >= picture.size.x || at.y >= picture.size.y)
            return Vec4(0);
        const uint8_t* bytes = &picture.pixels[4 * static_cast<size_t>(at.y * picture.size.x + at.x)];
        return Vec4(bytes[0], bytes[1], bytes[2], bytes[3]) / 255.0f;
    };
    const Vec2 blend = glm::fract(place);
    return glm::mix(glm::mix(pixel(0, 0), pixel(1, 0), blend.x), glm::mix(pixel(0, 1), pixel(1, 1), blend.x), blend.y);
}

std::vector<uint8_t> PaintCell(const ParticleEmitter& emitter) {
    const GlyphBitmap icon = emitter.iconCode ? Font::IconPicture(emitter.iconCode) : GlyphBitmap();
    std::vector<uint8_t> pixels;
    for (int y = 0; y < kCellSize; ++y) {
        for (int x = 0; x < kCellSize; ++x) {
            // The divisor is 60, so [-1, 1] covers the 120 texels inside the border and the border
            // itself continues the shape a little beyond.
            const Vec2 p = (Vec2(x, y) + 0.5f - kCellSize / 2.0f) / (kCellSize / 2.0f - kBorder);
            const Texel texel = emitter.iconCode ? Texel() : TexelOf(emitter.look, p);
            // Depth is squeezed from [-1, 1] into [0, 1], which puts a look's edge at 0.5.
            const Vec4 value = emitter.iconCode ? Sample(icon, p)
                                                : Vec4(0.5f + 0.5f * texel.depth, texel.shade, texel.halo, texel.core);
            for (int channel = 0; channel < 4; ++channel)
                pixels.push_back(static_cast<uint8_t>(std::lround(Math::Clamp01(value[channel]) * 255)));
        }
    }
    return pixels;
}

} // namespace

ParticleAtlas::ParticleAtlas() : m_texture(Texture::Create({kAtlasSize, kAtlasSize}, {.mipmaps = true})) {}

Rect ParticleAtlas::CellOf(const ParticleEmitter& emitter) {
    // Icons and looks share one key space, so an icon code must not equal the number of a look.
    const char32_t key = emitter.iconCode ? emitter.iconCode : static_cast<char32_t>(emitter.look);
    if (const auto found = m_cells.find(key); found != m_cells.end())
        return found->second;
    // Cells are handed out in order and never removed, so the count is also the next free index.
    const int index = static_cast<int>(m_cells.size());
    if (index == kCellsAcross * kCellsAcross)
        throw std::length_error("The particle atlas has no room for another icon");
    const glm::ivec2 corner = glm::ivec2(index % kCellsAcross, index / kCellsAcross) * kCellSize;
    m_texture->SetPixels(corner, {kCellSize, kCellSize}, PaintCell(emitter));
    const float size = kAtlasSize;
    // The cell is recorded only after painting, so an exception there leaves its index free. The
    // border is left out of the result: the first cell runs from 4/1024 to 124/1024.
    return m_cells[key] = {(Vec2(corner) + kBorder) / size, (Vec2(corner + kCellSize) - kBorder) / size};
}
