/*
 * Finds a key by name in a table made from the same list as the enum, so an index is the key's
 * value.
 */
#include "engine/platform/key.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace {

#define HOLDFAST_KEY(name) #name,
constexpr std::array<std::string_view, size_t(Key::Count)> kNames{HOLDFAST_KEYS(HOLDFAST_KEY)};
#undef HOLDFAST_KEY

} // namespace

std::optional<Key> ParseKey(std::string_view name) {
    // Unsigned, because std::tolower is undefined for most negative values.
    const auto sameLetter = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    for (size_t i = 0; i < kNames.size(); ++i)
        if (std::ranges::equal(kNames[i], name, sameLetter))
            return Key(i);
    return std::nullopt;
}
