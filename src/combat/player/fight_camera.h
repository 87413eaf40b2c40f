#pragma once

#include "engine/scene/component.h"

class HCameraFollower;

/// Leans the view toward the side that the player is attacked from, so that the buttons and the border of a narrow
/// screen hide less of it. It sits beside the `HCameraFollower`.
class FightCamera : public Component {
private:
    void OnStart() override;
    void OnUpdate() override;

    void OnFightEnds();
    /// Metres to the right.
    static float WantedLean();

    Ref<HCameraFollower> m_follower;
    float m_lean = 0;
    float m_leanVelocity = 0;
};
