#pragma once

#include "core/util/easing.h"
#include "engine/audio/sound_name.h"
#include "engine/canvas/pointer.h"
#include "engine/math/color.h"
#include "engine/scene/authored_event.h"
#include "ui_framework/views/ui_behaviour.h"

class RectTransform;

inline namespace QuillLib {

/// A slide switch. Its own image is the track, and its first child, anchored to the left, is the knob.
class MobileToggle : public UIBehaviour, public PressHandler {
public:
    /// Raised with the new state when the player flips it.
    BoolEvent OnToggleEvent;

    bool IsOn() const { return m_toggleEnabled; }
    /// Shows a state at once, without sound or event.
    void UpdateToggleState(bool enable);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override { UpdateToggleState(m_toggleEnabled); }
    void OnPointerClick(const PointerEvent&) override;
    Routine ToggleAnimation();

    RectTransform& Knob() const;
    Vec2 GetKnobPosForState(bool on) const;
    Color StateColor() const { return m_toggleEnabled ? m_enabledColor : m_disabledColor; }

    bool m_toggleEnabled = false;
    float m_padding = 0;
    Color m_disabledColor = Color::White();
    Color m_enabledColor{0, 1, 0, 1};
    EasingType m_easingType = EasingType::CUBIC_INOUT;
    float m_speed = 10; ///< Slides a second.
    SoundName m_onActiveSound;
    SoundName m_onInactiveSound;
    RoutineHandle m_currentRoutine;
};

} // namespace QuillLib
