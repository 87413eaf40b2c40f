#pragma once

#include "engine/assets/described.h"

#include <string_view>

class Animator;

/// Where one layer of an animator stands in a state. The name is empty when there is no such state.
struct AnimatorStateInfo {
    std::string_view name;
    float normalizedTime = 0; ///< Plays so far; it runs on past 1, looping or not.
    float length = 0;         ///< Seconds of one play at speed 1.
};

/// Code attached to a state in a controller's data. Register a subclass with `REGISTER_TYPE`. One instance serves every
/// animator that uses the controller, so it keeps nothing about any one of them.
class StateBehaviour : public Described {
public:
    /// When the state starts, or starts to fade in.
    virtual void OnStateEnter(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}
    /// Every frame, unless the state is fading out.
    virtual void OnStateUpdate(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}
    /// When the state has been replaced, or has faded out.
    virtual void OnStateExit(Animator& /*animator*/, const AnimatorStateInfo& /*state*/, int /*layer*/) {}
};
