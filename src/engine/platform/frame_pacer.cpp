#include "engine/platform/frame_pacer.h"

#include <algorithm>
#include <utility>

namespace {

/// A display's rate is told in whole hertz. Allowing frames a little shorter than that leaves the display in charge.
constexpr double kShortestFrame = 0.98;
/// Of a refresh: far enough into the last one that the one before it has surely gone.
constexpr double kIntoLastRefresh = 0.25;

} // namespace

void FramePacer::SetRates(int target, int refresh) {
    m_refreshesPerFrame = 1;
    m_refreshSeconds = 0;
    if (target <= 0)
        return;
    const double rate = refresh > 0 ? refresh : target;
    const int fewer = std::max(1, static_cast<int>(rate / target));
    m_refreshesPerFrame = target - rate / (fewer + 1) < rate / fewer - target ? fewer + 1 : fewer;
    m_refreshSeconds = 1 / rate;
}

double FramePacer::NextFrameDue() const {
    return m_earliestStart + m_refreshSeconds * m_refreshesPerFrame * kShortestFrame;
}

double FramePacer::Load() const {
    return m_refreshSeconds > 0 ? (m_clock.Now() - m_frameStart) / (m_refreshSeconds * m_refreshesPerFrame) : 0;
}

double FramePacer::BeginFrame() {
    const double due = NextFrameDue();
    // A late frame is not made up for by hurrying the next ones.
    m_earliestStart = std::max(due, m_clock.Now());
    if (m_clock.Now() < due)
        m_clock.SleepUntil(due);
    const double now = m_clock.Now();
    return now - std::exchange(m_frameStart, now);
}

void FramePacer::AwaitLastRefresh() {
    const double time = m_frameStart + m_refreshSeconds * (m_refreshesPerFrame - 1 + kIntoLastRefresh);
    if (m_refreshesPerFrame > 1 && m_clock.Now() < time)
        m_clock.SleepUntil(time);
}
