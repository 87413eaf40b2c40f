#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// A length of calendar time, in ticks of 100 ns.
struct TimeSpan {
    static constexpr std::int64_t kTicksPerSecond = 10'000'000;
    static constexpr std::int64_t kTicksPerDay = kTicksPerSecond * 86'400;

    std::int64_t Ticks = 0;

    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86'400); }

    double TotalSeconds() const { return static_cast<double>(Ticks) / kTicksPerSecond; }
    double TotalMilliseconds() const { return TotalSeconds() * 1000; }
    double TotalMinutes() const { return TotalSeconds() / 60; }
    double TotalHours() const { return TotalSeconds() / 3600; }

    /// The parts as a clock shows them.
    int Days() const { return static_cast<int>(Ticks / kTicksPerDay); }
    int Hours() const { return static_cast<int>(Ticks / (kTicksPerSecond * 3600) % 24); }
    int Minutes() const { return static_cast<int>(Ticks / (kTicksPerSecond * 60) % 60); }
    int Seconds() const { return static_cast<int>(Ticks / kTicksPerSecond % 60); }

    TimeSpan operator+(TimeSpan other) const { return {Ticks + other.Ticks}; }
    TimeSpan operator-(TimeSpan other) const { return {Ticks - other.Ticks}; }
    auto operator<=>(const TimeSpan&) const = default;
};

/// A calendar moment, in ticks of 100 ns since midnight on 1 January of year 1, which is also the default.
struct DateTime {
    static constexpr std::int64_t kMaxTicks = 3'155'378'975'999'999'999; ///< The end of year 9999.

    std::int64_t Ticks = 0;

    /// The engine's calendar. Any thread may read it.
    static DateTime Now();
    static DateTime UtcNow();

    static DateTime FromParts(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromUnixSeconds(double seconds);
    /// Reads "2026-03-02", optionally followed by "T09:00", ":30", ".25" and "Z".
    static std::optional<DateTime> Parse(std::string_view text);

    /// Midnight of the same day.
    DateTime Date() const { return {Ticks - Ticks % TimeSpan::kTicksPerDay}; }
    TimeSpan TimeOfDay() const { return {Ticks % TimeSpan::kTicksPerDay}; }
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    double UnixSeconds() const;
    /// "2026-03-02T09:00:30", with the fraction of a second when there is one.
    std::string ToString() const;

    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }

    /// Stops at either end of the calendar.
    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const { return *this + TimeSpan{-span.Ticks}; }
    TimeSpan operator-(DateTime other) const { return {Ticks - other.Ticks}; }
    auto operator<=>(const DateTime&) const = default;
};

namespace Calendar {

/// Moves the calendar, and no other clock, as if the player had been away.
void Advance(TimeSpan span);
/// Local time minus UTC.
TimeSpan UtcOffset();

} // namespace Calendar
