#pragma once

#include "engine/base/date_time.h"
#include "ui_framework/localisation/translate_tmp.h"

#include <fmt/format.h>

/// Writes the time left as all its hours, then minutes and seconds.
inline void ShowCountdown(TranslateTMP& text, TimeSpan left) {
    const auto twoDigits = [](int number) { return fmt::format("{:02}", number); };
    text.SetTextFast("ui_time_until_daily_deals_reset", twoDigits(left.Days() * 24 + left.Hours()),
                     twoDigits(left.Minutes()), twoDigits(left.Seconds()));
}
