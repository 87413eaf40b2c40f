#pragma once

#include "engine/base/date_time.h"

#include <string>

inline namespace QuillLib {

class TranslateTMP;

/// The time left as every screen writes it, "03:59:08": all its hours, then the minutes and seconds. It is never less
/// than nothing.
std::string CountdownText(TimeSpan left);

/// The same, as the three arguments of a translated text.
void ShowCountdown(TranslateTMP& text, TimeSpan left, const std::string& key = "ui_time_until_daily_deals_reset");

} // namespace QuillLib
