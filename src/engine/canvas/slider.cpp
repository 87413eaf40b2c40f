#include "engine/canvas/slider.h"

#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"

REGISTER_COMPONENT(Slider, -20000);

void Slider::Describe(Fields& fields) {
    Control::Describe(fields);
    fields.Optional("value", m_value);
    fields.Optional("min", m_min);
    fields.Optional("max", m_max);
    fields.Optional("wholeNumbers", m_wholeNumbers);
    fields.Optional("fill", m_fill);
    fields.Optional("handle", m_handle);
    fields.Operation("SetValue", this, &Slider::SetValue);
}

void Slider::SetValue(float value) {
    const float before = m_value;
    SetValueWithoutNotify(value);
    if (m_value != before)
        OnValueChanged(m_value);
}

void Slider::SetValueWithoutNotify(float value) {
    m_value = std::isnan(value) ? m_min : Math::Clamp(m_wholeNumbers ? std::nearbyint(value) : value, m_min, m_max);
    if (m_fill)
        m_fill->SetFillAmount(NormalizedValue());
    if (m_handle) {
        Vec2 min = m_handle->AnchorMin(), max = m_handle->AnchorMax();
        min[Axis()] = max[Axis()] = Oriented(NormalizedValue());
        m_handle->SetAnchors(min, max);
    }
}

std::optional<Rect> Slider::TouchArea(const CanvasState& state) const {
    return HasHandle() ? Control::TouchArea(state) : std::nullopt;
}

void Slider::OnDrag(const PointerEvent& event) {
    if (!CanInteract())
        return;
    const Rect track = Rectangle().LocalRect();
    const Vec2 point = Rectangle().ScreenToLocal(event.position);
    SetNormalizedValue(Oriented(Math::InverseLerp(track.min[Axis()], track.max[Axis()], point[Axis()])));
}

int Slider::Axis() const {
    return m_fill && (m_fill->GetFill() == Fill::FromBottom || m_fill->GetFill() == Fill::FromTop) ? 1 : 0;
}

float Slider::Oriented(float fraction) const {
    const bool backward = m_fill && (m_fill->GetFill() == Fill::FromRight || m_fill->GetFill() == Fill::FromTop);
    return backward ? 1 - fraction : fraction;
}
