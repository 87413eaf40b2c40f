#pragma once

#include "engine/canvas/canvas_element.h"

class Canvas;

/// Everything that stops a finger at this moment. It holds plain pointers, so use it at once and let it go.
class TouchMap {
public:
    struct Area {
        Object* object = nullptr;
        const Canvas* root = nullptr;
        Rect rect; ///< In the object's space.
        CanvasState state;
    };

    TouchMap();

    /// The topmost object under a pixel.
    Object* At(Vec2 pixel) const;
    /// From back to front, at most one for an object.
    const std::vector<Area>& Areas() const { return m_areas; }

    /// The nearest object at or above `hit` that has a `PressHandler` for it.
    static Object* PressTarget(Object* hit);

private:
    std::vector<Area> m_areas;
};
