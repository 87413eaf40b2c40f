#include "engine/canvas/button.h"

#include "engine/assets/fields.h"
#include "engine/canvas/rect_transform.h"

#include <glm/gtc/matrix_transform.hpp>

REGISTER_COMPONENT(Button, -20000);

namespace {
/// How far the longer side of a held button gives, in canvas units, so that a whole card moves no more than an icon.
constexpr float kSquashDepth = 14;
constexpr float kSmallestSquash = 0.92f;
} // namespace

void Button::Describe(Fields& fields) {
    Control::Describe(fields);
    fields.Optional("onClick", OnClick);
    fields.Optional("squash", m_squash);
    fields.Operation("Press", this, &Button::Press);
}

void Button::OnPointerClick(const PointerEvent&) {
    if (PressBeganLive())
        Press();
}

void Button::Press() {
    if (!CanInteract())
        return;
    OnPreClick();
    OnClick();
}

void Button::Affect(CanvasState& state) const {
    if (!IsHeld() || !m_squash || !state.forPicture)
        return;
    const Rect rect = Rectangle().LocalRect();
    const float scale = std::max(1 - kSquashDepth / std::max({rect.Width(), rect.Height(), 1.0f}), kSmallestSquash);
    state.toCanvas = glm::scale(glm::translate(state.toCanvas, Vec3(rect.Centre() * (1 - scale), 0)), Vec3(scale));
}
