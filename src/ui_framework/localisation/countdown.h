#pragma once

#include "engine/base/date_time.h"

#include <string>

inline namespace QuillLib {

class TranslateTMP;

/// Gives a translated text the time left as three arguments of two digits: all its hours, the minutes and the seconds.
/// It is never less than nothing.
void ShowCountdown(TranslateTMP& text, TimeSpan left, const std::string& key = "ui_time_until_daily_deals_reset");

} // namespace QuillLib
