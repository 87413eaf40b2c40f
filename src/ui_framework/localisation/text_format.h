#pragma once

#include <fmt/format.h>
#include <optional>
#include <span>
#include <string>
#include <string_view>

inline namespace QuillLib {

/// A value for a placeholder: anything that can be printed. A number also obeys the placeholder's format.
struct TextArgument {
    template <class T>
        requires fmt::is_formattable<T>::value
    TextArgument(const T& value) : text(fmt::to_string(value)) {
        if constexpr (std::is_arithmetic_v<T>)
            number = static_cast<double>(value);
    }

    std::string text;
    std::optional<double> number;
};

/// Fills "{0}", "{1}"...; a doubled brace is one brace. A number may have a format: "{0:00}", "{0:0.##}", "{0:F1}",
/// "{0:D2}" or "{0:N0}" (with thousands). Throws `std::invalid_argument` for a stray brace or a missing argument.
std::string FormatText(std::string_view format, std::span<const TextArgument> arguments);

inline std::string FormatText(std::string_view format, const TextArgument& argument) {
    return FormatText(format, {&argument, 1});
}

} // namespace QuillLib
