#pragma once

#include "engine/scene/component.h"

#include <optional>

class CanvasPainter;
class RectTransform;

/// What an object of a canvas inherits from its ancestors. Everything is in the space of the root canvas.
struct CanvasState {
    Mat4 toCanvas{1};
    float alpha = 1;
    bool interactable = true;
    bool blocksTouches = true;
    /// Whether pictures stop a finger, too, and not only what answers one. Over the floor a finger goes past them.
    bool picturesBlockTouches = true;
    std::optional<Rect> clip;
    bool forPicture = false; ///< Whether the walk draws, as opposed to looking for what is touched.

    /// The upright rectangle around one in the object's own space.
    Rect BoundsOf(const Rect& local) const;
    bool IsClippedAway(const Rect& local) const;
};

/// A component that takes part in a canvas's walk over its objects, for drawing and for touches.
class CanvasElement : public Component {
public:
    /// The object's rectangle. One that fills the parent is added if there is none.
    RectTransform& Rectangle() const;

    /// Changes the state for its own object and all below it.
    virtual void Affect(CanvasState&) const {}
    virtual void Paint(CanvasPainter&, const CanvasState&) const {}
    /// The part of its object that stops a finger, if any does.
    virtual std::optional<Rect> TouchArea(const CanvasState&) const { return {}; }

protected:
    void OnCreate() override;

private:
    mutable Ref<RectTransform> m_rectangle;
};
