/*
 * Builds tweens and changes them through light handles. New tweens come out of `Make`, which fills
 * a shared `TweenState` with a getter, a setter, an end value and a duration, and hands it to the
 * `TweenSystem` at once. The chained calls then edit that same state, so copies of a handle steer
 * one tween. Special motions replace the state's `mix`, the function that turns start, end and
 * progress into a value. Sequences are states without getter or setter that hold other states as
 * timed steps.
 */
#include "engine/animation/tween.h"

#include "engine/animation/tween_state.h"
#include "engine/scene/object.h"

namespace {

using Status = TweenState::Status;

// Bounds the table of swings, however long the tween or high the vibrato.
constexpr int kMaxSwings = 1000;

TweenSystem& System() {
    return Engine::System<TweenSystem>();
}

// The getter ignores the target and returns the fixed `from`, so the start does not depend on when
// the tween begins.
template <class T>
Tween Between(const Tween::Target& target, T from, T to, float seconds, std::function<void(T)> set) {
    return Tween::To(target, [from] { return from; }, std::move(set), to, seconds);
}

// Each write reads the position afresh and replaces one component, so tweens on different axes of
// one object can run together.
template <auto Get, auto Set>
Tween AlongAxis(const Ref<Object>& object, int axis, float to, float seconds) {
    const auto set = [axis](Object& moved, float value) {
        Vec3 position = (moved.*Get)();
        position[axis] = value;
        (moved.*Set)(position);
    };
    return Tween::Property(object, [axis](Object& moved) { return (moved.*Get)()[axis]; }, set, to, seconds);
}
constexpr auto kAlongWorldAxis = AlongAxis<&Object::Position, &Object::SetPosition>;
constexpr auto kAlongLocalAxis = AlongAxis<&Object::LocalPosition, &Object::SetLocalPosition>;

// Lanes cannot be mixed one by one here: that would leave the unit sphere and turn at an uneven
// rate. Slerp also picks the shorter arc.
Vec4 MixRotations(Vec4 from, Vec4 to, float t) {
    return TweenValue(glm::normalize(glm::slerp(TweenValue(from).As<Quat>(), TweenValue(to).As<Quat>(), t))).lanes;
}

/// Where a punch or a shake turns round: when, and how much of the full offset it has there.
struct Swing {
    // As a fraction of the whole tween, from 0 to 1.
    float end = 0;
    Vec4 reach{0};
};

/// Makes the tween swing out and back with ever longer, ever weaker swings. `direction` gives each swing's way.
void MakeSwinging(TweenState& state, int vibrato, const std::function<Vec4(int)>& direction) {
    // Ten swings a second over 0.5 seconds make 5. Two is the least that can go out and come back,
    // since the last one always ends at rest.
    const int count = std::clamp(Math::TruncateToInt(float(vibrato) * state.duration), 2, kMaxSwings);
    // The first entry stays at its defaults, time 0 and no reach, so the first swing starts from
    // rest.
    std::vector<Swing> swings(1);
    for (int i = 0; i < count; ++i) {
        // With 4 swings the strengths are 1, 0.75, 0.5 and 0; the forced zero brings the value
        // home exactly.
        const float strength = i == count - 1 ? 0 : 1 - float(i) / float(count);
        // The ends grow as triangular numbers: 4 swings end at 0.1, 0.3, 0.6 and 1, so each lasts
        // longer than the one before.
        swings.push_back({float((i + 1) * (i + 2)) / float(count * (count + 1)), direction(i) * strength});
    }
    // Easing is applied within each swing, so the tween's own must not bend the time a second
    // time.
    state.ease = Ease::Linear;
    state.mix = [swings = std::move(swings)](Vec4 rest, Vec4 offset, float t) {
        // Finds the first turning point later than `t`. Before 0 there is none behind it, and from
        // 1 on there is none ahead; both give the rest value.
        const auto next = std::ranges::upper_bound(swings, t, {}, &Swing::end);
        if (next == swings.begin() || next == swings.end())
            return rest;
        const Swing& last = *(next - 1);
        const float eased = EvaluateEase(Ease::OutQuad, Math::InverseLerp(last.end, next->end, t));
        return rest + offset * Math::Lerp(last.reach, next->reach, eased);
    };
}

} // namespace

Tween Tween::Make(const Target& target, std::function<TweenValue()> get, std::function<void(TweenValue)> set,
                  TweenValue to, float seconds) {
    Tween tween;
    tween.m_state = std::make_shared<TweenState>();
    TweenState& state = *tween.m_state;
    state.target = target;
    state.get = std::move(get);
    state.set = std::move(set);
    state.to = to.lanes;
    // A negative or NaN duration fails the comparison and becomes 0.
    state.duration = seconds > 0 ? seconds : 0;
    System().Add(tween.m_state);
    return tween;
}

// Const only for the handle: the shared state does change. An empty handle passes through
// untouched, which keeps chains on it harmless.
template <class Change>
Tween Tween::With(Change change) const {
    if (m_state)
        change(*m_state);
    return *this;
}

