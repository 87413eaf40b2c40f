/*
 * Converts colours between RGB and HSV with arithmetic in place of a case for each hue sector, and
 * bakes gradients into one-row textures.
 */
#include "core/util/color_util.h"

#include "engine/render/texture.h"

Color ColorHSV::ToRGB() const {
    // Each channel is a ramp over the hue, cut to 0..1 below. For h = 1/3 the three terms are 0, 2
    // and 0, which clamp to pure green.
    const Vec3 hue(std::abs(6 * h - 3) - 1, 2 - std::abs(6 * h - 2), 2 - std::abs(6 * h - 4));
    const Vec3 rgb = ((glm::clamp(hue, 0.0f, 1.0f) - 1.0f) * s + 1.0f) * v;
    return {rgb.x, rgb.y, rgb.z, a};
}

Vec3 ColorUtil::RGBtoHCV(Color rgb) {
    // Two swaps bring the largest channel to the front, and carry the hue's offset along.
    const Vec4 p = rgb.g < rgb.b ? Vec4(rgb.b, rgb.g, -1, 2.0f / 3) : Vec4(rgb.g, rgb.b, 0, -1.0f / 3);
    const Vec4 q = rgb.r < p.x ? Vec4(p.x, p.y, p.w, rgb.r) : Vec4(rgb.r, p.y, p.z, p.x);
    const float chroma = q.x - std::min(q.w, q.y);
    // Here q.x is the largest channel, q.y and q.w are the other two, and q.z is the hue offset.
    // Pure blue gives chroma 1 and hue |0 + 2/3|. EPSILON keeps greys, whose chroma is 0, from
    // dividing 0 by 0.
    return {std::abs((q.w - q.y) / (6 * chroma + EPSILON) + q.z), chroma, q.x};
}

ColorHSV ColorUtil::ToHSV(Color rgb) {
    const Vec3 hcv = RGBtoHCV(rgb);
    return {hcv.x, hcv.y / (hcv.z + EPSILON), hcv.z, rgb.a};
}

Color ColorUtil::Negative(Color color) {
    return {1 - color.r, 1 - color.g, 1 - color.b, color.a};
}

Ref<Texture> ColorUtil::CreateTexture(const Gradient& gradient, int width, const Referable* owner) {
    std::vector<std::uint8_t> bytes;
    for (int i = 0; i < width; ++i) {
        const Color color = gradient.Evaluate(static_cast<float>(i) / static_cast<float>(width));
        // Clamped before the cast, since a value outside 0..255 does not fit the byte.
        for (const float channel : {color.r, color.g, color.b, color.a})
            bytes.push_back(static_cast<std::uint8_t>(Math::RoundToInt(Math::Clamp01(channel) * 255)));
    }
    const Ref<Texture> texture = Texture::Create({width, 1}, {}, owner);
    texture->SetPixels(bytes);
    return texture;
}
