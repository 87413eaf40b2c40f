#pragma once

#include "core/util/easing.h"
#include "engine/scene/authored_event.h"
#include "engine/scene/component.h"

inline namespace QuillLib {

class UIAnimation;
class UIAnimationSequence;

/// What a handler writes. Two animations compete when they write the same property of the same target.
enum class AnimationTargetProperty { SCALE, POSITION, ROTATION, GRAPHIC_COLOR, MATERIAL_PROPERTY, CANVAS_GROUP_ALPHA };

/// Drives one property of one animation's target, and remembers the value that it found there.
class UIAnimationHandler : public Described {
public:
    /// Whether the object has what this handler writes to; and whether that is switched on.
    virtual bool Fits(const Object&) const { return true; }
    virtual bool CanDrive(const Object& target) const { return target.IsActive(); }

    virtual void SaveOriginalState(const UIAnimation& animation) = 0;
    virtual void RestoreOriginalState(const UIAnimation& animation) = 0;
    /// Notes how the target looks now, for an animation that is to go on from there.
    virtual void SaveLook(const UIAnimation& animation) = 0;
    /// How much of the animation's way lies between that look and its end, from 0 to 1.
    virtual float ShareLeft() const { return 1; }
    virtual void Prepare(const UIAnimation&) {}
    virtual void UpdateAnimation(const UIAnimation& animation, float normalizedTime) = 0;
    virtual AnimationTargetProperty GetTargetPropertyId() const = 0;
    virtual int GetTargetSubPropertyId() const { return 0; }
};

/// One property of one target, moved over a stretch of its sequence's time.
class UIAnimation {
public:
    Ref<Object> Target;
    std::string AnimationType; ///< A label for the reader.
    bool AnimationDisabled = false;
    float Duration = 0.3f;
    float Delay = 0;
    bool IsRelativeDelay = false; ///< The delay counts from the start of the previous playable animation.
    EasingType Easing = EasingType::QUAD_OUT;
    bool SetValuesImmediately = true; ///< The start value is written when the sequence starts.
    std::unique_ptr<UIAnimationHandler> AnimationHandler;
    AuthoredEvent OnStartEvent;
    AuthoredEvent OnEndEvent;

    /// -1 before the start and 2 after the end.
    float LastNormalizedTime = kNotStarted;
    /// It keeps its clock and its events, but writes nothing.
    bool IsBeingOverridenByAnotherAnimation = false;

    void Describe(Fields& fields);
    bool CanPlayAnimation() const;
    bool IsPlaying() const { return LastNormalizedTime >= 0 && LastNormalizedTime <= 1; }
    /// Whether this play starts from how the target looked, and not from the animation's own start.
    bool GoesOn() const { return m_goesOn; }
    bool CompetesWith(const UIAnimation& other) const;

    // For its sequence, which tells it its own place there.

    /// Seconds from its start to its end: less than `Duration` when it goes on with a part of its way behind it.
    float GetLength() const { return Duration * m_shareLeft; }
    /// When it starts.
    float GetDelay(const UIAnimationSequence& sequence, std::size_t index) const;
    /// Whether it says how its target looks when the sequence starts.
    bool SetsFirstLook(const UIAnimationSequence& sequence, std::size_t index) const;
    /// Not while an earlier animation of the same property owns the value.
    bool CanSetValueImmediately(const UIAnimationSequence& sequence, std::size_t index) const;
    void OnAboutToPlay();
    /// Also at each round of a loop, which is not the first play.
    void OnPlay(const UIAnimationSequence& sequence, std::size_t index, bool isFirstPlay);
    /// False when one of its events stopped the sequence.
    bool Advance(float normalizedTime);
    void RestoreState();

private:
    friend class UIAnimationSequence;

    static constexpr float kNotStarted = -1;
    static constexpr float kEnded = 2;

    void Write(float normalizedTime);

    bool m_isInitialized = false;
    bool m_isStateSaved = false;
    bool m_goesOn = false;
    float m_shareLeft = 1;
    int m_stopCount = 0; ///< The sequence's stops.
};

/// Animations on one clock of unscaled time. In data it is a record, or just the list of its animations.
class UIAnimationSequence : public Referable {
public:
    std::vector<UIAnimation> Animations;
    float SpeedScale = 1;

    void Describe(Fields& fields);

    /// Seconds since the start; negative while the delay runs.
    float PlayTime() const { return m_playTime; }
    bool IsPlaying() const { return m_isPlaying; }
    bool IsLooping() const { return m_isLooping; }

    /// A sequence that is playing goes on as it is. Somebody has to `Advance` it: normally a `UIAnimationManager`.
    void Play(float delay = 0);
    void Loop(float delay = 0);
    void Stop(bool restoreState);
    /// While `opposite` plays, the next play of this sequence goes on from how the targets look now. What `opposite`
    /// does not animate starts anew.
    void GoOnFrom(const UIAnimationSequence& opposite);
    void SetNotLooping() { m_isLooping = false; }
    /// Moves on by this frame; true when that finished it.
    bool Advance();
    /// Puts the targets back as the last play found them.
    void RestoreState();

    float GetSequenceDuration(bool withSpeedScale) const;

    /// Whether an animation that competes with `animation` is, at `time`: running; not yet ended; already started.
    bool IsSimilarPropertyTargetPlaying(const UIAnimation& animation, float time) const;
    bool IsSimilarPropertyTargetAfter(const UIAnimation& animation, float time) const;
    bool IsSimilarPropertyTargetBefore(const UIAnimation& animation, float time) const;

private:
    void OnPlay(bool isFirstPlay);
    float NormalizedTime(std::size_t index, float time) const;
    /// Whether one of its animations does, at whatever time.
    bool CompetesWith(const UIAnimation& animation) const;
    bool HasRival(const UIAnimation& animation, float time, bool (*counts)(float normalizedTime)) const;

    float m_playTime = 0;
    bool m_isPlaying = false;
    bool m_isLooping = false;
    bool m_hasBegun = false;
};

} // namespace QuillLib

template <>
struct Codec<UIAnimationSequence> {
    static void Read(UIAnimationSequence& sequence, const Reader& reader);
    static void Copy(UIAnimationSequence& to, const UIAnimationSequence& from, const Remap& remap);
};
