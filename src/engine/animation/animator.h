#pragma once

#include "engine/animation/state_behaviour.h"
#include "engine/scene/component.h"

template <class T>
class AnimationSystem;
class AnimatorController;
class StateMachine;
class PoseBinding;
struct ClipEvent;

/// Plays a controller on the joints and child objects below its own object.
///
/// A clip's events call the operations of that name on the components of this object. None is lost: they come on every
/// loop, from both sides of a cross-fade, off screen and at any speed. A receiver may do anything to the animator.
class Animator : public Component {
public:
    static constexpr int kAnyLayer = -1;

    Animator();
    ~Animator() override;

    /// Raised for every clip event, after the operations that it calls.
    Event<const ClipEvent&> OnClipEvent;

    /// Parameters keep their values, and the first layer keeps its state if the new controller has one of that name.
    void SetController(const Ref<AnimatorController>& controller);

    /// A parameter that the controller does not use is simply kept.
    void SetFloat(std::string_view name, float value);
    /// Closes in on `value`, most of the way in `dampSeconds`.
    void SetFloat(std::string_view name, float value, float dampSeconds, float delta);
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    /// Stays set until a transition uses it.
    void SetTrigger(std::string_view name) { SetFloat(name, 1); }
    void ResetTrigger(std::string_view name) { SetFloat(name, 0); }
    float GetFloat(std::string_view name) const;
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }

    /// Cuts to a state, also to the one that is playing. A state that is not there is an error.
    void Play(std::string_view state, int layer = kAnyLayer, float normalizedTime = 0);
    /// Does nothing when the layer is already in that state or on its way there.
    void CrossFade(std::string_view state, float seconds, int layer = kAnyLayer);
    /// As `CrossFade`, over a share of the length of the state that is left.
    void CrossFadeNormalized(std::string_view state, float share, int layer = kAnyLayer);
    bool HasState(std::string_view state, int layer = kAnyLayer) const;
    AnimatorStateInfo CurrentState(int layer = 0) const;
    /// The state that is fading in; nameless when none is.
    AnimatorStateInfo NextState(int layer = 0) const;

    /// Back to the first states and the default parameters. Deactivating the object does the same to the states.
    void Rebind();
    /// Moves on by that much and poses the objects now, even while disabled. The engine does this every frame.
    void Update(float seconds);

    void SetUnscaled(bool unscaled) { m_unscaled = unscaled; }

private:
    friend class AnimationSystem<Animator>;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void Animate();
    StateMachine& Machine() const;
    /// The layer that has the state; logs an error and gives -1 when none has.
    int RequireLayer(std::string_view state, int layer) const;
    void DeliverNotices();

    Ref<AnimatorController> m_controller;
    float m_speed = 1;
    bool m_unscaled = false;

    std::unique_ptr<StateMachine> m_machine;
    std::unique_ptr<PoseBinding> m_binding;
    Ref<AnimatorController> m_boundController;
    bool m_listed = false;
    bool m_delivering = false;
};
