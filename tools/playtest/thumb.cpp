#include "thumb.h"

#include "core/input/virtual_joystick.h"
#include "core/shortcuts.h"
#include "engine/canvas/touch_map.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"

void Thumb::Steer(Vec3 direction) {
    const VirtualJoystick& joystick = *Shortcuts::Get<VirtualJoystick>();
    if (!m_isDown) {
        if (direction != Vec3(0))
            Press();
    } else if (!joystick.IsJoyStickOriginSet() && m_position != m_origin) {
        // The game let go of the stick, or something took the touch: try again.
        Lift();
    } else {
        const Vec3 seen = Math::Euler(0, -Camera::Main()->Owner().EulerAngles().y, 0) * direction;
        m_position = m_origin + Math::ClampLength(Vec2(seen.x, seen.z), 1) * joystick.JoystickSizeInPx();
        Input::MoveFinger(0, m_position);
    }
}

void Thumb::Press() {
    // Anywhere but on a button: a panel that he can walk away from lets him steer on it.
    for (const Vec2& spot :
         {Vec2(0.5f, 0.32f), Vec2(0.5f, 0.45f), Vec2(0.5f, 0.6f), Vec2(0.3f, 0.72f), Vec2(0.5f, 0.25f)}) {
        m_origin = m_position = spot * Vec2(Screen::Size());
        if (!TouchMap::PressTarget(TouchMap().At(m_origin))) {
            Input::PressFinger(0, m_origin);
            m_isDown = true;
            return;
        }
    }
}

void Thumb::Lift() {
    if (std::exchange(m_isDown, false))
        Input::ReleaseFinger(0, m_position);
}
