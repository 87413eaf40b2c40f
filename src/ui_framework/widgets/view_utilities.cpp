/*
 * Three separate helpers for views, which share no state. One narrows the main camera's culling
 * mask while a view covers the world, one matches an image to whether its object has active
 * children, and one deals a random three of its children.
 */
#include "ui_framework/widgets/view_utilities.h"

#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/math/random.h"
#include "engine/render/camera.h"

REGISTER_COMPONENT(HideGame);
REGISTER_COMPONENT(HideImageIfEmpty);
REGISTER_COMPONENT(ChildOrderRandomizer);

void HideGame::Describe(Fields& fields) {
    fields.Optional("m_layerMask", m_layerMask);
    fields.Optional("m_onShowInsteadOfFullyShown", m_onShowInsteadOfFullyShown);
}

void HideGame::OnShow() {
    if (m_onShowInsteadOfFullyShown)
        Mask();
}

void HideGame::OnFullyShown() {
    if (!m_onShowInsteadOfFullyShown)
        Mask();
}

void HideGame::OnHiding() {
    // Taking the camera out of the member makes a second call do nothing, and a view that hides
    // before it has masked changes nothing.
    if (const Ref<Camera> camera = std::exchange(m_camera, nullptr))
        camera->cullingMask = m_originalMask;
}

void HideGame::Mask() {
    m_camera = Camera::Main();
    if (m_camera)
        m_originalMask = std::exchange(m_camera->cullingMask, m_layerMask);
}

void HideImageIfEmpty::Describe(Fields& fields) {
    fields.Required("m_imageToHide", m_imageToHide);
}

void HideImageIfEmpty::VisibleUpdate() {
    m_imageToHide->SetEnabled(std::ranges::any_of(Owner().ChildSpan(), &Object::IsActiveSelf));
}

void ChildOrderRandomizer::RandomizePowerups() {
    constexpr int kKept = 3;
    std::vector<Ref<Object>> choices = Owner().Children();
    const int count = static_cast<int>(choices.size());
    for (const Ref<Object>& choice : choices)
        choice->SetActive(false);
    for (int i = 0; i < count; ++i)
        std::swap(choices[i], choices[Random::Range(i, count)]);
    // Each choice goes behind the ones before it, so the siblings end up in shuffled order.
    for (const Ref<Object>& choice : choices)
        choice->SetSiblingIndex(count);
    // Needs at least four children: with three, the loop does not run and all of them stay
    // inactive.
    for (int i = 0; count > kKept && i < kKept; ++i)
        choices[i]->SetActive(true);
}

void ChildOrderRandomizer::Describe(Fields& fields) {
    fields.Operation("RandomizePowerups", this, &ChildOrderRandomizer::RandomizePowerups);
}
