/*
 * Plays lists of property animations on a shared clock. A sequence's Advance adds the scaled frame
 * time, turns it into a normalised time for each animation and hands that on; the animation raises
 * its events and lets its handler write the value. When the start delay is over, all targets'
 * states are saved before any start value is written. Events may stop or restart the sequence in
 * the middle of an Advance, which the stop counter reveals. GoOnFrom has to come before Play,
 * while the opposite sequence is still playing.
 */
#include "ui_framework/animation/ui_animation.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"

inline namespace QuillLib {

void UIAnimation::Describe(Fields& fields) {
    fields.Optional("Target", Target);
    fields.Optional("AnimationType", AnimationType);
    fields.Optional("AnimationDisabled", AnimationDisabled);
    fields.Optional("Duration", Duration);
    fields.Optional("Delay", Delay);
    fields.Optional("IsRelativeDelay", IsRelativeDelay);
    fields.Optional("Easing", Easing);
    fields.Optional("SetValuesImmediately", SetValuesImmediately);
    // The one required field: Codec's Read calls the handler of each animation that has a target.
    fields.Required("AnimationHandler", AnimationHandler);
    fields.Optional("OnStartEvent", OnStartEvent);
    fields.Optional("OnEndEvent", OnEndEvent);
}

bool UIAnimation::CanPlayAnimation() const {
    return !AnimationDisabled && Target && AnimationHandler && AnimationHandler->CanDrive(*Target);
}

bool UIAnimation::CompetesWith(const UIAnimation& other) const {
    return !AnimationDisabled && this != &other && Target == other.Target && AnimationHandler &&
           other.AnimationHandler &&
           AnimationHandler->GetTargetPropertyId() == other.AnimationHandler->GetTargetPropertyId() &&
           AnimationHandler->GetTargetSubPropertyId() == other.AnimationHandler->GetTargetSubPropertyId();
}

// Walks back to the nearest playable animation and adds its start. With an absolute 0.2 at index
// 0, a disabled animation at 1 and a relative 0.3 at 2, the last starts at 0.2 + 0.3 = 0.5. With
// nothing playable before it, the delay counts from the sequence's start.
float UIAnimation::GetDelay(const UIAnimationSequence& sequence, std::size_t index) const {
    while (IsRelativeDelay && index-- > 0) {
        if (const UIAnimation& previous = sequence.Animations[index]; previous.CanPlayAnimation())
            return previous.GetDelay(sequence, index) + Delay;
    }
    return Delay;
}

bool UIAnimation::SetsFirstLook(const UIAnimationSequence& sequence, std::size_t index) const {
    return SetValuesImmediately && CanPlayAnimation() && CanSetValueImmediately(sequence, index);
}

bool UIAnimation::CanSetValueImmediately(const UIAnimationSequence& sequence, std::size_t index) const {
    // Asks whether a rival has started by the time this one does. After a rival running from 0 to
    // 0.3, an animation starting at 0.5 sees 0.5 / 0.3, above 0, and so leaves the first look to
    // the rival.
    return !sequence.IsSimilarPropertyTargetBefore(*this, GetDelay(sequence, index));
}

void UIAnimation::OnAboutToPlay() {
    // Makes the first write of this play call Prepare again.
    m_isInitialized = false;
    m_isStateSaved = CanPlayAnimation();
    if (m_isStateSaved)
        AnimationHandler->SaveOriginalState(*this);
    m_shareLeft = m_goesOn ? AnimationHandler->ShareLeft() : 1;
}

void UIAnimation::OnPlay(const UIAnimationSequence& sequence, std::size_t index, bool isFirstPlay) {
    LastNormalizedTime = kNotStarted;
    IsBeingOverridenByAnotherAnimation = false;
    // Later rounds of a loop skip this, so the target keeps its last value until an animation
    // starts.
    if (isFirstPlay && SetsFirstLook(sequence, index))
        Write(0);
}

bool UIAnimation::Advance(float normalizedTime) {
    // True because nothing was stopped. The clock stays untouched, so a target switched on midway
    // joins at the current time and still raises its start event.
    if (!CanPlayAnimation())
        return true;
    // Comparing counts, and not whether the sequence plays, also catches an event that stops the
    // sequence and plays it again at once.
    const int stopCount = m_stopCount;
    const bool starts = LastNormalizedTime < 0;
    LastNormalizedTime = normalizedTime < 1 ? normalizedTime : kEnded;
    if (starts)
        OnStartEvent();
    if (normalizedTime >= 1 && stopCount == m_stopCount)
        OnEndEvent();
    // Events come before the write, so a value that Stop has just restored is not overwritten.
    if (stopCount != m_stopCount)
        return false;
    Write(normalizedTime);
    return true;
}

void UIAnimation::Write(float normalizedTime) {
    // A target that was switched on after the sequence began has no saved value to be relative to yet.
    if (!std::exchange(m_isStateSaved, true))
        AnimationHandler->SaveOriginalState(*this);
    if (!std::exchange(m_isInitialized, true))
        AnimationHandler->Prepare(*this);
    if (!IsBeingOverridenByAnotherAnimation)
        AnimationHandler->UpdateAnimation(*this, normalizedTime);
}

void UIAnimation::RestoreState() {
    // Asks Fits and not CanDrive, so that a target switched off since then can be restored too.
    if (m_isStateSaved && Target && AnimationHandler->Fits(*Target))
        AnimationHandler->RestoreOriginalState(*this);
}

void UIAnimationSequence::Describe(Fields& fields) {
    fields.Optional("Animations", Animations);
    fields.Optional("SpeedScale", SpeedScale);
}

void UIAnimationSequence::Play(float delay) {
    if (std::exchange(m_isPlaying, true))
        return;
    m_hasBegun = false;
    // The delay runs on the scaled clock: at a SpeedScale of 2, a delay of 1 is over after half a
    // second. The Advance below already counts this frame, so without a delay the start values are
    // written within this call.
    m_playTime = -delay;
    Advance();
}

void UIAnimationSequence::Loop(float delay) {
    // Set before Play, whose Advance may already reach the end. On a sequence that is playing,
    // this alone turns it into a loop.
    m_isLooping = true;
    Play(delay);
}

void UIAnimationSequence::Stop(bool restoreState) {
    // A sequence that has finished by itself is not restored here; that takes a direct call of
    // RestoreState.
    if (!std::exchange(m_isPlaying, false))
        return;
    m_isLooping = false;
    m_playTime = 0;
    // Tells an Advance further up the call stack that it was interrupted.
    for (UIAnimation& animation : Animations)
        ++animation.m_stopCount;
    if (restoreState)
        RestoreState();
}

void UIAnimationSequence::GoOnFrom(const UIAnimationSequence& opposite) {
    for (std::size_t i = 0; i < Animations.size(); ++i) {
        UIAnimation& animation = Animations[i];
        // SetsFirstLook implies a playable animation, so the handler below exists. Animations that
        // take over the property later in the sequence keep their own start.
        animation.m_goesOn =
            opposite.IsPlaying() && opposite.CompetesWith(animation) && animation.SetsFirstLook(*this, i);
        if (animation.m_goesOn)
            animation.AnimationHandler->SaveLook(animation);
    }
}

bool UIAnimationSequence::Advance() {
    m_playTime += Time::UnscaledDelta() * SpeedScale;
    if (m_playTime < 0)
        return false;
    if (!std::exchange(m_hasBegun, true)) {
        // A separate pass before OnPlay: otherwise one animation's start value could be saved as
        // the original state of another on the same property. It also settles all lengths before
        // they are compared.
        for (UIAnimation& animation : Animations)
            animation.OnAboutToPlay();
        OnPlay(true);
    }

    // The end is decided once, so that rounding cannot finish the sequence a hair before its last animation.
    const float duration = GetSequenceDuration(false);
    const bool over = m_playTime >= duration;
    for (std::size_t i = 0; i < Animations.size(); ++i) {
        // At the end everything gets exactly 1, so that each animation not yet ended writes its
        // final value and raises its end event.
        const float time = over ? 1 : std::min(NormalizedTime(i, m_playTime), 1.0f);
        // On an interruption the fields already belong to the stop or the new play, so they are
        // left alone.
        if (time >= 0 && Animations[i].LastNormalizedTime < 1 && !Animations[i].Advance(time))
            return false;
    }
    if (!over)
        return false;
    if (!m_isLooping) {
        m_isPlaying = false;
        return true;
    }
    // Keeps the overshoot: 1.05 with a duration of 1 goes on at 0.05.
    m_playTime = Math::Repeat(m_playTime, duration);
    OnPlay(false);
    return false;
}

void UIAnimationSequence::OnPlay(bool isFirstPlay) {
    for (std::size_t i = 0; i < Animations.size(); ++i)
        Animations[i].OnPlay(*this, i, isFirstPlay);
}

void UIAnimationSequence::RestoreState() {
    for (UIAnimation& animation : Animations)
        animation.RestoreState();
}

// The latest end among the animations, with disabled ones counted too. With the speed scale it is
// real time: 3 at a SpeedScale of 2 gives 1.5.
float UIAnimationSequence::GetSequenceDuration(bool withSpeedScale) const {
    float duration = 0;
    for (std::size_t i = 0; i < Animations.size(); ++i)
        duration = std::max(duration, Animations[i].GetDelay(*this, i) + Animations[i].GetLength());
    return withSpeedScale && duration > 0 ? duration / SpeedScale : duration;
}

// Below 0 before the start and above 1 after the end. With a delay of 0.2 and a length of 0.4,
// time 0.3 gives 0.25 and time 0.1 gives -0.25. A zero length cannot be divided by, so it jumps
// from not started to ended.
float UIAnimationSequence::NormalizedTime(std::size_t index, float time) const {
    const UIAnimation& animation = Animations[index];
    const float elapsed = time - animation.GetDelay(*this, index);
    if (const float length = animation.GetLength(); length > 0)
        return elapsed / length;
    return elapsed < 0 ? UIAnimation::kNotStarted : UIAnimation::kEnded;
}

bool UIAnimationSequence::CompetesWith(const UIAnimation& animation) const {
    return std::ranges::any_of(Animations,
                               [&animation](const UIAnimation& own) { return own.CompetesWith(animation); });
}

bool UIAnimationSequence::HasRival(const UIAnimation& animation, float time, bool (*counts)(float)) const {
    for (std::size_t i = 0; i < Animations.size(); ++i) {
        if (Animations[i].CompetesWith(animation) && counts(NormalizedTime(i, time)))
            return true;
    }
    return false;
}

bool UIAnimationSequence::IsSimilarPropertyTargetPlaying(const UIAnimation& animation, float time) const {
    // The bounds matter at the edges: a rival just starting, at 0, is running and not yet ended,
    // but does not count as already started.
    return HasRival(animation, time, [](float n) { return n >= 0 && n <= 1; });
}

bool UIAnimationSequence::IsSimilarPropertyTargetAfter(const UIAnimation& animation, float time) const {
    return HasRival(animation, time, [](float n) { return n < 1; });
}

bool UIAnimationSequence::IsSimilarPropertyTargetBefore(const UIAnimation& animation, float time) const {
    return HasRival(animation, time, [](float n) { return n > 0; });
}

} // namespace QuillLib

void Codec<UIAnimationSequence>::Read(UIAnimationSequence& sequence, const Reader& reader) {
    // A bare list leaves SpeedScale as it was.
    if (reader.IsArray())
        Codec<std::vector<UIAnimation>>::Read(sequence.Animations, reader);
    else
        RecordCodec<UIAnimationSequence>::Read(sequence, reader);
    // Checks Fits and not CanDrive, so data may name a target that is switched off.
    for (const UIAnimation& animation : sequence.Animations) {
        if (animation.Target && !animation.AnimationHandler->Fits(*animation.Target))
            reader.Fail(animation.Target->Path() + " lacks what its animation writes to");
    }
}

void Codec<UIAnimationSequence>::Copy(UIAnimationSequence& to, const UIAnimationSequence& from, const Remap& remap) {
    // Both written forms end up in the same fields, so copying needs no case for the list.
    RecordCodec<UIAnimationSequence>::Copy(to, from, remap);
}
