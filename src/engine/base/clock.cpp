/*
 * Frame time, physics steps and the calendar share one set of variables here. BeginFrame adds a
 * frame's seconds to the scaled and unscaled totals, and BeginPhysicsStep then returns true while
 * scaled time covers another step, with EndPhysicsStep closing each one. When Reset gets a start
 * date, real time and the calendar follow the frames instead of the system's clocks.
 */
#include "engine/base/clock.h"

#include "engine/base/time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>

namespace {

/// After a hitch the game slows down rather than jumps.
constexpr double kLongestFrame = 0.1;
constexpr double kPhysicsStep = 0.02;
constexpr float kMaxScale = 100;

struct FrameTime {
    double scaled = 0;
    double unscaled = 0;
    float delta = 0;
    float unscaledDelta = 0;
    float scale = 1;
    std::int64_t frame = 0;
    std::int64_t physicsSteps = 0;
    bool inPhysicsStep = false;
};

FrameTime g_time;
std::atomic<bool> g_virtual;
std::atomic<double> g_virtualSeconds;
/// The virtual calendar's start, or how far the real one has been moved.
std::atomic<std::int64_t> g_calendarTicks;
std::chrono::steady_clock::time_point g_start = std::chrono::steady_clock::now();

} // namespace

namespace Clock {

void Reset(std::optional<DateTime> virtualStart) {
    g_time = {};
    g_virtual = virtualStart.has_value();
    g_virtualSeconds = 0;
    g_calendarTicks = virtualStart.value_or(DateTime{}).Ticks;
    g_start = std::chrono::steady_clock::now();
}

void BeginFrame(double seconds) {
    // The cap comes before the scale, and unscaled time is not capped: a frame of 0.5 s at scale 2
    // adds 0.2 s scaled and 0.5 s unscaled.
    const double scaled = std::min(seconds, kLongestFrame) * g_time.scale;
    ++g_time.frame;
    g_time.scaled += scaled;
    g_time.unscaled += seconds;
    g_time.delta = static_cast<float>(scaled);
    g_time.unscaledDelta = static_cast<float>(seconds);
    g_virtualSeconds = g_time.unscaled;
}

bool BeginPhysicsStep() {
    // A step is due once its end is reached: at 0.05 s steps 1 and 2 may run, while step 3 waits
    // for 0.06 s. Multiplying the count avoids the drift of a running sum.
    if (static_cast<double>(g_time.physicsSteps + 1) * kPhysicsStep > g_time.scaled + 1e-9)
        return false;
    ++g_time.physicsSteps;
    g_time.inPhysicsStep = true;
    return true;
}

void EndPhysicsStep() {
    g_time.inPhysicsStep = false;
}

double ScaledNow() {
    return g_time.scaled;
}

} // namespace Clock

namespace Time {

float Delta() {
    return g_time.inPhysicsStep ? kPhysicsStep : g_time.delta;
}

float UnscaledDelta() {
    return g_time.unscaledDelta;
}

float Now() {
    return static_cast<float>(g_time.scaled);
}

float UnscaledNow() {
    return static_cast<float>(g_time.unscaled);
}

double RealNow() {
    if (g_virtual)
        return g_virtualSeconds;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - g_start).count();
}

std::int64_t Frame() {
    return g_time.frame;
}

float Scale() {
    return g_time.scale;
}

void SetScale(float scale) {
    // Zero, negative and NaN scales all become 0, which stops scaled time.
    g_time.scale = scale > 0 ? std::min(scale, kMaxScale) : 0;
}

float PhysicsBlend() {
    // The share of the next step already covered: 0.05 s after two steps gives 0.5.
    const double steps = g_time.scaled / ::kPhysicsStep - static_cast<double>(g_time.physicsSteps);
    return static_cast<float>(std::clamp(steps, 0.0, 1.0));
}

} // namespace Time

DateTime DateTime::UtcNow() {
    if (g_virtual)
        return DateTime{g_calendarTicks}.AddSeconds(g_virtualSeconds);
    const std::chrono::duration<double> sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return FromUnixSeconds(sinceEpoch.count()) + TimeSpan{g_calendarTicks};
}

DateTime DateTime::Now() {
    return UtcNow() + Calendar::UtcOffset();
}

namespace Calendar {

void Advance(TimeSpan span) {
    // Adding works in both modes: it shifts the virtual calendar's start, or the offset that
    // UtcNow adds to the system clock.
    g_calendarTicks += span.Ticks;
}

TimeSpan UtcOffset() {
    if (g_virtual)
        return {};
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return TimeSpan::FromSeconds(static_cast<double>(local.tm_gmtoff));
}

} // namespace Calendar
