/*
 * Ties a nested canvas, a particle system and a rotation to the showing and hiding of the view
 * around them. The canvas and the particles are switched off on creation, and the show and hide
 * callbacks then act only where their flags allow.
 */
#include "ui_framework/widgets/view_followers.h"

#include "engine/assets/fields.h"
#include "engine/canvas/canvas.h"

inline namespace QuillLib {

REGISTER_COMPONENT(UIRotate);
REGISTER_COMPONENT(UINestedCanvas);
REGISTER_COMPONENT(UIParticleSystem);

void UINestedCanvas::Describe(Fields& fields) {
    fields.Optional("m_enableCanvasOnShow", m_enableCanvasOnShow);
    fields.Optional("m_disableCanvasOnHide", m_disableCanvasOnHide);
}

void UINestedCanvas::OnShow() {
    if (m_enableCanvasOnShow)
        SetCanvasEnabled(true);
}

void UINestedCanvas::OnHidden() {
    if (m_disableCanvasOnHide)
        SetCanvasEnabled(false);
}

void UINestedCanvas::SetCanvasEnabled(bool enabled) {
    GetComponent<Canvas>()->SetEnabled(enabled);
    // The raycaster is optional and follows the canvas; the canvas itself must be there.
    if (const auto raycaster = GetComponent<GraphicRaycaster>())
        raycaster->SetEnabled(enabled);
}

void UIParticleSystem::Describe(Fields& fields) {
    fields.Optional("m_playOnShow", m_playOnShow);
    fields.Optional("m_stopOnHidden", m_stopOnHidden);
    fields.Optional("m_stopBehavior", m_stopBehavior);
}

void UIParticleSystem::OnShow() {
    if (m_playOnShow)
        GetComponent<ParticleSystem>()->Play();
}

void UIParticleSystem::OnHidden() {
    if (m_stopOnHidden)
        GetComponent<ParticleSystem>()->Stop(m_stopBehavior);
}

} // namespace QuillLib
