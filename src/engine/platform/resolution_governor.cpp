#include "engine/platform/resolution_governor.h"

#include <algorithm>
#include <utility>

namespace {

/// Frames are late by the second. One that hitches counts as two, which is too few to matter.
constexpr double kWindowSeconds = 1;
/// One long frame, as when a scene loads, is no second of late ones.
constexpr double kLongestFrame = 0.1;
constexpr double kHeaviestFrame = 2;
constexpr double kLateLoad = 1.04;
/// The load that a larger picture may come to.
constexpr double kRoomyLoad = 0.9;

constexpr double kShortestPatience = 3;
constexpr double kLongestPatience = 60;
constexpr double kTrialSeconds = 15;
/// Where presenting waits for the display, a frame always seems full, and only trying tells whether there is room.
constexpr double kBlindPatience = 8;

/// How much dearer the full picture has to be for a smaller one to be worth it.
constexpr double kWorthwhile = 1.1;

} // namespace

ResolutionGovernor::ResolutionGovernor() : m_secondsToComparison(kShortestPatience) {
    m_patience.fill(kShortestPatience);
}

float ResolutionGovernor::NoteFrame(int pixels, double seconds, double load) {
    if (pixels != m_pixels)
        StartOver(pixels);
    m_windowSeconds += std::min(seconds, kLongestFrame);
    m_windowLoad += std::min(load, kHeaviestFrame);
    m_windowCost += load;
    ++m_windowFrames;
    if (m_windowSeconds >= kWindowSeconds)
        EndWindow();
    return kScales[m_step];
}

void ResolutionGovernor::StartOver(int pixels) {
    // A larger screen needs no less relief.
    const std::size_t step = pixels > m_pixels ? m_step : 0;
    *this = ResolutionGovernor();
    m_pixels = pixels;
    m_step = step;
}

void ResolutionGovernor::EndWindow() {
    const double frames = std::exchange(m_windowFrames, 0);
    const double load = std::exchange(m_windowLoad, 0) / frames;
    const double cost = std::exchange(m_windowCost, 0) / frames;
    m_calmSeconds += m_windowSeconds;
    m_secondsSinceComparison += std::exchange(m_windowSeconds, 0);

    if (m_isComparing)
        return EndComparison(cost);
    const bool isLate = load > kLateLoad;
    m_isInVain = m_isInVain && isLate && m_secondsSinceComparison < m_secondsToComparison;
    if (m_isInVain)
        return;
    if (isLate)
        return StepDown(cost);

    if (m_onTrial && m_calmSeconds > kTrialSeconds) {
        m_onTrial = false;
        m_patience[m_step] = kShortestPatience;
    }
    if (m_step == 0)
        return;
    const double growth = kScales[m_step - 1] / kScales[m_step];
    const bool hasRoom = load * growth * growth < kRoomyLoad;
    if (m_calmSeconds > m_patience[m_step - 1] * (hasRoom ? 1 : kBlindPatience)) {
        --m_step;
        m_onTrial = true;
        m_calmSeconds = 0;
    }
}

void ResolutionGovernor::StepDown(double cost) {
    if (std::exchange(m_onTrial, false))
        m_patience[m_step] = std::min(m_patience[m_step] * 2, kLongestPatience);
    m_calmSeconds = 0;
    if (m_step + 1 < kScales.size()) {
        ++m_step;
    } else if (m_secondsSinceComparison > m_secondsToComparison) {
        m_smallestCost = cost;
        m_isComparing = true;
        m_step = 0;
    }
}

void ResolutionGovernor::EndComparison(double cost) {
    m_isComparing = false;
    m_isInVain = cost < m_smallestCost * kWorthwhile;
    m_step = m_isInVain ? 0 : kScales.size() - 1;
    m_calmSeconds = 0;
    m_secondsSinceComparison = 0;
    m_secondsToComparison = std::max(m_secondsToComparison * 2, kLongestPatience);
}
