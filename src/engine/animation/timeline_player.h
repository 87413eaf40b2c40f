#pragma once

#include "engine/scene/component.h"

template <class T>
class AnimationSystem;
class AnimatorController;
class PoseBinding;
class StateMachine;

/// Plays one authored sequence on the objects below it when told to, and leaves them alone otherwise. The sequence is
/// the first clip of its timeline, with that clip's events and looping.
class TimelinePlayer : public Component {
public:
    TimelinePlayer();
    ~TimelinePlayer() override;

    /// Raised when a sequence that does not loop reaches its end.
    Event<> OnFinished;

    /// Goes on after a pause; otherwise starts from the beginning.
    void Play();
    void Pause() { m_playing = false; }
    /// Rewinds, and shows the start.
    void Stop();
    bool IsPlaying() const { return m_playing; }
    float Seconds() const;

private:
    friend class AnimationSystem<TimelinePlayer>;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void Animate();
    void ShowPose();

    Ref<AnimatorController> m_timeline;
    bool m_playOnEnable = false;
    bool m_unscaled = true;

    std::unique_ptr<StateMachine> m_machine;
    std::unique_ptr<PoseBinding> m_binding;
    bool m_playing = false;
    bool m_listed = false;
};
