#pragma once

#include "engine/animation/tween.h"
#include "engine/math/curve.h"
#include "engine/math/random.h"
#include "engine/scene/engine.h"

#include <optional>

/// What a `Tween` handle stands for: one moving value, or a timeline of other tweens. For the tweens' own use.
class TweenState {
public:
    enum class Status { Playing, Paused, Complete, Killed };
    struct Step {
        float start = 0;
        std::shared_ptr<TweenState> tween;
    };

    Tween::Target target;
    Tween::Target link;
    float duration = 0; ///< Of one loop.
    float delay = 0;
    int loops = 1;
    LoopMode loopMode = LoopMode::Restart;
    Ease ease = Ease::OutQuad;
    std::optional<Curve> curve;
    bool unscaled = false;

    std::function<TweenValue()> get;
    std::function<void(TweenValue)> set;
    std::function<Vec4(Vec4 from, Vec4 to, float t)> mix; ///< A straight line when empty.
    std::optional<Vec4> from;
    Vec4 to{0};
    bool relative = false;

    std::vector<Step> steps; ///< In order of their starts.
    float lastAppend = 0;

    Tween::Callback onStart;
    Tween::Callback onUpdate;
    Tween::Callback onComplete;

    Status status = Status::Playing;
    bool isStep = false;
    bool isListed = false; ///< In the system's list.
    double elapsed = 0;

    bool IsActive() const { return (status == Status::Playing || status == Status::Paused) && !IsOrphaned(); }
    bool IsOrphaned() const;
    bool IsEndless() const { return loops < 0; }
    float TotalSeconds() const { return delay + duration * float(std::max(loops, 1)); }

    /// Moves forward to that time since it was made, with callbacks.
    void AdvanceTo(double time);
    /// Writes the value of that time, without callbacks.
    void Show(double time);
    /// Makes it and its steps ready to play again.
    void Rewind();
    void Kill();

private:
    struct Moment {
        int loop = 0;
        float progress = 0; ///< From 1 down to 0 on the way back of a yoyo.
        bool backward = false;
        bool finished = false;
    };

    Moment MomentAt(double time) const;
    void Write(const Moment& moment);
    void AdvanceSteps(double time);
    void ShowSteps(double time);

    bool m_started = false;
    int m_loop = 0;
    unsigned m_run = 0; ///< Changes when a callback kills, completes or restarts the tween that called it.
};

/// Moves every playing tween on, once a frame, in the order of their making.
class TweenSystem : public EngineSystem {
public:
    void Add(const std::shared_ptr<TweenState>& tween);
    std::vector<std::shared_ptr<TweenState>> ActiveOn(const Tween::Target& target) const;
    /// As `TweenState::AdvanceTo`, but a tween that throws is logged and killed.
    static void Advance(std::shared_ptr<TweenState> tween, double time);

    RandomGenerator shakes; ///< Apart from the game's generator, so that looks never change play.

private:
    void Run(FrameStage stage) override;

    std::vector<std::shared_ptr<TweenState>> m_tweens;
};
