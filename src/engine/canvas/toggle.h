#pragma once

#include "engine/canvas/control.h"

/// A box that each tap ticks or clears.
class Toggle final : public Control {
public:
    Event<bool> OnValueChanged;

    bool IsOn() const { return m_isOn; }
    void SetIsOn(bool on);
    void SetIsOnWithoutNotify(bool on);

private:
    void Describe(Fields& fields) override;
    void OnEnable() override { SetIsOnWithoutNotify(m_isOn); }
    void OnPointerClick(const PointerEvent&) override;

    bool m_isOn = false;
    Ref<Object> m_tick; ///< Active while it is on.
};
