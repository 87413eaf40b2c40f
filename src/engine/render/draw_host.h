#pragma once

#include "engine/render/draw_types.h"

class Camera;
class DrawContext;
class Object;

/// Something that draws a whole tree of objects in an order of its own: a root canvas. Between `Rendering::AddHost`
/// and `RemoveHost`, the renderers at and below its object are left to it (see `DrawContext::DrawRenderer`).
class DrawHost {
public:
    struct Placement {
        bool visible = true;
        bool overlay = false;         ///< Drawn after all cameras and the bloom, by `order` alone.
        const Camera* only = nullptr; ///< Null for every camera that sees the object's layer.
        SortingLayer layer = SortingLayer::Default;
        int order = 0;
    };

    virtual Placement HostPlacement() const = 0;
    virtual void DrawHosted(DrawContext& context) = 0;

protected:
    ~DrawHost() = default;
};
