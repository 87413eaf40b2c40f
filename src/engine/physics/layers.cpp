/*
 * Turns layer names, numbers and lists into 32-bit masks, one bit to a layer. Names and the
 * collision table come from PhysicsSettings. Find answers an unknown name with an empty result,
 * while Index throws, and LayerMask::Named with it.
 */
#include "engine/physics/layers.h"

#include "engine/assets/data.h"
#include "engine/physics/physics_settings.h"

#include <fmt/format.h>

LayerMask LayerMask::Named(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (const std::string_view name : names)
        mask = mask.With(Layers::Index(name));
    return mask;
}

void Codec<LayerMask>::Read(LayerMask& value, const Reader& reader) {
    if (reader.IsNumber()) {
        // The range takes both signed and unsigned spellings, so -1 and 4294967295 both mean all
        // 32 layers.
        value = static_cast<std::uint32_t>(reader.Integer(INT32_MIN, UINT32_MAX));
    } else if (reader.IsObject()) {
        // The excluded set is read into value first and then flipped: leaving out layer 2 gives
        // 0x4, then 0xFFFFFFFB.
        Read(value, reader.Member("except"));
        value = ~value.bits;
    } else if (reader.IsArray()) {
        value = {};
        for (std::size_t i = 0; i < reader.Size(); ++i) {
            const Reader entry = reader.At(i);
            LayerMask named;
            // Inside a list a number is a layer's index, but on its own it is a whole mask: [3]
            // gives layer 3, while 3 gives layers 0 and 1.
            if (entry.IsNumber())
                named = LayerMask::Of(static_cast<int>(entry.Integer(0, 31)));
            else
                Read(named, entry);
            value = value | named;
        }
    } else if (reader.String() == "all") {
        value = LayerMask::All();
    } else if (const std::optional<int> layer = Layers::Find(reader.String())) {
        value = LayerMask::Of(*layer);
    } else {
        reader.Fail(fmt::format("there is no layer \"{}\"", reader.String()));
    }
}

void Codec<LayerMask>::Write(const LayerMask& value, Writer writer) {
    writer.Integer(value.bits);
}

std::optional<int> Layers::Find(std::string_view name) {
    return PhysicsSettings::Get().FindLayer(name);
}

int Layers::Index(std::string_view name) {
    if (const std::optional<int> layer = Find(name))
        return *layer;
    throw std::invalid_argument(fmt::format("There is no layer \"{}\"", name));
}

LayerMask Layers::CollidingWith(int layer) {
    return PhysicsSettings::Get().CollidingWith(layer);
}
