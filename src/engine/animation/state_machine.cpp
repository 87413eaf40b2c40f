/*
 * Runs the layers of an animator controller: it picks states, moves them on in time, queues what
 * behaviours and clip events have to hear, and blends clips into a pose. Advance takes transitions
 * first, then moves each layer's current state and, during a fade, its next one; Pose reads the
 * outcome without moving time. Time is counted in plays, so clips of different lengths can run in
 * step. Notices gather in m_notices in the order they arise.
 */
#include "engine/animation/state_machine.h"

namespace {

/// Keeps an absurd speed or frame length from raising events without end.
constexpr double kMaxPlaysPerStep = 1000;

} // namespace

void StateMachine::SetController(const Ref<AnimatorController>& controller) {
    std::optional<Playback> kept;
    // Looked up while the old controller is still in place, as State reads from it. A state of the
    // same name in the first layer goes on from where it was; the other layers start afresh.
    if (m_controller && controller) {
        const Playback& leading = m_layers[0].Leading();
        if (const int state = controller->Layers()[0].FindState(State(0, leading).name); state >= 0)
            kept = {state, leading.plays, leading.fresh};
    }
    m_controller = controller;
    m_layers.assign(controller ? controller->Layers().size() : 0, {});
    if (kept)
        m_layers[0].current = *kept;
}

void StateMachine::RestartStates() {
    for (Layer& layer : m_layers)
        layer = {};
}

void StateMachine::SetParameter(std::string_view name, float value) {
    if (const auto found = m_parameters.find(name); found != m_parameters.end())
        found->second = value;
    else
        m_parameters.emplace(name, value);
}

float StateMachine::Parameter(std::string_view name) const {
    // A NaN or infinite value reads as 0, so it cannot spread into weights or speeds.
    if (const auto found = m_parameters.find(name); found != m_parameters.end())
        return std::isfinite(found->second) ? found->second : 0;
    return m_controller ? m_controller->DefaultValue(name) : 0;
}

const AnimatorState& StateMachine::State(int layer, const Playback& playback) const {
    return m_controller->Layers()[layer].states[playback.state];
}

StateMachine::Weights StateMachine::BlendWeights(const AnimatorState& state) const {
    Vec2 point{0};
    for (size_t i = 0; i < state.blendBy.size(); ++i)
        point[static_cast<int>(i)] = Parameter(state.blendBy[i]);

    // A clip's weight falls from 1 at its own place to 0 at each of the others; on a line that is a plain mix.
    Weights weights{};
    float total = 0;
    for (size_t i = 0; i < state.blend.size(); ++i) {
        const Vec2 own = state.blend[i].at;
        weights[i] = 1;
        for (const AnimatorState::Motion& other : state.blend) {
            // With clips at 0 and 1, a point of 0.25 gives weights of 0.75 and 0.25. Clips at the
            // same place skip one another, which avoids a division by zero.
            if (const Vec2 away = other.at - own; away != Vec2(0))
                weights[i] =
                    std::min(weights[i], Math::Clamp01(1 - glm::dot(point - own, away) / glm::dot(away, away)));
        }
        total += weights[i];
    }
    for (float& weight : weights)
        weight = total > 0 ? weight / total : 0;
    return weights;
}

float StateMachine::PlaysPerSecond(const AnimatorState& state) const {
    const Weights weights = BlendWeights(state);
    float rate = 0;
    // Rates are averaged, not lengths: an even mix of a 1 second and a 2 second clip runs at 0.75
    // plays per second.
    for (size_t i = 0; i < state.blend.size(); ++i)
        rate += weights[i] / m_controller->Clips()[state.blend[i].index].length;
    return rate > 0 ? rate : 1;
}

AnimatorStateInfo StateMachine::Info(int layer, const Playback& playback) const {
    const AnimatorState& state = State(layer, playback);
    return {state.name, static_cast<float>(playback.plays), 1 / PlaysPerSecond(state)};
}

AnimatorStateInfo StateMachine::Current(int layer) const {
    return layer >= 0 && layer < std::ssize(m_layers) ? Info(layer, m_layers[layer].current) : AnimatorStateInfo{};
}

AnimatorStateInfo StateMachine::Next(int layer) const {
    if (layer < 0 || layer >= std::ssize(m_layers))
        return {};
    const std::optional<Playback>& next = m_layers[layer].next;
    return next ? Info(layer, *next) : AnimatorStateInfo{};
}

