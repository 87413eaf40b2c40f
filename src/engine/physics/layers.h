#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string_view>

class Reader;
class Writer;
template <class T>
struct Codec;

/// A set of object layers. Authored as "all", a layer's name, a list of names, or `{"except": [names]}`.
struct LayerMask {
    std::uint32_t bits = 0;

    constexpr LayerMask() = default;
    constexpr LayerMask(std::uint32_t layerBits) : bits(layerBits) {}

    static constexpr LayerMask All() { return ~0u; }
    static constexpr LayerMask Of(int layer) { return 1u << (layer & 31); }
    /// Throws for a name that is not a layer's.
    static LayerMask Named(std::initializer_list<std::string_view> names);

    constexpr bool Contains(int layer) const { return (bits & Of(layer).bits) != 0; }
    constexpr LayerMask With(int layer) const { return bits | Of(layer).bits; }
    constexpr LayerMask Without(int layer) const { return bits & ~Of(layer).bits; }
    constexpr LayerMask operator|(LayerMask other) const { return bits | other.bits; }
    bool operator==(const LayerMask&) const = default;
};

template <>
struct Codec<LayerMask> {
    static void Read(LayerMask& value, const Reader& reader);
    static void Write(const LayerMask& value, Writer writer);
};

/// The layers' names and collision table, from `settings/physics.json`.
namespace Layers {

/// Queries leave this layer out unless their mask asks for it.
inline constexpr int kIgnoreRaycast = 2;

std::optional<int> Find(std::string_view name);
/// Throws when there is no such layer.
int Index(std::string_view name);
/// The layers that `layer` collides with, and whose triggers it sets off.
LayerMask CollidingWith(int layer);

} // namespace Layers
