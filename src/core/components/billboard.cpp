/*
 * Turns objects to face a camera in two ways: Billboard reacts to each camera's draw event, while
 * BillboardUI follows one camera in late update.
 */
#include "core/components/billboard.h"

#include "engine/assets/fields.h"
#include "engine/render/camera.h"

REGISTER_COMPONENT(Billboard);
REGISTER_COMPONENT(BillboardUI);

namespace {

void Face(Object& object, const Camera& camera, bool facePosition) {
    // Forward points away from the viewer in both cases, just as the camera's own does.
    object.SetForward(facePosition ? Math::Normalized(object.Position() - camera.Position())
                                   : camera.Owner().Forward());
}

} // namespace

void Billboard::Describe(Fields& fields) {
    fields.Optional("m_faceCameraPosition", m_faceCameraPosition);
}

void Billboard::OnEnable() {
    Camera::OnBeforeDraw().Add(this, &Billboard::OnBeforeDraw);
}

void Billboard::OnDisable() {
    Camera::OnBeforeDraw().Remove(this, &Billboard::OnBeforeDraw);
}

void Billboard::OnBeforeDraw(const Camera& camera) {
    // A camera that does not show this layer has no need to turn the object.
    if (camera.cullingMask.Contains(Owner().Layer()))
        Face(Owner(), camera, m_faceCameraPosition);
}

void BillboardUI::Describe(Fields& fields) {
    fields.Optional("m_faceCameraPosition", m_faceCameraPosition);
}

void BillboardUI::OnStart() {
    // Looked up once, so a later change of main camera is not followed.
    m_camera = Camera::Main();
}

void BillboardUI::OnLateUpdate() {
    if (m_camera)
        Face(Owner(), *m_camera, m_faceCameraPosition);
}
