#pragma once

#include "ui_framework/animation/ui_animation.h"
#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {

/// Plays or loops a sequence on its view's animation manager, by default for as long as the view shows.
class UIAnimationPlayer : public UIBehaviour {
public:
    void Play(float delay = 0);
    /// With `shallFinishLoop`, a loop runs to its end; otherwise the targets are restored at once.
    void Stop(bool shallFinishLoop = false);
    UIAnimationSequence& Sequence() { return m_animationSequence; }

private:
    void Describe(Fields& fields) override;
    void OnDisable() override;
    void OnShow() override;
    void OnHidden() override { Stop(); }

    UIAnimationSequence m_animationSequence;
    bool m_playOnShow = true;
    bool m_loopAnimation = true;
};

/// The same outside a view's callbacks: it follows its own object, and uses the nearest animation manager.
class UIAnimationPlayerStandalone : public Component {
public:
    void Play(float delay = 0);
    void Stop(bool shallFinishLoop = false);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { Stop(); }

    UIAnimationSequence m_animationSequence;
    bool m_playOnEnable = true;
    bool m_loopAnimation = true;
    Ref<class UIAnimationManager> m_animationManager;
};

} // namespace QuillLib