Tween Tween::Value(const Target& target, float from, float to, float seconds, std::function<void(float)> set) {
    return Between(target, from, to, seconds, std::move(set));
}

Tween Tween::Value(const Target& target, Color from, Color to, float seconds, std::function<void(Color)> set) {
    return Between(target, from, to, seconds, std::move(set));
}

Tween Tween::Position(const Ref<Object>& object, Vec3 to, float seconds) {
    return Property(object, &Object::Position, &Object::SetPosition, to, seconds);
}

Tween Tween::Y(const Ref<Object>& object, float to, float seconds) {
    return kAlongWorldAxis(object, 1, to, seconds);
}

Tween Tween::LocalPosition(const Ref<Object>& object, Vec3 to, float seconds) {
    return Property(object, &Object::LocalPosition, &Object::SetLocalPosition, to, seconds);
}

Tween Tween::LocalX(const Ref<Object>& object, float to, float seconds) {
    return kAlongLocalAxis(object, 0, to, seconds);
}
Tween Tween::LocalY(const Ref<Object>& object, float to, float seconds) {
    return kAlongLocalAxis(object, 1, to, seconds);
}

Tween Tween::Scale(const Ref<Object>& object, Vec3 to, float seconds) {
    return Property(
        object, &Object::LocalScale, [](Object& scaled, Vec3 scale) { scaled.SetLocalScale(scale); }, to, seconds);
}

Tween Tween::Rotation(const Ref<Object>& object, const Quat& to, float seconds) {
    const Tween tween = Property(object, &Object::Rotation, &Object::SetRotation, to, seconds);
    tween.m_state->mix = MixRotations;
    return tween;
}

// Animates angles from zero instead of mixing two rotations, so 720 degrees really makes two
// turns, where a slerp would not move.
Tween Tween::Spin(const Ref<Object>& object, Vec3 degrees, float seconds) {
    const auto rest = std::make_shared<Quat>(object->LocalRotation());
    // Reading the start value also records the rotation that the angles are added to, so it is the
    // one the object has at that moment.
    const auto start = [rest](Object& turned) {
        *rest = turned.LocalRotation();
        return Vec3(0);
    };
    // The turn is multiplied on the right, which makes it act about the object's own axes.
    const auto turn = [rest](Object& turned, Vec3 angles) { turned.SetLocalRotation(*rest * Math::Euler(angles)); };
    return Property(object, start, turn, degrees, seconds);
}

Tween Tween::Jump(const Ref<Object>& object, Vec3 to, float height, float seconds, int hops) {
    const Tween tween = Position(object, to, seconds).Ease(Ease::Linear);
    // Adds a parabola to the straight line, on the y axis. With 2 hops, `t` = 0.25 gives `hop` =
    // 0.5 and the full height; whole multiples give 0, so each hop lands on the line and the last
    // at `to`.
    tween.m_state->mix = [height, hops](Vec4 start, Vec4 end, float t) {
        const float hop = glm::fract(t * float(hops));
        return glm::mix(start, end, t) + Vec4(0, 4 * height * hop * (1 - hop), 0, 0);
    };
    return tween;
}

Tween Tween::Path(const Ref<Object>& object, std::vector<BezierSegment> segments, float seconds, float lookAhead) {
    // Measured here, from the object's position at the time of the call, even if a delay follows.
    const TweenPath path(object->Position(), std::move(segments));
    return Value(object, 0, 1, seconds, [object, path, lookAhead](float fraction) {
        object->SetPosition(path.PointAt(fraction));
        if (lookAhead > 0) {
            // Holds the rear point back near the end so that the two stay apart: with `lookAhead`
            // 0.1 and fraction 0.95, it looks from 0.9 to 1.
            const float behind = Math::Clamp(fraction, 0, 1 - lookAhead);
            object->SetForward(path.PointAt(behind + lookAhead) - path.PointAt(behind));
        }
    });
}

Tween Tween::PunchScale(const Ref<Object>& object, Vec3 by, float seconds, int vibrato, float elasticity) {
    return Scale(object, by, seconds).Punch(vibrato, elasticity);
}

Tween Tween::PunchPosition(const Ref<Object>& object, Vec3 by, float seconds, int vibrato, float elasticity) {
    return LocalPosition(object, by, seconds).Punch(vibrato, elasticity);
}

Tween Tween::ShakePosition(const Ref<Object>& object, Vec3 strength, float seconds, int vibrato) {
    return LocalPosition(object, strength, seconds).Shake(vibrato);
}

// Without getter and setter the state only measures time; the callback is its completion.
Tween Tween::After(const Target& target, float seconds, Callback callback) {
    return Make(target, nullptr, nullptr, 0, seconds).OnComplete(std::move(callback));
}

Tween Tween::Sequence(const Target& target) {
    return Make(target, nullptr, nullptr, 0, 0);
}

void Tween::KillAll(const Target& target) {
    for (const auto& tween : System().ActiveOn(target))
        tween->Kill();
}

void Tween::CompleteAll(const Target& target) {
    // Wraps each state in a handle to go through `Complete`, which passes over endless loops.
    for (const auto& state : System().ActiveOn(target)) {
        Tween tween;
        tween.m_state = state;
        tween.Complete();
    }
}

