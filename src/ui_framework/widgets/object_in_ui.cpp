#include "ui_framework/widgets/object_in_ui.h"

#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"

REGISTER_COMPONENT(ObjectInUI);

namespace {

constexpr int kTransparentQueue = 3000;

} // namespace

void ObjectInUI::Describe(Fields& fields) {
    fields.Optional("m_renderOrder", m_renderOrder);
}

void ObjectInUI::OnCreate() {
    m_renderers = GetComponentsInChildren<Renderer>(Inactive::Include);
}

void ObjectInUI::Refresh() {
    if (m_renderers.empty())
        m_renderers = GetComponentsInChildren<Renderer>(Inactive::Include);
    const bool isFirst = m_worldPlaces.empty();
    for (const Ref<Renderer>& renderer : m_renderers) {
        // An effect that has been given its own place in the interface keeps it.
        if (!renderer || (renderer.As<ParticleSystem>() && renderer->sortingLayer == SortingLayer::Ui))
            continue;
        Place place{renderer, renderer->sortingLayer, renderer->sortingOrder, {}};
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot) {
            place.queues.push_back(renderer->OwnMaterial(slot)->Queue());
            renderer->OwnMaterial(slot)->SetQueue(kTransparentQueue);
        }
        if (isFirst)
            m_worldPlaces.push_back(std::move(place));
        renderer->sortingLayer = SortingLayer::Ui;
        renderer->sortingOrder = m_renderOrder;
    }
}

void ObjectInUI::Leave() {
    for (const Place& place : std::exchange(m_worldPlaces, {})) {
        if (!place.renderer)
            continue;
        place.renderer->sortingLayer = place.layer;
        place.renderer->sortingOrder = place.order;
        for (int slot = 0; slot < static_cast<int>(place.queues.size()); ++slot)
            place.renderer->OwnMaterial(slot)->SetQueue(place.queues[slot]);
    }
}
