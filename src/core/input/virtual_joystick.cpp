/*
 * Turns the touches of each frame into steering values. `OnUpdate` first takes in new fingers,
 * then steers with the current one or hands over to a finger that waited. The centre, the last
 * position and the radius are shared state: `SteerWith` sets the first two before `Steer` measures
 * from them, and the radius must be above zero by then, because `Steer` divides by it.
 */
#include "core/input/virtual_joystick.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/canvas_queries.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"

REGISTER_COMPONENT(VirtualJoystick);

namespace {

constexpr float kDeadZonePixels = 1;

bool IsDown(int finger) {
    const Touch* touch = Input::FindTouch(finger);
    return touch && !touch->IsOver();
}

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
    FollowNewFingers();
    if (!m_isOriginSet)
        return;
    if (IsDown(m_finger))
        return Steer(Input::FindTouch(m_finger)->position);
    // Copied first, because `ReleaseJoystick` clears it.
    const std::optional<int> next = m_nextFinger;
    ReleaseJoystick();
    if (next)
        SteerWith(*next, Input::FindTouch(*next)->position);
}

void VirtualJoystick::FollowNewFingers() {
    // A waiting finger that has lifted is dropped here, so that `OnUpdate` finds a touch when it
    // looks up the next one.
    if (m_nextFinger && !IsDown(*m_nextFinger))
        m_nextFinger.reset();
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase != TouchPhase::Began || Canvases::IsFingerOverUi(touch.finger))
            continue;
        // The Began phase passes, so a finger that comes down during steering is remembered; a
        // later one replaces it.
        if (m_isOriginSet && touch.finger != m_finger && IsDown(m_finger))
            m_nextFinger = touch.finger;
        else
            SteerWith(touch.finger, touch.position);
    }
}

void VirtualJoystick::SteerWith(int finger, Vec2 origin) {
    if (m_measuredScreen != Screen::Size())
        UpdateJoystickSize();
    m_finger = finger;
    // Equal positions make the first motion start from zero, so the lever and slider don't jump.
    m_origin = m_joystickLastPos = origin;
    m_isOriginSet = true;
}

void VirtualJoystick::Steer(Vec2 finger) {
    const Vec2 offset = finger - m_origin;
    const float distance = glm::length(offset);
    if (distance <= kDeadZonePixels) {
        m_input = m_axes = Vec2(0);
    } else {
        // With a radius of 100, an offset of (150, 150) gives an input of about (0.71, 0.71), cut
        // to length 1, but axes of (1, 1). The lever adds up motion instead: at 1, moving back 20
        // pixels gives 0.8 at once, however far out the finger was.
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
    m_nextFinger.reset();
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
    m_nextFinger.reset();
}

void VirtualJoystick::OnApplicationFocus(bool focused) {
    if (!focused)
        ReleaseJoystick();
}
