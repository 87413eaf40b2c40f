#pragma once

#include "ui_framework/animation/ui_animation.h"

inline namespace QuillLib {

/// Plays the sequences of one view after every frame, and silences the animations that lose to a sequence of higher
/// priority (or to a later one of the same).
class UIAnimationManager : public Component {
public:
    /// When a winner's animation silences a rival: while it runs; until it has ended; from when it has started.
    enum class AnimationConflictMode { KILL_IF_CURRENTLY_PLAYING, KILL_IF_PLAYING_BEFORE, KILL_IF_PLAYING_AFTER };

    /// An empty sequence calls `onFinished` at once. One that is playing is not restarted, but is entered a second
    /// time.
    void PlayAnimationSequence(UIAnimationSequence& sequence, int priority = 0, float delay = 0,
                               Delegate<> onFinished = {},
                               AnimationConflictMode conflict = AnimationConflictMode::KILL_IF_CURRENTLY_PLAYING);
    void LoopAnimationSequence(UIAnimationSequence& sequence, int priority = 0, float delay = 0,
                               AnimationConflictMode conflict = AnimationConflictMode::KILL_IF_CURRENTLY_PLAYING);
    /// These restore the targets and call no end callback.
    void StopAnimationSequence(UIAnimationSequence& sequence);
    void StopAllAnimationSequence();
    void ChangeAnimationPriority(const UIAnimationSequence& sequence, int newPriority);

private:
    struct UIAnimationSequenceEntry {
        Ref<UIAnimationSequence> Sequence; ///< Empty once the entry is done with; it is removed after the frame.
        Delegate<> OnFinished;
        int Priority = 0;
        AnimationConflictMode ConflictMode = AnimationConflictMode::KILL_IF_CURRENTLY_PLAYING;
    };

    void OnLateUpdate() override;
    void ResolveConflicts();
    static void Silence(const UIAnimationSequenceEntry& winner, UIAnimationSequence& loser);
    UIAnimationSequenceEntry* FirstEntry(const UIAnimationSequence& sequence);

    std::vector<UIAnimationSequenceEntry> m_playingAnimationSequences;
    std::vector<UIAnimationSequenceEntry> m_finishedAnimationsSequences;
};

} // namespace QuillLib
