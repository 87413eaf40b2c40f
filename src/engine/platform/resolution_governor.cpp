#include "engine/platform/resolution_governor.h"

#include <algorithm>
#include <utility>

namespace {

/// Frames are late by the second. One that hitches counts as two, which is too few to matter.
constexpr double kWindowSeconds = 1;
constexpr double kHeaviestFrame = 2;
constexpr double kLateLoad = 1.04;
/// The load that a larger picture may come to.
constexpr double kRoomyLoad = 0.9;

constexpr double kShortestPatience = 3;
constexpr double kLongestPatience = 60;
constexpr double kTrialSeconds = 15;
/// Where presenting waits for the display, a frame always seems full, and only trying tells whether there is room.
constexpr double kBlindPatience = 8;

} // namespace

ResolutionGovernor::ResolutionGovernor() {
    m_patience.fill(kShortestPatience);
}

float ResolutionGovernor::NoteFrame(double seconds, double load) {
    m_windowSeconds += seconds;
    m_windowLoad += std::min(load, kHeaviestFrame);
    ++m_windowFrames;
    if (m_windowSeconds >= kWindowSeconds)
        EndWindow();
    return kScales[m_step];
}

void ResolutionGovernor::EndWindow() {
    const double load = m_windowLoad / std::exchange(m_windowFrames, 0);
    m_windowLoad = 0;
    m_calmSeconds += std::exchange(m_windowSeconds, 0);
    double& patience = m_patience[m_step];

    if (load > kLateLoad) {
        if (std::exchange(m_onTrial, false))
            patience = std::min(patience * 2, kLongestPatience);
        m_step = std::min(m_step + 1, kScales.size() - 1);
        m_calmSeconds = 0;
        return;
    }
    if (m_onTrial && m_calmSeconds > kTrialSeconds) {
        m_onTrial = false;
        patience = kShortestPatience;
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
