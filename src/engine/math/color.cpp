/*
 * Converts colours to and from hexadecimal text; reading goes through one 32-bit word with red on
 * top and alpha at the bottom.
 */
#include "engine/math/color.h"

#include <charconv>
#include <fmt/format.h>

std::optional<Color> Color::FromHex(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 4 && text.size() != 7 && text.size() != 9))
        return std::nullopt;
    std::uint32_t bits = 0;
    // Parsing must reach the end, so one stray character refuses the whole text.
    if (std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16).ptr != text.data() + text.size())
        return std::nullopt;
    // Doubles each digit: "#f80" spreads to 0xf0800, and times 0x11 gives 0xff8800.
    if (text.size() == 4)
        bits = ((bits & 0xf00) << 8 | (bits & 0xf0) << 4 | (bits & 0xf)) * 0x11;
    if (text.size() != 9)
        bits = bits << 8 | 0xff;
    const auto channel = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

std::string Color::ToHex() const {
    const auto byte = [](float channel) { return Math::RoundToInt(Math::Clamp01(channel) * 255); };
    return fmt::format("#{:02x}{:02x}{:02x}{:02x}", byte(r), byte(g), byte(b), byte(a));
}