void StateMachine::Notify(int layer, const Playback& playback, decltype(Notice::hook) hook) {
    // The info is taken now, so the hook hears the time at which the notice was queued, even if
    // the layer has moved on.
    if (const AnimatorState& state = State(layer, playback); !state.behaviours.empty())
        m_notices.push_back({nullptr, hook, &state, Info(layer, playback), layer});
}

void StateMachine::NotifyExit(int layer, const Playback& playback) {
    // A state that never ran was never entered, so it is not left either.
    if (!playback.fresh)
        Notify(layer, playback, &StateBehaviour::OnStateExit);
}

void StateMachine::Play(int index, int state, double plays) {
    Layer& layer = m_layers[index];
    NotifyExit(index, layer.current);
    if (layer.next)
        NotifyExit(index, *layer.next);
    layer.current = {state, plays};
    layer.next.reset();
    layer.held.clear();
}

void StateMachine::CrossFade(int index, int state, float seconds) {
    // Written this way round so that NaN also goes to Play.
    if (!(seconds > 0))
        return Play(index, state, 0);
    Layer& layer = m_layers[index];
    if (layer.next) {
        // A fade that is cut short goes on from the pose on screen, so nothing jumps.
        NotifyExit(index, layer.current);
        layer.current = *layer.next;
        layer.held = layer.shown;
    }
    layer.next = Playback{state};
    layer.fadeSeconds = seconds;
    layer.fadeElapsed = 0;
}

bool StateMachine::Holds(const AnimatorTransition::Conditions& conditions) const {
    return std::ranges::all_of(conditions.all, [this](const AnimatorCondition& condition) {
        return condition.HoldsFor(Parameter(condition.parameter));
    });
}

void StateMachine::TakeTransition(int layer) {
    const auto take = [&](int state, float fade, const AnimatorTransition::Conditions& conditions) {
        for (const AnimatorCondition& condition : conditions.all) {
            if (m_controller->IsTrigger(condition.parameter))
                m_usedTriggers.push_back(condition.parameter);
        }
        if (state >= 0)
            CrossFade(layer, state, fade);
    };
    const Playback leading = m_layers[layer].Leading();
    const std::vector<AnimatorState>& states = m_controller->Layers()[layer].states;
    // Entry conditions come before the playing state's own transitions, and the first other state
    // whose conditions hold wins. An empty list is skipped, since Holds is true for it and the
    // state would be entered unasked.
    for (int i = 0; i < std::ssize(states); ++i) {
        if (states[i].enterOn.all.empty() || !Holds(states[i].enterOn))
            continue;
        // Asking for the state that is playing uses up the trigger, or it would drag the layer back later.
        take(i == leading.state ? -1 : i, states[i].fade, states[i].enterOn);
        if (i != leading.state)
            return;
    }
    for (const AnimatorTransition& transition : states[leading.state].transitions) {
        // `after` is counted in plays, so 0.9 waits for nine tenths of the first play. Here an
        // empty condition list passes on time alone.
        if (leading.plays >= transition.after && Holds(transition.when))
            return take(transition.state, transition.fade, transition.when);
    }
}

void StateMachine::CollectEvents(const Clip& clip, const Playback& from, double to) {
    if (clip.events.empty())
        return;
    const double lastPlay = clip.loop ? std::floor(to) : 0;
    for (double play = clip.loop ? std::floor(from.plays) : 0; play <= lastPlay; ++play) {
        for (const ClipEvent& event : clip.events) {
            const double moment = play + static_cast<double>(event.time) / clip.length;
            // The start is excluded and the end included, so an event on the border of two steps
            // is raised once; a fresh playback includes its start. From 0.9 to 2.1 plays of a
            // loop, an event halfway through the clip is raised at 1.5.
            if (moment <= to && (moment > from.plays || (from.fresh && moment == from.plays)))
                m_notices.push_back({&event});
        }
    }
}

