#pragma once

#include "engine/render/draw_types.h"
#include "engine/scene/component.h"

class Renderer;

/// Makes a model sort among the interface instead of with the world. It covers the renderers that were below it when it
/// was created, and takes effect with its first frame.
class ObjectInUI : public Component {
public:
    int RenderOrder() const { return m_renderOrder; }
    /// Shows with the next `Refresh`.
    void SetRenderOrder(int order) { m_renderOrder = order; }
    /// Call it after changing a material.
    void Refresh();
    /// Puts the model back among the world, as it was before the first `Refresh`.
    void Leave();

private:
    struct Place {
        Ref<Renderer> renderer;
        SortingLayer layer;
        int order;
        std::vector<int> queues; ///< By material slot.
    };

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override { Refresh(); }

    int m_renderOrder = 0;
    std::vector<Ref<Renderer>> m_renderers;
    std::vector<Place> m_worldPlaces;
};
