/*
 * Formats the time left for a translated text.
 */
#include "ui_framework/localisation/countdown.h"

#include "engine/math/math.h"
#include "ui_framework/localisation/translate_tmp.h"

#include <fmt/ranges.h>

void QuillLib::ShowCountdown(TranslateTMP& text, TimeSpan left, const std::string& key) {
    left = std::max(left, TimeSpan());
    const auto twoDigits = [](int number) { return fmt::format("{:02}", number); };
    // Hours include whole days, so 1 day and 2 hours show as 26; minutes and seconds are what
    // remains.
    text.SetTextFast(key, twoDigits(Math::TruncateToInt(left.TotalHours())), twoDigits(left.Minutes()),
                     twoDigits(left.Seconds()));
}
