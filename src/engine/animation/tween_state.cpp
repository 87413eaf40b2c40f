#include "engine/animation/tween_state.h"

#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/scene/component.h"

namespace {

/// Frame lengths add up with rounding errors, which must not cost a tween an extra frame.
constexpr double kTimeSlack = 1e-5;

bool IsGone(const Tween::Target& target) {
    return target.Identity().IsSet() && !target;
}

std::string Describe(const Tween::Target& target) {
    if (const auto component = target.As<Component>())
        return "a tween of " + component->Owner().Path();
    const auto object = target.As<Object>();
    return object ? "a tween of " + object->Path() : "a tween";
}

} // namespace

bool TweenState::IsOrphaned() const {
    return IsGone(target) || IsGone(link);
}

void TweenState::AdvanceTo(double time) {
    if (!IsActive() || time + kTimeSlack < delay)
        return;
    const unsigned run = m_run;
    const auto notify = [&](const Tween::Callback& callback) {
        if (callback && run == m_run)
            callback();
        return run == m_run;
    };

    if (!std::exchange(m_started, true)) {
        if (!notify(onStart))
            return;
        if (get && !from)
            from = get().lanes;
    }

    const Moment moment = MomentAt(time);
    if (std::exchange(m_loop, moment.loop) != moment.loop) {
        AdvanceSteps(Math::kInfinity);
        if (run != m_run)
            return;
        if (!moment.backward) {
            ShowSteps(0);
            for (const Step& step : steps)
                step.tween->Rewind();
        }
    }
    if (steps.empty() || moment.backward)
        Write(moment);
    else
        AdvanceSteps(moment.finished ? Math::kInfinity : moment.progress * duration);

    if (notify(onUpdate) && moment.finished) {
        status = Status::Complete;
        ++m_run;
        if (onComplete)
            onComplete();
    }
}

void TweenState::Show(double time) {
    if (status != Status::Killed && !IsOrphaned())
        Write(time <= delay && duration > 0 ? Moment{} : MomentAt(time));
}

void TweenState::Rewind() {
    if (status == Status::Killed)
        return;
    status = Status::Playing;
    elapsed = 0;
    m_started = false;
    m_loop = 0;
    ++m_run;
    for (const Step& step : steps)
        step.tween->Rewind();
}

void TweenState::Kill() {
    status = Status::Killed;
    ++m_run;
}

TweenState::Moment TweenState::MomentAt(double time) const {
    const double played = std::max(time - delay, 0.0);
    Moment moment;
    moment.finished = duration <= 0 || (!IsEndless() && played + kTimeSlack >= double(duration) * loops);
    moment.loop = moment.finished ? std::max(loops, 1) - 1 : Math::FloorToInt(played / duration);
    moment.progress = moment.finished ? 1 : float(played / duration - moment.loop);
    moment.backward = loopMode == LoopMode::Yoyo && moment.loop % 2 == 1;
    if (moment.backward)
        moment.progress = 1 - moment.progress;
    return moment;
}

void TweenState::Write(const Moment& moment) {
    ShowSteps(moment.progress * duration);
    if (!set || !from)
        return;
    float t = moment.progress;
    if (curve)
        t = curve->Evaluate(t * curve->EndTime());
    else if (t > 0 && t < 1)
        t = EvaluateEase(ease, t);
    if (loopMode == LoopMode::Incremental)
        t += float(moment.loop);

    const Vec4 end = relative ? *from + to : to;
    if (mix)
        set(mix(*from, end, t));
    else
        set(t == 1 ? end : Math::LerpUnclamped(*from, end, t));
}

void TweenState::AdvanceSteps(double time) {
    // By index, since a callback may add steps.
    const unsigned run = m_run;
    for (std::size_t i = 0; i < steps.size() && run == m_run; ++i)
        steps[i].tween->AdvanceTo(time - steps[i].start);
}

void TweenState::ShowSteps(double time) {
    // Where steps share a value, those still to come are undone first, so that the latest one begun has the last word.
    for (auto step = steps.rbegin(); step != steps.rend() && step->start >= time; ++step)
        step->tween->Show(0);
    for (auto step = steps.begin(); step != steps.end() && step->start < time; ++step)
        step->tween->Show(time - step->start);
}

void TweenSystem::Add(const std::shared_ptr<TweenState>& tween) {
    if (!std::exchange(tween->isListed, true))
        m_tweens.push_back(tween);
}

std::vector<std::shared_ptr<TweenState>> TweenSystem::ActiveOn(const Tween::Target& target) const {
    std::vector<std::shared_ptr<TweenState>> found;
    for (const auto& tween : m_tweens) {
        if (target && !tween->isStep && tween->IsActive() && (tween->target == target || tween->link == target))
            found.push_back(tween);
    }
    return found;
}

void TweenSystem::Advance(std::shared_ptr<TweenState> tween, double time) {
    try {
        tween->AdvanceTo(time);
    } catch (...) {
        Log::Exception(Describe(tween->target));
        tween->Kill();
    }
}

void TweenSystem::Run(FrameStage stage) {
    if (stage != FrameStage::Tweens)
        return;
    // Tweens that callbacks make now start with the next frame.
    const std::size_t count = m_tweens.size();
    for (std::size_t i = 0; i < count; ++i) {
        TweenState& tween = *m_tweens[i];
        if (tween.isStep || tween.status != TweenState::Status::Playing)
            continue;
        tween.elapsed += tween.unscaled ? Time::UnscaledDelta() : Time::Delta();
        Advance(m_tweens[i], tween.elapsed);
    }
    std::erase_if(m_tweens, [](const auto& tween) {
        tween->isListed = !tween->isStep && tween->IsActive();
        return !tween->isListed;
    });
}
