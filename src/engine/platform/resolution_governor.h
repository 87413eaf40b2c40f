#pragma once

#include <array>
#include <cstddef>

/// Says at what share of its full size the world is drawn: less while frames come late, and more again when there is
/// room. It is slow to act, and slower after each step up that proved too much, so that the picture stays calm. Where a
/// smaller picture saves nothing, as on a busy machine or a display slower than it says, the world keeps its full size.
class ResolutionGovernor {
public:
    ResolutionGovernor();

    /// Takes the screen's pixels, the length of a frame and how much of the time allowed for it its work took, waits
    /// for the display included: 1 is just in time. Returns the scale for the next.
    float NoteFrame(int pixels, double seconds, double load);

private:
    static constexpr std::array kScales{1.0f, 0.85f, 0.7f, 0.6f};

    void StartOver(int pixels);
    void EndWindow();
    void StepDown(double cost);
    void EndComparison(double cost);

    int m_pixels = 0; ///< What is known holds for one size of the screen.
    std::size_t m_step = 0;
    /// For how many seconds it must have been calm before a step up to each of the scales.
    std::array<double, kScales.size()> m_patience;
    double m_calmSeconds = 0; ///< Since the last late second or change.
    bool m_onTrial = false;   ///< The last change was a step up.

    // When even the smallest picture is late, it is compared with a second of the full one.
    bool m_isComparing = false;
    bool m_isInVain = false; ///< The last comparison found no difference.
    double m_smallestCost = 0;
    double m_secondsSinceComparison = 0;
    double m_secondsToComparison;

    double m_windowSeconds = 0;
    double m_windowLoad = 0;
    double m_windowCost = 0; ///< The load, with heavy frames in full.
    int m_windowFrames = 0;
};
