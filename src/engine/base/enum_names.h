#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// The names of an `enum class` come from its declaration, so no list is written twice. Values -1 to 62 are seen.

namespace detail {

inline constexpr int kFirstEnumValue = -1;
inline constexpr int kEnumValueCount = 64;

template <auto Value>
consteval std::string_view EnumeratorName() {
    // The signature ends in "[Value = Type::Name]", or in "[Value = (Type)7]" where the value has no name.
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_suffix(1);
    text.remove_prefix(text.find_last_of(":) ") + 1);
    return text[0] == '-' || (text[0] >= '0' && text[0] <= '9') ? std::string_view() : text;
}

template <class E, int... Index>
consteval auto EnumeratorNames(std::integer_sequence<int, Index...>) {
    return std::array<std::string_view, sizeof...(Index)>{EnumeratorName<static_cast<E>(Index + kFirstEnumValue)>()...};
}

template <class E>
inline constexpr auto kEnumeratorNames = EnumeratorNames<E>(std::make_integer_sequence<int, kEnumValueCount>());

} // namespace detail

/// The enumerator's name; empty for a value that has none.
template <class E>
constexpr std::string_view EnumName(E value) {
    const long index = static_cast<long>(value) - detail::kFirstEnumValue;
    return index >= 0 && index < detail::kEnumValueCount ? detail::kEnumeratorNames<E>[index] : std::string_view();
}

template <class E>
constexpr std::optional<E> ParseEnum(std::string_view name) {
    for (int i = 0; i < detail::kEnumValueCount && !name.empty(); ++i) {
        if (detail::kEnumeratorNames<E>[i] == name)
            return static_cast<E>(i + detail::kFirstEnumValue);
    }
    return std::nullopt;
}

/// Every named value, in numeric order.
template <class E>
const std::vector<E>& EnumValues() {
    static const std::vector<E> values = [] {
        std::vector<E> named;
        for (int i = 0; i < detail::kEnumValueCount; ++i) {
            if (!detail::kEnumeratorNames<E>[i].empty())
                named.push_back(static_cast<E>(i + detail::kFirstEnumValue));
        }
        return named;
    }();
    return values;
}

template <class E>
constexpr int EnumCount() {
    int count = 0;
    for (const std::string_view name : detail::kEnumeratorNames<E>)
        count += name.empty() ? 0 : 1;
    return count;
}
