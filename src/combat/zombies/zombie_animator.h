#pragma once

#include "engine/animation/state_behaviour.h"
#include "engine/scene/component.h"

/// Plays one clip on a zombie model that is not part of the crowd.
class ZombieAnimator : public Component {
public:
    static void RunOnStart() { s_count = 0; }

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnDisable() override;

    static inline int s_count = 0; ///< How many have started.

    std::string clip;
    Ref<Animator> m_animator;
};

/// On a state of an animator: after one full play, goes on with one of several idle states.
class ChooseRandomAnimOnExit : public StateBehaviour {
public:
    void OnStateUpdate(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    void Describe(Fields& fields) override;

    std::vector<std::string> m_idleNames;
};
