#pragma once

#include "engine/canvas/control.h"

class Image;

/// A value in a range, shown by the fill of an image and the place of a handle. It runs the way that its image fills.
/// Without a handle it is a progress bar, which fingers do not move.
class Slider final : public Control, public DragHandler {
public:
    Event<float> OnValueChanged;

    float Value() const { return m_value; }
    /// Clamps to the range.
    void SetValue(float value);
    void SetValueWithoutNotify(float value);
    float NormalizedValue() const { return Math::InverseLerp(m_min, m_max, m_value); }
    void SetNormalizedValue(float fraction) { SetValue(Math::Lerp(m_min, m_max, fraction)); }

    bool HasHandle() const { return static_cast<bool>(m_handle); }
    std::optional<Rect> TouchArea(const CanvasState& state) const override;

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { SetValueWithoutNotify(m_value); }
    bool TakesPresses() const override { return HasHandle(); }
    void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
    bool WantsDrag(Vec2) const override { return HasHandle() && CanInteract(); }
    void OnDrag(const PointerEvent& event) override;

    int Axis() const;
    /// Turns a fraction of the range into one of the track, and back.
    float Oriented(float fraction) const;

    float m_value = 0;
    float m_min = 0;
    float m_max = 1;
    bool m_wholeNumbers = false;
    Ref<Image> m_fill;
    Ref<RectTransform> m_handle;
};
