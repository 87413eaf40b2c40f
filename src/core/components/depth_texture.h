#pragma once

#include "engine/scene/component.h"

class Camera;

inline namespace QuillLib {

/// While enabled, has the camera on its object keep a depth texture for shaders such as soft particles and water.
class DepthTexture : public Component {
private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    Ref<Camera> m_camera;
};

} // namespace QuillLib
