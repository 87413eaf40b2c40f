/*
 * Stores a value of any type that has a `ParameterText` overload, as a shared pointer to constant
 * data plus a pointer to the functions for its type. The constructor picks those functions from
 * `T`; text, type and comparison go through them, and `As` gives the typed data back after a
 * check. Both pointers are set together, so both are null when there is no value.
 */
#pragma once

#include "engine/base/enum_names.h"
#include "engine/math/color.h"

#include <memory>
#include <string>
#include <typeinfo>
#include <vector>

namespace detail {

template <class T>
inline constexpr bool kIsParameterArray = false;
template <class T>
inline constexpr bool kIsParameterArray<std::vector<T>> = true;

// These must stand above the array template: for built-in types such as `bool`, a template finds
// only the overloads declared before it.
std::string ParameterText(bool value);
std::string ParameterText(int value);
std::string ParameterText(float value);
std::string ParameterText(const std::string& value);
std::string ParameterText(Color value);
std::string ParameterText(Vec2 value);
std::string ParameterText(Vec3 value);
std::string ParameterText(glm::ivec2 value);
std::string ParameterText(glm::ivec3 value);

template <class E>
    requires std::is_enum_v<E>
std::string ParameterText(E value) {
    return std::string(EnumName(value));
}

template <class T>
std::string ParameterText(const std::vector<T>& items) {
    // The cast below turns the proxy that `std::vector<bool>` returns into a plain `bool`. Items 5
    // and 60 give `[5;60]`, and no items give `[]`.
    std::string text = "[";
    for (std::size_t i = 0; i < items.size(); ++i)
        text += (i > 0 ? ";" : "") + ParameterText(static_cast<T>(items[i]));
    return text + "]";
}

} // namespace detail

inline namespace QuillLib {

/// A parameter's value of any type, or none. Copies share the value, which never changes.
class GameParameterValue {
public:
    GameParameterValue() = default;
    // Without this, a literal would match the template below, since a pointer converts to `bool`,
    // and the pointer would be stored instead of the text.
    GameParameterValue(const char* text) : GameParameterValue(std::string(text)) {}

    template <class T>
        requires requires(const T& value) { detail::ParameterText(value); }
    GameParameterValue(T value) : m_value(std::make_shared<const T>(std::move(value))), m_kind(&kKind<T>) {}

    /// False, 0, transparent black, or empty.
    template <class T>
    static T Zero() {
        if constexpr (std::is_same_v<T, Color>)
            return Color::Clear();
        else
            return T{};
    }

    // An empty value reports `void`, which no stored value can have, so `As` gives null for it.
    const std::type_info& Type() const { return m_kind ? *m_kind->type : typeid(void); }
    bool IsArray() const { return m_kind && m_kind->isArray; }

    /// Null when it holds no `T`.
    template <class T>
    const T* As() const {
        // The type must match exactly: a stored `int` is not handed out as a `float`.
        return Type() == typeid(T) ? static_cast<const T*>(m_value.get()) : nullptr;
    }

    /// The same type and content.
    bool operator==(const GameParameterValue& other) const;
    /// Whether one is a copy of the other.
    bool IsSameObject(const GameParameterValue& other) const { return m_value == other.m_value; }
    /// In the form that `GameParameterCommandParser` reads; empty without a value.
    std::string ToString() const { return m_kind ? m_kind->text(m_value.get()) : std::string(); }

private:
    template <class T>
    friend class GameParameter;

    struct Kind {
        const std::type_info* type;
        bool isArray;
        bool (*equal)(const void* a, const void* b);
        std::string (*text)(const void* value);
    };

    // One constant table for each type, so `m_kind` stays valid for the whole run and copies can
    // share it.
    template <class T>
    static constexpr Kind kKind = {
        &typeid(T), detail::kIsParameterArray<T>,
        [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); },
        [](const void* value) { return detail::ParameterText(*static_cast<const T*>(value)); }};

    // Still destroys the data as its real type, because `std::make_shared` recorded that type at
    // creation.
    std::shared_ptr<const void> m_value;
    const Kind* m_kind = nullptr;
};

} // namespace QuillLib
