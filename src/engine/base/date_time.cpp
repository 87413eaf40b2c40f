/*
 * Converts ticks to and from calendar parts, text and Unix seconds. Dates go through std::chrono
 * as whole days since the first day of year 1, and the time of day is plain integer arithmetic.
 * Parse eats its text from the front with the small helpers, and checks the ranges before it calls
 * FromParts.
 */
#include "engine/base/date_time.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <fmt/format.h>

namespace {

namespace chrono = std::chrono;

constexpr chrono::sys_days kFirstDay = chrono::year(1) / 1 / 1;
// The 719,162 days from year 1 to 1970, at 864,000,000,000 ticks each.
constexpr DateTime kUnixEpoch{621'355'968'000'000'000};

chrono::sys_days DayOf(DateTime moment) {
    return kFirstDay + chrono::days(moment.Ticks / TimeSpan::kTicksPerDay);
}

bool Skip(std::string_view& text, char expected) {
    if (!text.starts_with(expected))
        return false;
    text.remove_prefix(1);
    return true;
}

bool StartsWithDigit(std::string_view text) {
    return !text.empty() && text[0] >= '0' && text[0] <= '9';
}

// Needs exactly `count` digits to succeed; on failure the digits read so far are already gone from
// `text`.
bool TakeDigits(std::string_view& text, int count, int& value) {
    for (value = 0; count > 0 && StartsWithDigit(text); --count, text.remove_prefix(1))
        value = value * 10 + (text[0] - '0');
    return count == 0;
}

TimeSpan TakeFraction(std::string_view& text) {
    TimeSpan fraction;
    // Each digit is worth a tenth of the one before: "25" gives 2,000,000 + 500,000 ticks. After
    // seven digits the unit is 0, so further ones are consumed but add nothing.
    for (auto unit = TimeSpan::kTicksPerSecond / 10; StartsWithDigit(text); unit /= 10, text.remove_prefix(1))
        fraction.Ticks += (text[0] - '0') * unit;
    return fraction;
}

} // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) {
    constexpr auto kLimit = static_cast<double>(DateTime::kMaxTicks);
    // Clamping comes before rounding, because llround has no defined result for a value outside
    // its range; NaN is caught first for the same reason.
    return {std::isnan(seconds) ? 0 : std::llround(std::clamp(seconds * kTicksPerSecond, -kLimit, kLimit))};
}

DateTime DateTime::FromParts(int year, int month, int day, int hour, int minute, int second) {
    const chrono::sys_days date = chrono::year(year) / month / day;
    // The parts are not checked here: an hour of 24 simply carries into the next day.
    const std::int64_t seconds = (date - kFirstDay).count() * 86'400 + hour * 3600LL + minute * 60LL + second;
    return DateTime{} + TimeSpan{seconds * TimeSpan::kTicksPerSecond};
}

DateTime DateTime::FromUnixSeconds(double seconds) {
    return kUnixEpoch.AddSeconds(seconds);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0;
    TimeSpan fraction;
    bool good = TakeDigits(text, 4, year) && Skip(text, '-') && TakeDigits(text, 2, month) && Skip(text, '-') &&
                TakeDigits(text, 2, day);
    if (good && (Skip(text, 'T') || Skip(text, ' '))) {
        good = TakeDigits(text, 2, hour) && Skip(text, ':') && TakeDigits(text, 2, minute) &&
               (!Skip(text, ':') || TakeDigits(text, 2, second));
        if (Skip(text, '.'))
            fraction = TakeFraction(text);
        Skip(text, 'Z');
    }
    // Leftover text fails the parse, and ok() rejects days such as 30 February.
    if (!good || !text.empty() || year < 1 || !(chrono::year(year) / month / day).ok() || hour > 23 || minute > 59 ||
        second > 59)
        return std::nullopt;
    return FromParts(year, month, day, hour, minute, second) + fraction;
}

int DateTime::Year() const {
    return static_cast<int>(chrono::year_month_day(DayOf(*this)).year());
}

int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(chrono::year_month_day(DayOf(*this)).month()));
}

int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(chrono::year_month_day(DayOf(*this)).day()));
}

double DateTime::UnixSeconds() const {
    return (*this - kUnixEpoch).TotalSeconds();
}

std::string DateTime::ToString() const {
    std::string text =
        fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", Year(), Month(), Day(), Hour(), Minute(), Second());
    if (const auto fraction = Ticks % TimeSpan::kTicksPerSecond)
        text += fmt::format(".{:07}", fraction);
    return text;
}

DateTime DateTime::operator+(TimeSpan span) const {
    // With the start inside the calendar, neither bound of the second clamp can overflow, and the
    // sum stays between 0 and kMaxTicks.
    const auto from = std::clamp<std::int64_t>(Ticks, 0, kMaxTicks);
    return {from + std::clamp(span.Ticks, -from, kMaxTicks - from)};
}
