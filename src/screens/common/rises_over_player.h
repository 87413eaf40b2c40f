#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {
class UIView;
}

/// A sign over something in the world that the player can walk round. It rises up the screen as far as it takes for its
/// tail to end above his health bar, and hides nothing of him where he stands behind it.
class RisesOverPlayer : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    float m_tail = 0; ///< Metres from its position down the screen to the end of its tail.

    Ref<UIView> m_view;
    Vec3 m_rest{0}; ///< Local.
};
