#pragma once

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/insets.h"
#include "engine/canvas/pointer.h"

/// What buttons, toggles and sliders share. One that is not interactable still stops fingers, and looks no different.
class Control : public CanvasElement, public PressHandler {
public:
    bool Interactable() const { return m_interactable; }
    void SetInteractable(bool interactable) { m_interactable = interactable; }
    /// Whether it is active, enabled and interactable, and no group around it says otherwise.
    bool CanInteract() const;
    bool IsHeld() const { return m_held; }
    /// A finger that came down while the control was dead does not press it later.
    bool PressBeganLive() const { return m_pressBeganLive; }

    std::optional<Rect> TouchArea(const CanvasState& state) const override;

protected:
    void Describe(Fields& fields) override;
    void OnDisable() override { m_held = false; }
    void OnPointerDown(const PointerEvent&) override { m_held = m_pressBeganLive = CanInteract(); }
    void OnPointerUp(const PointerEvent&) override { m_held = false; }

private:
    bool m_interactable = true;
    float m_touchMargin = 0; ///< How far outside its rectangle a finger still counts.
    bool m_held = false;
    bool m_pressBeganLive = false;
};
