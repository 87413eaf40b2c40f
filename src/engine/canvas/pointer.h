#pragma once

#include "engine/math/math.h"

/// One finger's dealings with a canvas. Positions are screen pixels.
struct PointerEvent {
    int finger = 0;
    Vec2 position{0};
    Vec2 pressPosition{0};
    Vec2 delta{0}; ///< Since the previous frame.
};

/// Mixed into a component that answers taps. A finger goes to the nearest object with an enabled handler, from the
/// topmost thing under it upward. The rectangle of that object stops fingers even where nothing is drawn.
class PressHandler {
public:
    /// A handler that declines is passed over.
    virtual bool TakesPresses() const { return true; }
    virtual void OnPointerDown(const PointerEvent&) {}
    /// Follows every press: when the finger lifts, is cancelled, or begins to drag something else.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// The finger lifted over the object on which it came down.
    virtual void OnPointerClick(const PointerEvent&) {}

protected:
    ~PressHandler() = default;
};

/// Mixed into a component that follows a moving finger; it is found like a `PressHandler`. It has to do with one finger
/// at a time: another that drags the same object takes over, and hands back when it lifts.
class DragHandler {
public:
    /// Asked with the way from where the finger came down, until a handler takes the drag. One that declines leaves it
    /// to those further up, as a row inside a column does.
    virtual bool WantsDrag(Vec2 /*travelled*/) const { return true; }
    /// A finger came down that may yet drag.
    virtual void OnDragPossible(const PointerEvent&) {}
    virtual void OnDragBegin(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
    virtual void OnWheel(float /*notches*/) {}

protected:
    ~DragHandler() = default;
};
