#pragma once

#include "engine/animation/animator_controller.h"

/// The running state of a controller: its parameters, where each layer stands, and the pose that results. It knows
/// nothing of objects, and calls nobody: what should be told is left in `Notices`.
class StateMachine {
public:
    /// A clip event, or a call to the behaviours of a state.
    struct Notice {
        const ClipEvent* event = nullptr;
        void (StateBehaviour::*hook)(Animator&, const AnimatorStateInfo&, int) = nullptr;
        const AnimatorState* state = nullptr;
        AnimatorStateInfo info{};
        int layer = 0;
    };

    const AnimatorController* Controller() const { return m_controller.Get(); }
    void SetController(const Ref<AnimatorController>& controller);
    void RestartStates();
    void ResetParameters() { m_parameters.clear(); }

    void SetParameter(std::string_view name, float value);
    float Parameter(std::string_view name) const;

    void Play(int layer, int state, double plays);
    void CrossFade(int layer, int state, float seconds);
    /// The state that the layer is in or is fading to.
    int Destination(int layer) const { return m_layers[layer].Leading().state; }
    AnimatorStateInfo Current(int layer) const;
    AnimatorStateInfo Next(int layer) const;

    void Advance(float seconds);
    /// One for each target of the controller.
    std::span<const JointPose> Pose();
    std::vector<Notice>& Notices() { return m_notices; }

private:
    using Weights = std::array<float, AnimatorState::kMaxMotions>;

    struct Playback {
        int state = 0;
        double plays = 0;
        bool fresh = true; ///< Not yet advanced, so that an event right at its start is still due.
    };
    struct Layer {
        const Playback& Leading() const { return next ? *next : current; }
        float FadeShare() const { return next ? fadeElapsed / fadeSeconds : 0; }

        Playback current;
        std::optional<Playback> next;
        float fadeSeconds = 0;
        float fadeElapsed = 0;
        std::vector<JointPose> shown; ///< The result up to and including this layer, as last posed.
        std::vector<JointPose> held;  ///< When not empty, the fade starts from this instead of from `current`.
    };

    const AnimatorState& State(int layer, const Playback& playback) const;
    Weights BlendWeights(const AnimatorState& state) const;
    float PlaysPerSecond(const AnimatorState& state) const;
    AnimatorStateInfo Info(int layer, const Playback& playback) const;
    void Notify(int layer, const Playback& playback, decltype(Notice::hook) hook);
    void NotifyExit(int layer, const Playback& playback);
    bool Holds(const AnimatorTransition::Conditions& conditions) const;
    void TakeTransition(int layer);
    void Advance(int layer, Playback& playback, float seconds, bool audible);
    void CollectEvents(const Clip& clip, const Playback& from, double to);
    /// How far the layer silences those above it.
    float WholeBodyShare(int layer) const;
    /// Leaves `pose` alone for a state without a clip.
    void Sample(int layer, const Playback& playback, std::vector<JointPose>& pose);

    Ref<AnimatorController> m_controller;
    std::map<std::string, float, std::less<>> m_parameters;
    std::vector<Layer> m_layers;
    std::vector<Notice> m_notices;
    std::vector<std::string_view> m_usedTriggers;
    std::vector<JointPose> m_pose, m_from, m_to, m_motion;
};
