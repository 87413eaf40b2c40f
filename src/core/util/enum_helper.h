#pragma once

#include <any>
#include <optional>
#include <vector>

inline namespace QuillLib {
namespace EnumHelper {

/// The first annotation of kind `T` on an enumerator. An enumeration gives its own with a function beside it:
///
///     std::vector<std::any> AnnotationsOf(Tier tier);
template <class T, class Enum>
std::optional<T> GetAttributeOfType([[maybe_unused]] Enum value) {
    if constexpr (requires { AnnotationsOf(value); }) {
        for (const std::any& annotation : AnnotationsOf(value)) {
            if (const T* found = std::any_cast<T>(&annotation))
                return *found;
        }
    }
    return std::nullopt;
}

} // namespace EnumHelper
} // namespace QuillLib