void StateMachine::Advance(int layer, Playback& playback, float seconds, bool audible) {
    const AnimatorState& state = State(layer, playback);
    if (playback.fresh)
        Notify(layer, playback, &StateBehaviour::OnStateEnter);
    const double speed = state.speed * (state.speedBy.empty() ? 1 : Parameter(state.speedBy));
    // A negative speed holds the state still rather than running it backwards.
    const double plays = playback.plays + Math::Clamp(seconds * speed * PlaysPerSecond(state), 0, kMaxPlaysPerStep);
    if (audible && !state.blend.empty()) {
        // The clips of a blend run in step, so only the strongest speaks.
        const Weights weights = BlendWeights(state);
        const auto strongest = std::ranges::max_element(weights) - weights.begin();
        CollectEvents(m_controller->Clips()[state.blend[strongest].index], playback, plays);
    }
    // Updated last, because CollectEvents needs the old time and the fresh flag.
    playback.plays = plays;
    playback.fresh = false;
}

void StateMachine::Advance(float seconds) {
    // Every layer sees a trigger before it is used up.
    for (int i = 0; i < std::ssize(m_layers); ++i)
        TakeTransition(i);
    for (const std::string_view trigger : m_usedTriggers)
        SetParameter(trigger, 0);
    m_usedTriggers.clear();

    bool audible = true;
    for (int i = 0; i < std::ssize(m_layers); ++i) {
        Layer& layer = m_layers[i];
        if (layer.next) {
            // The outgoing state stops at the end of the fade: with 0.05 seconds of it left, a
            // step of 0.1 moves this state by 0.05 and the incoming one by the full 0.1.
            Advance(i, layer.current, std::min(seconds, layer.fadeSeconds - layer.fadeElapsed), audible);
            Advance(i, *layer.next, seconds, audible);
            layer.fadeElapsed += seconds;
            if (layer.fadeElapsed >= layer.fadeSeconds) {
                NotifyExit(i, layer.current);
                layer.current = *layer.next;
                layer.next.reset();
                layer.held.clear();
            }
        } else {
            Advance(i, layer.current, seconds, audible);
        }
        Notify(i, layer.Leading(), &StateBehaviour::OnStateUpdate);
        // Once a layer takes the whole body, the layers after it raise no clip events, in line
        // with Pose, where their weight drops to 0. They still advance and notify their
        // behaviours.
        audible = audible && WholeBodyShare(i) < 1;
    }
}

float StateMachine::WholeBodyShare(int index) const {
    const Layer& layer = m_layers[index];
    return Math::Lerp(State(index, layer.current).wholeBody, State(index, layer.Leading()).wholeBody,
                      layer.FadeShare());
}

void StateMachine::Sample(int layer, const Playback& playback, std::vector<JointPose>& pose) {
    const AnimatorState& state = State(layer, playback);
    const Weights weights = BlendWeights(state);
    m_motion.resize(pose.size());
    float total = 0;
    for (size_t i = 0; i < state.blend.size(); ++i) {
        if (weights[i] <= 0)
            continue;
        const Clip& clip = m_controller->Clips()[state.blend[i].index];
        clip.Sample(clip.SecondsAt(playback.plays), total == 0 ? pose : m_motion);
        // Keeps a running average. For weights of 0.5, 0.25 and 0.25, the second clip is mixed in
        // at 1/3 and the third at 1/4, which leaves the first with 0.5.
        for (size_t target = 0; total > 0 && target < pose.size(); ++target)
            pose[target] = JointPose::Mix(pose[target], m_motion[target], weights[i] / (total + weights[i]));
        total += weights[i];
    }
}

// Needs a controller. The span points into m_pose, which the next call overwrites.
std::span<const JointPose> StateMachine::Pose() {
    m_pose.assign(m_controller->Targets().size(), {});
    float weight = 1;
    for (int i = 0; i < std::ssize(m_layers); ++i) {
        Layer& layer = m_layers[i];
        // Without a held pose it starts from the layers so far, so a state that has no motions
        // leaves them as they are.
        m_from = layer.held.empty() ? m_pose : layer.held;
        if (layer.held.empty())
            Sample(i, layer.current, m_from);
        m_to = m_pose;
        if (layer.next)
            Sample(i, *layer.next, m_to);
        for (const int target : m_controller->Layers()[i].targets) {
            const JointPose own = JointPose::Mix(m_from[target], m_to[target], layer.FadeShare());
            m_pose[target] = JointPose::Mix(m_pose[target], own, weight);
        }
        // Kept for CrossFade, which takes it as the held pose when a fade is cut short.
        layer.shown = m_pose;
        // A whole-body share of 0.25 leaves the later layers three quarters of the weight.
        weight *= 1 - WholeBodyShare(i);
    }
    return m_pose;
}
