/*
 * Answers questions about a touch by its index in the current touch list. Each one looks the touch
 * up afresh, and an index outside the list gives no touch, which reads as false or as a zero
 * position.
 */
#include "core/input/input_helper.h"

#include "engine/canvas/canvas_queries.h"
#include "engine/platform/input.h"

namespace {

const Touch* TouchAt(int index) {
    const std::span<const Touch> touches = Input::Touches();
    return index >= 0 && index < std::ssize(touches) ? &touches[index] : nullptr;
}

bool IsInPhase(int index, TouchPhase phase) {
    const Touch* touch = TouchAt(index);
    return touch && touch->phase == phase;
}

} // namespace

bool InputHelper::IsTouchDown(int touchIndex) {
    return IsInPhase(touchIndex, TouchPhase::Began);
}

bool InputHelper::IsTouchDownNoUI(int touchIndex) {
    return IsTouchDown(touchIndex) && IsTouchNoUI(touchIndex);
}

bool InputHelper::IsTouchUp(int touchIndex) {
    return IsInPhase(touchIndex, TouchPhase::Ended);
}

bool InputHelper::IsTouch(int touchIndex) {
    const Touch* touch = TouchAt(touchIndex);
    return touch && !touch->IsOver();
}

bool InputHelper::IsTouchNoUI(int touchIndex) {
    // `IsTouch` has to come first: it is false without a touch, so the pointer is dereferenced
    // only when there is one.
    return IsTouch(touchIndex) && !Canvases::IsFingerOverUi(TouchAt(touchIndex)->finger);
}

Vec2 InputHelper::GetTouchPosition(int touchIndex) {
    const Touch* touch = TouchAt(touchIndex);
    return touch ? touch->position : Vec2(0);
}
