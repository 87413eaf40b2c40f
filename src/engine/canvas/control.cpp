/*
 * Decides whether a control reacts by joining its own flags with the state that its ancestors give
 * it, and widens its rectangle for fingers.
 */
#include "engine/canvas/control.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/rect_transform.h"

void Control::Describe(Fields& fields) {
    fields.Optional("interactable", m_interactable);
    fields.Optional("touchMargin", m_touchMargin);
    fields.Operation("SetInteractable", this, &Control::SetInteractable);
}

bool Control::CanInteract() const {
    // The climb through the ancestors comes last, so that the cheaper checks can spare it.
    return m_interactable && IsActiveAndEnabled() && CanvasWalk::StateOf(Owner()).interactable;
}

std::optional<Rect> Control::TouchArea(const CanvasState&) const {
    const Rect rect = Rectangle().LocalRect();
    return Rect{rect.min - m_touchMargin, rect.max + m_touchMargin};
}
