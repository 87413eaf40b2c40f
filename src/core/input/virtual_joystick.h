#pragma once

#include "engine/scene/component.h"

#include <optional>

inline namespace QuillLib {

enum class JoyStickSizeMode { SCREEN_HEIGHT_PERCENT, SCREEN_WIDTH_PERCENT };

/// A length as a fraction of the screen: 0.1 is a tenth.
struct JoyStickSize {
    float size = 0;
    JoyStickSizeMode unit = JoyStickSizeMode::SCREEN_HEIGHT_PERCENT;

    float ComputeSizeInPX() const;
    void Describe(Fields& fields);
};

/// A floating joystick: where a finger comes down outside the UI is its centre, and the finger's offset from there, in
/// radii, is the steering. Another finger that is down as that one lifts steers on from where it is.
class VirtualJoystick : public Component {
public:
    /// The steering, of length 0 to 1. Read it only while `IsJoyStickOriginSet`.
    Vec2 JoyStickInput() const { return m_input; }
    void SetJoyStickInput(Vec2 input) { m_input = input; }

    /// The offset on each axis, from -1 to 1.
    float JoyStickHorizontalInput() const { return m_axes.x; }
    float JoyStickVerticalInput() const { return m_axes.y; }
    void SetJoyStickHorizontalInput(float value) { m_axes.x = value; }
    void SetJoyStickVerticalInput(float value) { m_axes.y = value; }

    /// The finger's accumulated motion, like a lever: from -1 to 1.
    float JoyStickHorizontalInputRelative() const { return m_lever.x; }
    float JoyStickVerticalInputRelative() const { return m_lever.y; }
    void SetJoyStickHorizontalInputRelative(float value) { m_lever.x = value; }
    void SetJoyStickVerticalInputRelative(float value) { m_lever.y = value; }

    /// The same, like a slider: from 0 to 1.
    float JoyStickHorizontalUnsignedInputRelative() const { return m_slider.x; }
    float JoyStickVerticalUnsignedInputRelative() const { return m_slider.y; }
    void SetJoyStickHorizontalUnsignedInputRelative(float value) { m_slider.x = value; }
    void SetJoyStickVerticalUnsignedInputRelative(float value) { m_slider.y = value; }

    /// The radius.
    float JoystickSizeInPx() const { return m_radius; }
    void SetJoystickSizeInPx(float radius) { m_radius = radius; }
    Vec2 JoystickOrigin() const { return m_origin; }
    void SetJoystickOrigin(Vec2 origin) { m_origin = origin; }
    /// Whether a finger is steering.
    bool IsJoyStickOriginSet() const { return m_isOriginSet; }
    void SetIsJoyStickOriginSet(bool set) { m_isOriginSet = set; }

    /// Ends the steering. Every finger has to lift and come down again to steer.
    void ReleaseJoystick();
    void UpdateJoystickSize();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnEnable() override { UpdateJoystickSize(); }
    void OnUpdate() override;
    void OnDisable() override;
    void OnApplicationFocus(bool focused) override;

    void FollowNewFingers();
    /// Has a finger that is down steer, with the centre at `origin`.
    void SteerWith(int finger, Vec2 origin);
    void Steer(Vec2 finger);
    void ResetInput();

    JoyStickSize m_joystickPreferredSize{2.5f};
    JoyStickSize m_maxJoystickSize{12};
    bool m_resetInputOnRelease = true;

    Vec2 m_input;
    Vec2 m_axes;
    Vec2 m_lever;
    Vec2 m_slider;
    float m_radius = 0;
    Vec2 m_origin;
    bool m_isOriginSet = false;
    int m_finger = 0;
    std::optional<int> m_nextFinger; ///< Came down while `m_finger` steers.
    Vec2 m_joystickLastPos;
    glm::ivec2 m_measuredScreen;
};

} // namespace QuillLib
