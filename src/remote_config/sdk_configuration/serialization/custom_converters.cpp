/*
 * Provides the JSON converters for asset references, colours, vectors and rectangles. Most values
 * are described as pairs of a JSON name and a pointer into the value, which ReadComponents and
 * WriteComponents walk. Reading starts from the existing value, so a component that the JSON omits
 * stays as it was. Colours are written as hex text but read from either that text or an object of
 * components.
 */
#include "remote_config/sdk_configuration/serialization/custom_converters.h"

#include <fmt/format.h>

#include "engine/math/color.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "remote_config/sdk_configuration/serialization/value_types.h"

namespace Dasko::Sdk::Configuration {
namespace {

// The pointers lead into the value described, so a list must not outlive it.
template <class Number>
using Components = std::vector<std::pair<std::string_view, Number*>>;

template <class Number>
void ReadComponents(const JsonToken& json, const Components<Number>& components) {
    // Other JSON is passed over without an exception. The colour converters rely on this, as they
    // hand every token to this function and try it as hex text afterwards.
    if (!json.IsObject())
        return;
    for (const auto& [name, component] : components) {
        const JsonToken value = json[name];
        // A component that is null is treated like an absent one and keeps its value.
        if (value.IsNull())
            continue;
        if constexpr (std::is_same_v<Number, uint8_t>)
            *component = static_cast<uint8_t>(value.ToInt()); // Wraps: 300 is 44.
        else
            ConfigSerializer::Read(value, *component);
    }
}

template <class Number>
JsonToken WriteComponents(const Components<Number>& components) {
    JsonMap members;
    for (const auto& [name, component] : components)
        members.Set(name, *component);
    return members;
}

template <int Length, class Number>
Components<Number> ComponentsOf(glm::vec<Length, Number>& vector) {
    constexpr std::string_view kAxes = "xyzw";
    Components<Number> components;
    // A vector of length 2 gets `x` and `y`, one of length 4 also `z` and `w`. The names are views
    // into a literal, so they stay valid after the return.
    for (int axis = 0; axis < Length; ++axis)
        components.emplace_back(kAxes.substr(axis, 1), &vector[axis]);
    return components;
}

Components<int> ComponentsOf(RectInt& rect) {
    return {{"x", &rect.x}, {"y", &rect.y}, {"w", &rect.width}, {"h", &rect.height}};
}

Components<int> ComponentsOf(RectOffset& offset) {
    return {{"top", &offset.top}, {"bottom", &offset.bottom}, {"right", &offset.right}, {"left", &offset.left}};
}

/// For a type whose JSON form is just its components.
template <class T>
class ComponentConverter final : public JsonConverterOf<T> {
    JsonToken Write(const T& value) const override {
        // ComponentsOf takes a changeable reference in order to serve reading too, hence the copy
        // of the const value.
        T copy = value;
        return WriteComponents(ComponentsOf(copy));
    }

    T Read(const JsonToken& json, T existing) const override {
        ReadComponents(json, ComponentsOf(existing));
        return existing;
    }
};

using Vector2Converter = ComponentConverter<Vec2>;
using Vector3Converter = ComponentConverter<Vec3>;
using Vector4Converter = ComponentConverter<Vec4>;
using Vector2IntConverter = ComponentConverter<glm::ivec2>;
using Vector3IntConverter = ComponentConverter<glm::ivec3>;
using RectIntConverter = ComponentConverter<RectInt>;
using RectOffsetConverter = ComponentConverter<RectOffset>;

// Needs its own converter because a Rect holds two corners, while its JSON holds one corner and a
// size.
class RectConverter final : public JsonConverterOf<Rect> {
    JsonToken Write(const Rect& rect) const override {
        return JsonMap{{"x", rect.min.x}, {"y", rect.min.y}, {"w", rect.Width()}, {"h", rect.Height()}};
    }

    Rect Read(const JsonToken& json, Rect existing) const override {
        Vec2 corner = existing.min;
        // Taken before anything is read, so that a new corner moves the rectangle and keeps its
        // size. With corners (1, 2) and (4, 6), the JSON `{"x":10}` gives (10, 2) and (13, 6).
        Vec2 size = existing.Size();
        ReadComponents<float>(json, {{"x", &corner.x}, {"y", &corner.y}, {"w", &size.x}, {"h", &size.y}});
        return {corner, corner + size};
    }
};

Color32 ToBytes(const Color& color) {
    // Clamping first keeps a channel such as 1.2 at 255 instead of overflowing the byte. A channel
    // of 0.5 is 127.5 and is rounded to 128.
    const auto byte = [](float channel) { return static_cast<uint8_t>(std::lrint(Math::Clamp01(channel) * 255)); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

// Alpha comes last and is written even when opaque: 255, 128, 0, 255 becomes `#FF8000FF`.
JsonToken ToHexText(const Color32& color) {
    return fmt::format("#{:02X}{:02X}{:02X}{:02X}", color.r, color.g, color.b, color.a);
}

std::optional<Color> FromHexText(const JsonToken& json) {
    return json.IsString() ? Color::FromHex(json.ToText()) : std::nullopt;
}

class ColorConverter final : public JsonConverterOf<Color> {
    // Goes through bytes, so precision is lost: 0.5 is written as 80, which stands for 128/255,
    // about 0.502.
    JsonToken Write(const Color& color) const override { return ToHexText(ToBytes(color)); }

    Color Read(const JsonToken& json, Color color) const override {
        // At most one of the two forms applies, since a token is either an object or a text. Text
        // that is no colour leaves the existing one in place.
        ReadComponents<float>(json, {{"r", &color.r}, {"g", &color.g}, {"b", &color.b}, {"a", &color.a}});
        return FromHexText(json).value_or(color);
    }
};

class Color32Converter final : public JsonConverterOf<Color32> {
    JsonToken Write(const Color32& color) const override { return ToHexText(color); }

    Color32 Read(const JsonToken& json, Color32 color) const override {
        // Components are whole bytes here, not fractions from 0 to 1 as for Color; only the hex
        // text is common to both types.
        ReadComponents<uint8_t>(json, {{"r", &color.r}, {"g", &color.g}, {"b", &color.b}, {"a", &color.a}});
        const std::optional<Color> parsed = FromHexText(json);
        return parsed ? ToBytes(*parsed) : color;
    }
};

class AssetReferenceConverter final : public JsonConverterOf<AssetReference> {
    JsonToken Write(const AssetReference& reference) const override { return reference.AssetGuid; }

    AssetReference Read(const JsonToken& json, AssetReference existing) const override {
        // Anything but a text, null included, keeps the existing reference.
        return json.IsString() ? AssetReference{json.ToText()} : existing;
    }
};

template <class... Converter>
JsonConverterList MakeConverters() {
    return {std::make_shared<Converter>()...};
}

} // namespace

const JsonConverterList& CustomConverters::All() {
    // Built on the first call and shared from then on, so the converters must hold no state of a
    // single read or write.
    static const auto kAll =
        MakeConverters<AssetReferenceConverter, ColorConverter, Color32Converter, Vector2Converter, Vector3Converter,
                       Vector4Converter, Vector2IntConverter, Vector3IntConverter, RectConverter, RectIntConverter,
                       RectOffsetConverter>();
    return kAll;
}

std::vector<std::type_index> CustomConverters::SupportedTypes() {
    std::vector<std::type_index> types;
    for (const auto& converter : All())
        types.push_back(converter->ConvertedType());
    return types;
}

} // namespace Dasko::Sdk::Configuration
