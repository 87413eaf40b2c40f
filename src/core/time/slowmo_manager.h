#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

/// The shape of a slow-motion pulse. Durations are real seconds.
struct SlowMoParameters {
    float TimeScale = 0; ///< At the bottom of the pulse.
    float Attack = 0;
    float Sustain = 0;
    float Decay = 0;
    int Priority = 0;

    void Describe(Fields& fields);
};

/// Dips the time scale and brings it back to 1. It never unpauses the game: during a pause it moves the scale that the
/// resume restores.
class SlowmoManager : public Component {
public:
    /// Replaces a running pulse, unless that one has a higher priority.
    void SlowMoPulse(float targetTimescale, float attack, float sustain, float decay, int priority = 0);
    void SlowMoPulse(const SlowMoParameters& parameters);
    /// Moves the time scale and leaves it there.
    void SmoothTimeScale(float targetTimescale, float duration);

private:
    static constexpr int kNoPulse = std::numeric_limits<int>::min();

    void OnCreate() override;
    Tween TweenTimeScale(float target, float seconds);

    Tween m_previousTweener;
    int m_lastSlowmoPriority = kNoPulse;
};

} // namespace QuillLib
