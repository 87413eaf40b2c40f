#pragma once

#include "engine/canvas/control.h"
#include "engine/scene/authored_event.h"

/// A rectangle to tap. It squashes while it is held, in the picture only, so that animations keep its transform.
class Button : public Control {
public:
    /// Raised before `OnClick`, which follows even if a listener here makes the button not interactable.
    Event<> OnPreClick;
    /// Authored as "onClick".
    AuthoredEvent OnClick;

    /// Does what a tap does, if the button can be interacted with.
    void Press();

protected:
    void Describe(Fields& fields) override;

private:
    void OnPointerClick(const PointerEvent&) override;
    void Affect(CanvasState& state) const override;

    bool m_squash = true;
};
