#pragma once

#include "engine/scene/component.h"

class Canvas;
class RectTransform;

inline namespace QuillLib {

/// Draws the joystick under the finger that steers. It needs a screen canvas of its own, whose units are pixels.
class VirtualJoystickUI : public Component {
private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    Ref<RectTransform> m_joyStickHandleTransform;
    float m_joystickHandleSizePercent = 0.1f; ///< A fraction of the ring.

    Ref<Canvas> m_ownerCanvas;
    bool m_lastPressed = false;
};

} // namespace QuillLib
