#pragma once

#include "engine/assets/fields.h"
#include "engine/base/strings.h"

inline namespace QuillLib {

/// One look of the game, as a file in `assets/themes/`. Handlers find the fields that a subclass describes by their
/// names.
class BaseTheme : public Asset {
public:
    static constexpr std::string_view kFolder = "themes";
};

/// Names a field of a theme. In data it is just that name.
struct ThemeProperty {
    std::string FieldName;

    /// Zero or empty when there is no such field; throws when it is of another type.
    template <class T>
    T GetValue(BaseTheme& theme) const {
        const std::optional<Fields::Field> field = Lookup(theme);
        if (field && !As<T>(*field))
            throw std::logic_error("Theme property " + FieldName + " is not a " + Strings::TypeName(typeid(T)));
        if constexpr (std::is_same_v<T, Color>)
            return field ? *As<T>(*field) : Color{0, 0, 0, 0};
        else
            return field ? *As<T>(*field) : T{};
    }

    /// Logs an error when there is no such field.
    std::optional<Fields::Field> Lookup(BaseTheme& theme) const;
    /// Null when the field is of another type.
    template <class T>
    static const T* As(const Fields::Field& field) {
        // All fields of one type share their handling.
        T sample{};
        Fields probe;
        probe.Optional({}, sample);
        return probe.List().front().handling == field.handling ? static_cast<const T*>(field.value) : nullptr;
    }
};

} // namespace QuillLib

template <>
struct Codec<ThemeProperty> {
    static void Read(ThemeProperty& value, const Reader& reader) { value.FieldName = reader.String(); }
};
