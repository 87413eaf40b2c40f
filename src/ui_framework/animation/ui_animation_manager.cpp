/*
 * Advances the playing sequences once per frame and tells their callers when they have ended. Each
 * sequence is an entry in one list; a frame first settles which animations are overridden, then
 * advances the entries, removes the empty ones and only then calls the end callbacks. Events may
 * start and stop sequences in the middle of this, so entries are added at the back or emptied in
 * place, and erased only once the walk is over.
 */
#include "ui_framework/animation/ui_animation_manager.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"

inline namespace QuillLib {

REGISTER_COMPONENT(UIAnimationManager);

void UIAnimationManager::PlayAnimationSequence(UIAnimationSequence& sequence, int priority, float delay,
                                               Delegate<> onFinished, AnimationConflictMode conflict) {
    if (sequence.Animations.empty())
        return onFinished();
    // Entered first, so that a start event can stop it.
    m_playingAnimationSequences.push_back({sequence, std::move(onFinished), priority, conflict});
    sequence.Play(delay);
}

// A loop takes no end callback, so an empty sequence is simply not entered.
void UIAnimationManager::LoopAnimationSequence(UIAnimationSequence& sequence, int priority, float delay,
                                               AnimationConflictMode conflict) {
    if (sequence.Animations.empty())
        return;
    m_playingAnimationSequences.push_back({sequence, {}, priority, conflict});
    sequence.Loop(delay);
}

void UIAnimationManager::StopAnimationSequence(UIAnimationSequence& sequence) {
    sequence.Stop(true);
    if (auto* entry = FirstEntry(sequence)) {
        // A long frame can have played it out in one go, and nobody has been told yet.
        sequence.RestoreState();
        *entry = {};
    }
}

void UIAnimationManager::StopAllAnimationSequence() {
    for (auto& entry : m_playingAnimationSequences) {
        if (entry.Sequence)
            entry.Sequence->Stop(true);
        entry = {};
    }
}

// Counts from the next time ResolveConflicts compares the entries. A sequence that is not entered
// is left alone.
void UIAnimationManager::ChangeAnimationPriority(const UIAnimationSequence& sequence, int newPriority) {
    if (auto* entry = FirstEntry(sequence))
        entry->Priority = newPriority;
}

void UIAnimationManager::OnLateUpdate() {
    auto& entries = m_playingAnimationSequences;
    if (entries.empty())
        return;
    // Comes before Advance, so that the flags for overridden animations are set when this frame's
    // step is made.
    ResolveConflicts();

    // Events may add entries and empty others, but none moves until the walk is over.
    for (auto i = entries.size(); i-- > 0;) {
        // A copy, because an event may empty this entry or make the list grow and move in memory.
        // Entries added meanwhile lie behind i and wait for the next frame.
        const Ref<UIAnimationSequence> sequence = entries[i].Sequence;
        // A sequence that has already stopped playing counts as finished without another step.
        bool finished = sequence && !sequence->IsPlaying();
        if (sequence && !finished)
            Log::Guard(Owner().Name(), [&] { finished = sequence->Advance(); });
        if (finished)
            m_finishedAnimationsSequences.push_back(std::exchange(entries[i], {}));
    }
    std::erase_if(entries, [](const auto& entry) { return !entry.Sequence; });

    // The walk ran backwards, so taking from the back follows the order of entry: with A before B,
    // B was stored first and A is told first.
    for (; !m_finishedAnimationsSequences.empty(); m_finishedAnimationsSequences.pop_back())
        Log::Guard(Owner().Name(), m_finishedAnimationsSequences.back().OnFinished);
}

void UIAnimationManager::ResolveConflicts() {
    const auto& entries = m_playingAnimationSequences;
    for (auto earlier = entries.begin(); earlier != entries.end(); ++earlier) {
        for (auto later = earlier + 1; earlier->Sequence && later != entries.end(); ++later) {
            if (!later->Sequence)
                continue;
            // Each pair is compared once. Only a strictly higher priority lets the earlier entry
            // win; at 1 against 1 the later one does.
            if (earlier->Priority > later->Priority)
                Silence(*earlier, *later->Sequence);
            else
                Silence(*later, *earlier->Sequence);
        }
    }
}

void UIAnimationManager::Silence(const UIAnimationSequenceEntry& winner, UIAnimationSequence& loser) {
    // Indexed by the conflict mode, so the order must follow that enum. The names cross over:
    // KILL_IF_PLAYING_BEFORE asks the After query, and KILL_IF_PLAYING_AFTER the Before query.
    constexpr std::array kQueries = {&UIAnimationSequence::IsSimilarPropertyTargetPlaying,
                                     &UIAnimationSequence::IsSimilarPropertyTargetAfter,
                                     &UIAnimationSequence::IsSimilarPropertyTargetBefore};
    const auto query = kQueries[static_cast<std::size_t>(winner.ConflictMode)];
    for (UIAnimation& animation : loser.Animations) {
        if (((*winner.Sequence).*query)(animation, winner.Sequence->PlayTime()))
            animation.IsBeingOverridenByAnotherAnimation = true;
    }
}

// Looks for this very object, not an equal one, and returns its earliest entry or null. The
// pointer leads into the vector, so adding an entry can invalidate it.
UIAnimationManager::UIAnimationSequenceEntry* UIAnimationManager::FirstEntry(const UIAnimationSequence& sequence) {
    const auto found = std::ranges::find_if(m_playingAnimationSequences,
                                            [&sequence](const auto& entry) { return entry.Sequence == &sequence; });
    return found == m_playingAnimationSequences.end() ? nullptr : &*found;
}

} // namespace QuillLib
