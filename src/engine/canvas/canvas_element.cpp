/*
 * Maps an object's rectangle into the root canvas's space to test it against the clip, and finds
 * each element's RectTransform once, at creation or first use.
 */
#include "engine/canvas/canvas_element.h"

#include "engine/canvas/rect_transform.h"

Rect CanvasState::BoundsOf(const Rect& local) const {
    const Vec2 centre = toCanvas * Vec4(local.Centre(), 0, 1);
    // Adds what both sides contribute to each axis: a 4 by 2 rectangle turned by 90 degrees
    // reaches 1 across and 2 up.
    const Vec2 reach =
        (glm::abs(Vec2(toCanvas[0]) * local.Width()) + glm::abs(Vec2(toCanvas[1]) * local.Height())) / 2.f;
    return {centre - reach, centre + reach};
}

bool CanvasState::IsClippedAway(const Rect& local) const {
    if (!clip)
        return false;
    const Rect bounds = BoundsOf(local);
    return glm::any(glm::greaterThan(glm::max(bounds.min, clip->min), glm::min(bounds.max, clip->max)));
}

RectTransform& CanvasElement::Rectangle() const {
    if (!m_rectangle)
        m_rectangle = RectTransform::Of(Owner());
    return *m_rectangle;
}

void CanvasElement::OnCreate() {
    Rectangle();
}
