/*
 * Shows the steering as a ring with a handle. Each update reads the joystick, switches and sizes
 * the canvas when steering starts or ends, and moves the parts while it lasts.
 */
#include "core/input/virtual_joystick_ui.h"

#include "core/input/virtual_joystick.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"

REGISTER_COMPONENT(VirtualJoystickUI);

void VirtualJoystickUI::Describe(Fields& fields) {
    fields.Required("m_joyStickHandleTransform", m_joyStickHandleTransform);
    fields.Optional("m_joystickHandleSizePercent", m_joystickHandleSizePercent);
}

void VirtualJoystickUI::OnCreate() {
    m_ownerCanvas = GetComponentInParent<Canvas>();
    // Hidden to match `m_lastPressed`, which starts false.
    m_ownerCanvas->SetEnabled(false);
}

void VirtualJoystickUI::OnUpdate() {
    const VirtualJoystick& joystick = *QuillLibCoreShortcuts::Get<VirtualJoystick>();
    const bool pressed = joystick.IsJoyStickOriginSet();
    const float radius = joystick.JoystickSizeInPx();
    if (pressed != std::exchange(m_lastPressed, pressed)) {
        m_ownerCanvas->SetEnabled(pressed);
        m_ownerCanvas->FitToScreen();
        // Sizes are diameters: a radius of 100 and a handle fraction of 0.1 give a ring of 200 and
        // a handle of 20.
        RectTransform::Of(Owner()).SetSize(Vec2(2 * radius));
        m_joyStickHandleTransform->SetSize(Vec2(2 * radius * m_joystickHandleSizePercent));
    }
    if (pressed) {
        Owner().SetPosition(m_ownerCanvas->ScreenToWorld(joystick.JoystickOrigin()));
        m_joyStickHandleTransform->Owner().SetLocalPosition(Vec3(joystick.JoyStickInput() * radius, 0));
    }
}
