#include "ui_framework/widgets/mobile_toggle.h"

#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"

inline namespace QuillLib {

REGISTER_COMPONENT(MobileToggle);

void MobileToggle::Describe(Fields& fields) {
    fields.Optional("m_toggleEnabled", m_toggleEnabled);
    fields.Optional("m_padding", m_padding);
    fields.Optional("m_disabledColor", m_disabledColor);
    fields.Optional("m_enabledColor", m_enabledColor);
    fields.Optional("m_easingType", m_easingType);
    fields.Optional("m_speed", m_speed);
    fields.Optional("m_onToggleEvent", OnToggleEvent);
    fields.Optional("m_onActiveSound", m_onActiveSound);
    fields.Optional("m_onInactiveSound", m_onInactiveSound);
}

void MobileToggle::UpdateToggleState(bool enable) {
    m_toggleEnabled = enable;
    Knob().SetAnchoredPosition(GetKnobPosForState(enable));
    GetComponent<Image>()->SetColor(StateColor());
}

void MobileToggle::OnPointerClick(const PointerEvent&) {
    m_toggleEnabled = !m_toggleEnabled;
    Audio::Play(m_toggleEnabled ? m_onActiveSound : m_onInactiveSound);
    OnToggleEvent(m_toggleEnabled);
    m_currentRoutine.Stop();
    m_currentRoutine = StartRoutine(ToggleAnimation());
}

Routine MobileToggle::ToggleAnimation() {
    const Ref<Image> track = GetComponent<Image>();
    const Vec2 fromPosition = Knob().AnchoredPosition();
    const Color fromColor = track->GetColor();
    for (float timer = 0; timer < 1; co_await NextFrame()) {
        timer += Time::UnscaledDelta() * m_speed;
        const float eased = Easing::Ease(m_easingType, timer);
        track->SetColor(Math::Lerp(fromColor, StateColor(), eased));
        Knob().SetAnchoredPosition(Math::Lerp(fromPosition, GetKnobPosForState(m_toggleEnabled), eased));
    }
}

RectTransform& MobileToggle::Knob() const {
    return RectTransform::Of(*Owner().Child(0));
}

Vec2 MobileToggle::GetKnobPosForState(bool on) const {
    const float x = on ? RectTransform::Of(Owner()).Width() - m_padding - Knob().Width() : m_padding;
    return {x, Knob().AnchoredPosition().y};
}

} // namespace QuillLib
