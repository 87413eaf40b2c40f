/*
 * Turns colour texts into `Color` values. `Color::Parse` strips an optional alpha and brightness,
 * resolves the rest as a hex code or as a name from the palette asset, and returns nothing when
 * any part fails.
 */
#include "engine/assets/fields.h"

namespace {

/// The named colours.
class Palette final : public Asset {
public:
    static constexpr std::string_view kFolder = "settings";

    static std::optional<Color> Find(std::string_view name) {
        const auto& colours = Assets::Load<Palette>("palette")->m_colours;
        const auto found = colours.find(name);
        return found == colours.end() ? std::nullopt : Color::FromHex(found->second);
    }

private:
    void Describe(Fields& fields) override { fields.Required("colours", m_colours); }

    std::map<std::string, std::string, std::less<>> m_colours;
};

/// Splits a trailing mark and number off `text`; 1 when there is none.
std::optional<float> TakeFactor(std::string_view& text, char mark) {
    const auto at = text.rfind(mark);
    if (at == text.npos)
        return 1.0f;
    // `exchange` shortens `text` and hands back the old view, whose tail is parsed.
    return Strings::ParseFloat(std::exchange(text, text.substr(0, at)).substr(at + 1));
}

} // namespace

REGISTER_ASSET(Palette);

std::optional<Color> Color::Parse(std::string_view text) {
    const auto alpha = TakeFactor(text, '@');
    const auto brightness = TakeFactor(text, '*');
    const auto color = text.starts_with('#') ? FromHex(text) : Palette::Find(text);
    if (!color || !alpha || !brightness)
        return std::nullopt;
    return *color * Color{*brightness, *brightness, *brightness, *alpha};
}

Color Color::Named(std::string_view name) {
    if (const auto color = Parse(name))
        return *color;
    throw AssetError("There is no colour \"" + std::string(name) + "\"");
}
