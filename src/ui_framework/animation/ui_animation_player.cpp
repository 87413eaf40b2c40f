/*
 * Starts and stops one sequence per component on an animation manager, following the callbacks of
 * a view or of the component's own object. Both players share the two helpers below and differ in
 * where the manager comes from: one asks its view at each call, the other looks it up once on
 * creation.
 */
#include "ui_framework/animation/ui_animation_player.h"

#include "engine/assets/fields.h"
#include "ui_framework/views/ui_view.h"

namespace {

// A sequence that is playing is left alone, as the manager would otherwise enter it a second time.
void PlayOn(UIAnimationManager& manager, UIAnimationSequence& sequence, bool loop, float delay) {
    if (sequence.IsPlaying())
        return;
    if (loop)
        manager.LoopAnimationSequence(sequence, 0, delay);
    else
        manager.PlayAnimationSequence(sequence, 0, delay);
}

// Only a loop can be left to finish: it keeps its entry, and the manager goes on advancing it. A
// sequence that is not looping is stopped at once, even with shallFinishLoop.
void StopOn(UIAnimationManager& manager, UIAnimationSequence& sequence, bool shallFinishLoop) {
    if (shallFinishLoop && sequence.IsLooping())
        sequence.SetNotLooping();
    else
        manager.StopAnimationSequence(sequence);
}

} // namespace

inline namespace QuillLib {

REGISTER_COMPONENT(UIAnimationPlayer);
REGISTER_COMPONENT(UIAnimationPlayerStandalone);

void UIAnimationPlayer::Describe(Fields& fields) {
    fields.Required("m_animationSequence", m_animationSequence);
    fields.Optional("m_playOnShow", m_playOnShow);
    fields.Optional("m_loopAnimation", m_loopAnimation);
    fields.Operation("Play", this, &UIAnimationPlayer::Play);
    fields.Operation("Stop", this, &UIAnimationPlayer::Stop);
}

void UIAnimationPlayer::Play(float delay) {
    PlayOn(GetUIView()->AnimationManager(), m_animationSequence, m_loopAnimation, delay);
}

void UIAnimationPlayer::Stop(bool shallFinishLoop) {
    if (m_animationSequence.IsPlaying())
        StopOn(GetUIView()->AnimationManager(), m_animationSequence, shallFinishLoop);
}

void UIAnimationPlayer::OnDisable() {
    UIBehaviour::OnDisable();
    // Uses the default argument, so even a loop is cut short and its targets are restored.
    Stop();
}

void UIAnimationPlayer::OnShow() {
    if (m_playOnShow)
        Play();
}

void UIAnimationPlayerStandalone::Describe(Fields& fields) {
    fields.Required("m_animationSequence", m_animationSequence);
    fields.Optional("m_playOnEnable", m_playOnEnable);
    fields.Optional("m_loopAnimation", m_loopAnimation);
    fields.Operation("Play", this, &UIAnimationPlayerStandalone::Play);
    fields.Operation("Stop", this, &UIAnimationPlayerStandalone::Stop);
}

void UIAnimationPlayerStandalone::Play(float delay) {
    // Dereferences the manager found in OnCreate, which must therefore have run first.
    PlayOn(*m_animationManager, m_animationSequence, m_loopAnimation, delay);
}

void UIAnimationPlayerStandalone::Stop(bool shallFinishLoop) {
    if (m_animationSequence.IsPlaying())
        StopOn(*m_animationManager, m_animationSequence, shallFinishLoop);
}

void UIAnimationPlayerStandalone::OnCreate() {
    // Looked up only here, so moving the object under another manager later does not change which
    // one it uses.
    m_animationManager = GetComponentInParent<UIAnimationManager>();
}

void UIAnimationPlayerStandalone::OnEnable() {
    if (m_playOnEnable)
        Play();
}

} // namespace QuillLib
