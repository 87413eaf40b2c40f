#pragma once

#include "engine/animation/ease.h"
#include "engine/animation/tween_path.h"
#include "engine/async/routine.h"
#include "engine/base/ref.h"
#include "engine/math/color.h"

#include <functional>
#include <memory>

class Object;
class TweenState;
struct Curve;

/// What each further loop does: start again, run back, or go on from where the last one ended.
enum class LoopMode { Restart, Yoyo, Incremental };

/// Any value that a tween can move, as four floats. One number fills them all.
struct TweenValue {
    Vec4 lanes{0};

    TweenValue(float value) : lanes(value) {}
    TweenValue(Vec2 value) : lanes(value, 0, 0) {}
    TweenValue(Vec3 value) : lanes(value, 0) {}
    TweenValue(Vec4 value) : lanes(value) {}
    TweenValue(Color value) : lanes(value.ToVec4()) {}
    TweenValue(const Quat& value) : lanes(value.x, value.y, value.z, value.w) {}

    template <class T>
    T As() const {
        if constexpr (std::is_same_v<T, float>)
            return lanes.x;
        else if constexpr (std::is_same_v<T, Color>)
            return {lanes.x, lanes.y, lanes.z, lanes.w};
        else if constexpr (std::is_same_v<T, Quat>)
            return Quat(lanes.w, lanes.x, lanes.y, lanes.z);
        else
            return T(lanes);
    }
};

/// A handle to a change over time. A tween plays as soon as it is made, eases out-quad on scaled time, takes its start
/// value when its delay is over, and dies with its target. Every method is safe on an empty or finished handle.
///
///     co_await Tween::LocalY(m_spikes, 0, 0.2f).Ease(Ease::OutBack);
///     m_pop = Tween::Scale(Owner(), 1, 0.3f).From(0).Unscaled().OnComplete([this] { Open(); });
class Tween {
public:
    /// An object, a component (`this`) or any other `Referable`; null for a tween that nothing outlives.
    using Target = Ref<Referable>;
    using Callback = std::function<void()>;

    Tween() = default;

    static Tween Value(const Target& target, float from, float to, float seconds, std::function<void(float)> set);
    static Tween Value(const Target& target, Color from, Color to, float seconds, std::function<void(Color)> set);

    /// From whatever `get` returns when the tween starts.
    template <class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get>>>
    static Tween To(const Target& target, Get get, Set set, std::type_identity_t<T> to, float seconds) {
        return Make(
            target, [get] { return TweenValue(get()); }, [set](TweenValue value) { set(value.As<T>()); }, to, seconds);
    }
    /// `Tween::Property(m_icon, &Image::GetColor, &Image::SetColor, Color::White(), 0.3f)`.
    template <class Owner, class Get, class Set, class T = std::decay_t<std::invoke_result_t<Get, Owner&>>>
    static Tween Property(const Ref<Owner>& owner, Get get, Set set, std::type_identity_t<T> to, float seconds) {
        return To(
            *owner, [owner, get] { return std::invoke(get, *owner); },
            [owner, set](T value) { std::invoke(set, *owner, value); }, to, seconds);
    }

    static Tween Position(const Ref<Object>& object, Vec3 to, float seconds);
    static Tween Y(const Ref<Object>& object, float to, float seconds);
    static Tween LocalPosition(const Ref<Object>& object, Vec3 to, float seconds);
    static Tween LocalX(const Ref<Object>& object, float to, float seconds);
    static Tween LocalY(const Ref<Object>& object, float to, float seconds);
    static Tween Scale(const Ref<Object>& object, Vec3 to, float seconds);
    static Tween Scale(const Ref<Object>& object, float to, float seconds) { return Scale(object, Vec3(to), seconds); }
    /// Takes the short way round.
    static Tween Rotation(const Ref<Object>& object, const Quat& to, float seconds);
    /// Turns about the object's own axes, by any number of degrees.
    static Tween Spin(const Ref<Object>& object, Vec3 degrees, float seconds);
    /// To a world position in hops of that height. Linear unless told otherwise.
    static Tween Jump(const Ref<Object>& object, Vec3 to, float height, float seconds, int hops = 1);
    /// From where the object is now, in world space. With `lookAhead`, it faces that fraction of the path ahead.
    static Tween Path(const Ref<Object>& object, std::vector<BezierSegment> segments, float seconds,
                      float lookAhead = 0);

    /// Offsets to the local transform; see `Punch` and `Shake`.
    static Tween PunchScale(const Ref<Object>& object, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchPosition(const Ref<Object>& object, Vec3 by, float seconds, int vibrato = 10,
                               float elasticity = 1);
    static Tween ShakePosition(const Ref<Object>& object, Vec3 strength, float seconds, int vibrato = 10);

    /// Calls back after a delay, whether the target is active or not.
    static Tween After(const Target& target, float seconds, Callback callback);
    /// An empty timeline to `Append` and `Join` to. Its clock, and not theirs, drives its steps.
    static Tween Sequence(const Target& target);

    /// Everything that was made for this target, or linked to it. A step of a sequence goes with its sequence.
    static void KillAll(const Target& target);
    static void CompleteAll(const Target& target);

    Tween Ease(::Ease ease) const;
    /// The curve's whole time span is stretched over the tween.
    Tween Ease(const Curve& curve) const;
    Tween Delay(float seconds) const;
    static constexpr int kForever = -1;
    Tween Loops(int count, LoopMode mode = LoopMode::Restart) const;
    Tween Unscaled(bool unscaled = true) const;
    /// Runs from the given end value to the current one. Both forms show their start at once, even with a delay.
    Tween From() const;
    Tween From(TweenValue start) const;
    /// The end value is an offset from the start.
    Tween Relative() const;
    /// The end value is an offset to spring out to and settle back from. `vibrato` is in swings a second (at least
    /// two swings are made); `elasticity`, from 0 to 1, is how far it swings back past its start.
    Tween Punch(int vibrato = 10, float elasticity = 1) const;
    /// The end value is the reach, per axis, of a random tremble that dies away.
    Tween Shake(int vibrato = 10) const;
    /// Also dies with `owner`, as a tween whose callbacks capture something other than its target must.
    Tween Link(const Target& owner) const;
    Tween OnStart(Callback callback) const;
    Tween OnUpdate(Callback callback) const;
    Tween OnComplete(Callback callback) const;

    /// A step is set up in full before it is added, and endless loops count as one.
    Tween Append(const Tween& step) const;
    /// Starts together with the step appended last.
    Tween Join(const Tween& step) const;
    Tween Insert(float atSeconds, const Tween& step) const;
    Tween AppendInterval(float seconds) const;
    Tween AppendCallback(Callback callback) const;

    Tween Pause() const;
    void Resume() const;
    /// Plays again from the same start values, also after completing; not after being killed.
    void Restart() const;
    /// Jumps to the end now, with all callbacks. Does nothing to endless loops.
    void Complete() const;
    /// Stops for good, where it is, without completing.
    void Kill() const;

    /// Playing or paused.
    bool IsActive() const;
    bool IsPlaying() const;
    bool IsComplete() const;

    /// Waits until it has completed or been killed; `IsComplete` tells which.
    Wait operator co_await() const {
        return Until([tween = *this] { return !tween.IsActive(); });
    }

private:
    static Tween Make(const Target& target, std::function<TweenValue()> get, std::function<void(TweenValue)> set,
                      TweenValue to, float seconds);
    template <class Change>
    Tween With(Change change) const;

    std::shared_ptr<TweenState> m_state;
};
