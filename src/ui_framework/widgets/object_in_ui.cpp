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
    for (const Ref<Renderer>& renderer : m_renderers) {
        // An effect that has been given its own place in the interface keeps it.
        if (!renderer || (renderer.As<ParticleSystem>() && renderer->sortingLayer == SortingLayer::Ui))
            continue;
        for (int slot = 0; slot < renderer->MaterialCount(); ++slot)
            renderer->OwnMaterial(slot)->SetQueue(kTransparentQueue);
        renderer->sortingLayer = SortingLayer::Ui;
        renderer->sortingOrder = m_renderOrder;
    }
}
