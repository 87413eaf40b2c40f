/*
 * Gives the camera found in OnCreate a depth texture on enabling, and releases it on disabling if
 * camera and texture are still there.
 */
#include "core/components/depth_texture.h"

#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "engine/render/texture.h"

REGISTER_COMPONENT(DepthTexture);

void DepthTexture::OnCreate() {
    m_camera = GetComponent<Camera>();
}

void DepthTexture::OnEnable() {
    m_camera->depthTexture = Texture::Create({1, 1}, {}, this);
}

void DepthTexture::OnDisable() {
    if (m_camera && m_camera->depthTexture)
        m_camera->depthTexture->Release();
}
