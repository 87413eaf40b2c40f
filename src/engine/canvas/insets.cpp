/*
 * Reads insets and alignments from the short forms that data may use. Insets that are not an array
 * of four are read as a pair, so [10, 4] gives 10 at the left and right and 4 at the top and
 * bottom.
 */
#include "engine/canvas/insets.h"

#include "engine/assets/fields.h"

void Codec<Insets>::Read(Insets& insets, const Reader& reader) {
    if (reader.IsArray() && reader.Size() == 4) {
        const auto sides = reader.As<Vec4>();
        insets = {sides[0], sides[1], sides[2], sides[3]};
    } else {
        const auto axes = reader.As<Vec2>();
        insets = {axes.x, axes.y, axes.x, axes.y};
    }
}

void Codec<Alignment>::Read(Alignment& alignment, const Reader& reader) {
    static const std::map<std::string, Vec2, std::less<>> kPlaces = {
        {"top-left", {0, 1}},     {"top", {0.5f, 1}},      {"top-right", {1, 1}},   {"left", {0, 0.5f}},
        {"center", {0.5f, 0.5f}}, {"right", {1, 0.5f}},    {"bottom-left", {0, 0}}, {"bottom", {0.5f, 0}},
        {"bottom-right", {1, 0}}, {"centre", {0.5f, 0.5f}}};
    if (!reader.IsString()) {
        alignment.at = reader.As<Vec2>();
        return;
    }
    const auto place = kPlaces.find(reader.String());
    // The line after this relies on `Fail` not returning, since `place` is then the end of the
    // map.
    if (place == kPlaces.end())
        reader.Fail("\"" + reader.String() + "\" is not a place such as \"center\", \"left\" or \"top-right\"");
    alignment.at = place->second;
}
