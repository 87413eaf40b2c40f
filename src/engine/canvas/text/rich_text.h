#pragma once

#include "engine/math/color.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// One letter or inline picture of a text, with the style that the tags around it give.
struct StyledChar {
    char32_t code = 0;
    int sprite = -1; ///< The N of `<sprite=N>`.
    float scale = 1; ///< Of the text's font size.
    bool bold = false;
    bool struck = false;
    bool waits = false; ///< A typewriter holds it back until the player touches the screen.
    std::optional<Color> color;
};

/// Reads `<b>`, `<s>`, `<color=gold>`, `<color=#ff8800>`, `<size=60>`, `<size=70%>`, their closing forms, `<sprite=N>`,
/// `<br>` and `<wait>`. Anything else between angle brackets is ordinary text.
std::vector<StyledChar> ParseRichText(std::string_view text, float fontSize);

/// The text as a reader sees it: without tags and inline pictures.
std::string StripRichText(std::string_view text);

/// Takes the first character off UTF-8 text, which must not be empty. A malformed byte gives U+FFFD.
char32_t TakeCodePoint(std::string_view& text);
