/*
 * Flips its state on a tap if CanInteract allows it, and shows that state by activating the tick
 * object.
 */
#include "engine/canvas/toggle.h"

#include "engine/assets/fields.h"

REGISTER_COMPONENT(Toggle, -20000);

void Toggle::Describe(Fields& fields) {
    Control::Describe(fields);
    fields.Optional("isOn", m_isOn);
    fields.Optional("tick", m_tick);
    fields.Operation("SetIsOn", this, &Toggle::SetIsOn);
}

void Toggle::SetIsOn(bool on) {
    if (on == m_isOn)
        return;
    // The tick changes first, so listeners find the new state in place.
    SetIsOnWithoutNotify(on);
    OnValueChanged(on);
}

void Toggle::SetIsOnWithoutNotify(bool on) {
    m_isOn = on;
    if (m_tick)
        m_tick->SetActive(on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (CanInteract())
        SetIsOn(!m_isOn);
}
