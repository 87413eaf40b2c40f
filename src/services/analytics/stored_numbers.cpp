/*
 * Reads and updates times, counts and first-time marks in the preferences, and writes amounts as
 * plain decimal text.
 */
#include "services/analytics/stored_numbers.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "engine/base/date_time.h"
#include "engine/base/strings.h"
#include "engine/platform/preferences.h"

namespace Dasko::Sdk {

std::int64_t UnixNow() {
    return static_cast<std::int64_t>(std::floor(DateTime::UtcNow().UnixSeconds()));
}

std::optional<std::int64_t> StoredSeconds(std::string_view key) {
    constexpr std::int64_t kWholeCalendar = DateTime::kMaxTicks / TimeSpan::kTicksPerSecond;
    const auto seconds = Strings::ParseInt64(Preferences::GetString(key));
    // Numbers beyond the calendar count as damaged, which also keeps the difference of two stored
    // times from overflowing.
    return seconds && *seconds >= -kWholeCalendar && *seconds <= kWholeCalendar ? seconds : std::nullopt;
}

int IncrementStored(std::string_view key) {
    const int count = Incremented(Preferences::GetInt(key));
    Preferences::SetInt(key, count);
    return count;
}

bool MarkFirstTime(std::string_view key) {
    if (Preferences::GetInt(key) != 0)
        return false;
    Preferences::SetInt(key, 1);
    return true;
}

std::string DecimalText(double amount) {
    constexpr double kLimit = 0x1p96;
    constexpr int kDigitsAfterFirst = 14;
    constexpr int kMostDecimals = 28;
    if (std::isnan(amount))
        return "0";
    const std::string sign = amount < 0 ? "-" : "";
    const double size = std::abs(amount);
    // Also catches infinity; the text is 2^96 - 1, the largest size that fits.
    if (size >= kLimit)
        return sign + "79228162514264337593543950335";

    const std::string scientific = fmt::format("{:.{}e}", size, kDigitsAfterFirst);
    // 1234.5 becomes 1.23450000000000e+03, so 14 - 3 = 11 decimals keep 15 significant digits.
    const int decimals = kDigitsAfterFirst - std::stoi(scientific.substr(scientific.find('e') + 1));
    // For 1e20 this is -6: the 15 digits are followed by 6 zeros.
    if (decimals <= 0)
        return sign + scientific[0] + scientific.substr(2, kDigitsAfterFirst) + std::string(-decimals, '0');
    std::string text = fmt::format("{:.{}f}", size, std::min(decimals, kMostDecimals));
    // The text has a decimal point here, so 100.000000000000 loses its decimals but keeps the
    // zeros of 100.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.'))
        text.pop_back();
    // An amount too small for 28 decimals ends as 0, which must not carry a minus sign.
    return text == "0" ? text : sign + text;
}

} // namespace Dasko::Sdk
