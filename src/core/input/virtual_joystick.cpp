#include "core/input/virtual_joystick.h"

#include "core/input/input_helper.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/platform/screen.h"

REGISTER_COMPONENT(VirtualJoystick);

namespace {

constexpr float kDeadZonePixels = 1;

} // namespace

float JoyStickSize::ComputeSizeInPX() const {
    switch (unit) {
    case JoyStickSizeMode::SCREEN_HEIGHT_PERCENT:
        return size * static_cast<float>(Screen::Height());
    case JoyStickSizeMode::SCREEN_WIDTH_PERCENT:
        return size * static_cast<float>(Screen::Width());
    }
    throw std::out_of_range("Not a joystick size unit");
}

void JoyStickSize::Describe(Fields& fields) {
    fields.Optional("size", size);
    fields.Optional("unit", unit);
}

void VirtualJoystick::Describe(Fields& fields) {
    fields.Optional("m_joystickPreferredSize", m_joystickPreferredSize);
    fields.Optional("m_maxJoystickSize", m_maxJoystickSize);
    fields.Optional("m_resetInputOnRelease", m_resetInputOnRelease);
}

void VirtualJoystick::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
}

void VirtualJoystick::UpdateJoystickSize() {
    m_measuredScreen = Screen::Size();
    m_radius = std::min(m_joystickPreferredSize.ComputeSizeInPX(), m_maxJoystickSize.ComputeSizeInPX());
}

void VirtualJoystick::OnUpdate() {
    if (InputHelper::IsTouchDownNoUI(0)) {
        if (m_measuredScreen != Screen::Size())
            UpdateJoystickSize();
        m_origin = m_joystickLastPos = InputHelper::GetTouchPosition(0);
        m_isOriginSet = true;
    }
    if (!m_isOriginSet)
        return;
    if (InputHelper::IsTouch(0))
        Steer(InputHelper::GetTouchPosition(0));
    else
        ReleaseJoystick();
}

void VirtualJoystick::Steer(Vec2 finger) {
    const Vec2 offset = finger - m_origin;
    const float distance = glm::length(offset);
    if (distance <= kDeadZonePixels) {
        m_input = m_axes = Vec2(0);
    } else {
        const Vec2 motion = (finger - m_joystickLastPos) / m_radius;
        m_input = offset / distance * Math::Clamp01(distance / m_radius);
        m_axes = glm::clamp(offset / m_radius, -1.0f, 1.0f);
        m_lever = glm::clamp(m_lever + motion, -1.0f, 1.0f);
        m_slider = glm::clamp(m_slider + motion, 0.0f, 1.0f);
    }
    m_joystickLastPos = finger;
}

void VirtualJoystick::ReleaseJoystick() {
    m_isOriginSet = false;
    if (m_resetInputOnRelease)
        ResetInput();
}

void VirtualJoystick::ResetInput() {
    m_input = m_axes = m_lever = m_slider = Vec2(0);
}

void VirtualJoystick::OnDisable() {
    ResetInput();
    m_origin = Vec2(0);
    m_radius = 0;
    m_isOriginSet = false;
}

void VirtualJoystick::OnApplicationFocus(bool focused) {
    if (!focused)
        ReleaseJoystick();
}
