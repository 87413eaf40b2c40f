#pragma once

#include "engine/scene/engine.h"

#include <vector>

/// Moves every enabled `T` on once a frame, in the order they were enabled, through its `Animate()`.
template <class T>
class AnimationSystem : public EngineSystem {
public:
    /// Being added twice does no harm. A member is dropped once it is disabled or gone.
    static void Add(T& member) {
        if (!std::exchange(member.m_listed, true))
            Engine::System<AnimationSystem>().m_members.emplace_back(member);
    }

private:
    void Run(FrameStage stage) override {
        if (stage != FrameStage::Animation)
            return;
        // By index, since a clip event may enable more.
        for (size_t i = 0; i < m_members.size(); ++i) {
            if (T* member = m_members[i].Get(); member && member->IsActiveAndEnabled())
                member->Animate();
        }
        std::erase_if(m_members, [](const Ref<T>& member) {
            return !member || !(member->m_listed = member->IsActiveAndEnabled());
        });
    }

    std::vector<Ref<T>> m_members;
};
