/*
 * Plays a set clip when its object starts, and lets an animator state move on to a random clip
 * from a list once it has played through.
 */
#include "combat/zombies/zombie_animator.h"

#include "core/time/behaviour_ext.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/math/random.h"

REGISTER_COMPONENT(ZombieAnimator);
REGISTER_TYPE(ChooseRandomAnimOnExit);

void ZombieAnimator::Describe(Fields& fields) {
    fields.Required("clip", clip);
}

void ZombieAnimator::OnStart() {
    // The first to start puts the log off by a frame, so that others starting in the same frame
    // are counted.
    if (s_count++ == 0)
        BehaviourExt::InvokeNextFrame(this, [] { Log::Info("Zombie Count {0}", s_count); });
    m_animator = GetComponent<Animator>();
    m_animator->Play(clip);
}

void ZombieAnimator::OnDisable() {
    // The animator is unknown until OnStart, which may not have run yet.
    if (m_animator)
        m_animator->SetEnabled(false);
}

void ChooseRandomAnimOnExit::Describe(Fields& fields) {
    fields.Required("m_idleNames", m_idleNames);
}

void ChooseRandomAnimOnExit::OnStateUpdate(Animator& animator, const AnimatorStateInfo& state, int layer) {
    if (state.normalizedTime >= 1 && !m_idleNames.empty())
        animator.Play(m_idleNames[Random::Range(0, static_cast<int>(m_idleNames.size()))], layer);
}
