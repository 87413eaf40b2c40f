#pragma once

#include "engine/scene/component.h"

class Camera;

inline namespace QuillLib {

/// Turns its object to each camera that is about to draw it.
class Billboard : public Component {
private:
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnBeforeDraw(const Camera& camera);

    bool m_faceCameraPosition = false; ///< Otherwise it lies parallel to the screen.
};

/// Turns its object to the main camera after every frame, drawn or not, so that fingers meet it where it is seen.
class BillboardUI : public Component {
private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnLateUpdate() override;

    bool m_faceCameraPosition = false; ///< Otherwise it lies parallel to the screen.
    Ref<Camera> m_camera;
};

} // namespace QuillLib