Tween Tween::Ease(::Ease ease) const {
    return With([&](TweenState& state) { state.ease = ease; });
}

Tween Tween::Ease(const Curve& curve) const {
    return With([&](TweenState& state) { state.curve = curve; });
}

Tween Tween::Delay(float seconds) const {
    return With([&](TweenState& state) { state.delay = seconds > 0 ? seconds : 0; });
}

Tween Tween::Loops(int count, LoopMode mode) const {
    return With([&](TweenState& state) {
        // Zero loops count as one; a negative count is kept, as `kForever` is.
        state.loops = count == 0 ? 1 : count;
        state.loopMode = mode;
    });
}

Tween Tween::Unscaled(bool unscaled) const {
    return With([&](TweenState& state) { state.unscaled = unscaled; });
}

Tween Tween::From() const {
    // Swaps the two ends: an object at 5 with end value 0 now runs from 0 to 5. Timers and
    // sequences have no getter and are returned as they are.
    return m_state && m_state->get ? From(std::exchange(m_state->to, m_state->get().lanes)) : *this;
}

Tween Tween::From(TweenValue start) const {
    return With([&](TweenState& state) {
        state.from = start.lanes;
        if (state.set)
            state.set(start);
    });
}

Tween Tween::Relative() const {
    return With([](TweenState& state) { state.relative = true; });
}

Tween Tween::Punch(int vibrato, float elasticity) const {
    return With([&](TweenState& state) {
        // Even swings go the full way, odd ones back by the elasticity. At 0.5, four swings reach
        // 1, -0.375, 0.5 and 0 times the offset.
        MakeSwinging(state, vibrato, [&](int swing) { return Vec4(swing % 2 == 0 ? 1 : -Math::Clamp01(elasticity)); });
    });
}

Tween Tween::Shake(int vibrato) const {
    return With([&](TweenState& state) {
        // Directions are drawn once, when the swings are built, so a restart repeats the same
        // tremble.
        MakeSwinging(state, vibrato, [](int) { return Vec4(System().shakes.OnUnitSphere(), 0); });
    });
}

Tween Tween::Link(const Target& owner) const {
    return With([&](TweenState& state) { state.link = owner; });
}

Tween Tween::OnStart(Callback callback) const {
    return With([&](TweenState& state) { state.onStart = std::move(callback); });
}

Tween Tween::OnUpdate(Callback callback) const {
    return With([&](TweenState& state) { state.onUpdate = std::move(callback); });
}

Tween Tween::OnComplete(Callback callback) const {
    return With([&](TweenState& state) { state.onComplete = std::move(callback); });
}

Tween Tween::Append(const Tween& step) const {
    // Moves the mark to the present end before joining. In a sequence 2 seconds long the step
    // starts at 2, and so does anything joined to it afterwards.
    return With([](TweenState& state) { state.lastAppend = state.duration; }).Join(step);
}

Tween Tween::Join(const Tween& step) const {
    return m_state ? Insert(m_state->lastAppend, step) : *this;
}

Tween Tween::Insert(float atSeconds, const Tween& step) const {
    if (!m_state || !step.m_state)
        return *this;
    step.m_state->isStep = true;
    // An endless step would give the sequence no finite length.
    step.m_state->loops = std::max(step.m_state->loops, 1);
    auto& steps = m_state->steps;
    // Keeps the steps sorted by start; those with equal starts stay in the order they were added.
    steps.insert(std::ranges::upper_bound(steps, atSeconds, {}, &TweenState::Step::start), {atSeconds, step.m_state});
    // The step's length is read now, so delays or loops set on it later do not stretch the
    // sequence. An insert inside the present length leaves that unchanged.
    m_state->duration = std::max(m_state->duration, atSeconds + step.m_state->TotalSeconds());
    return *this;
}

Tween Tween::AppendInterval(float seconds) const {
    return Append(After(nullptr, seconds, nullptr));
}

Tween Tween::AppendCallback(Callback callback) const {
    return Append(After(nullptr, 0, std::move(callback)));
}

Tween Tween::Pause() const {
    // A completed or killed tween must not be brought back by a change of status.
    if (IsActive())
        m_state->status = Status::Paused;
    return *this;
}

void Tween::Resume() const {
    if (IsActive())
        m_state->status = Status::Playing;
}

void Tween::Restart() const {
    if (!m_state || m_state->status == Status::Killed)
        return;
    m_state->Rewind();
    m_state->Show(0);
    System().Add(m_state);
}

void Tween::Complete() const {
    // Uses the ordinary advance with infinite time, so the callbacks run as in normal play.
    if (m_state && !m_state->IsEndless())
        TweenSystem::Advance(m_state, Math::kInfinity);
}

void Tween::Kill() const {
    if (m_state)
        m_state->Kill();
}

bool Tween::IsActive() const {
    return m_state && m_state->IsActive();
}
bool Tween::IsPlaying() const {
    return IsActive() && m_state->status == Status::Playing;
}
bool Tween::IsComplete() const {
    return m_state && m_state->status == Status::Complete;
}
