#pragma once

#include "core/camera/camera_handler.h"
#include "core/util/easing.h"

#include <optional>

class Camera;

inline namespace QuillLib {

/// Owns the game's camera: after every frame it puts it where the current handler says, blends from one handler to the
/// next, and adds the shake. Without a handler it leaves the camera alone.
class QCameraManager : public Component {
public:
    /// Cuts to `handler`.
    void SetStartCameraHandler(const Ref<CameraHandler>& handler);
    /// Blends over `duration` real seconds. During another blend, it starts from where the camera is.
    void SwitchToNewCamera(const Ref<CameraHandler>& cameraHandler, float duration,
                           EasingType easing = EasingType::LINEAR);

    /// The camera's actual pose, shake included.
    CameraInfo GetCurrentCameraInfo() const;
    void RefreshCamera(const CameraInfo& cameraInfo);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnLateUpdate() override;

    CameraInfo AdvanceBlend();
    void HandOverToTarget();

    Ref<Camera> m_camera;
    Ref<CameraHandler> m_startCameraHandler;

    Ref<CameraHandler> m_currentHandler;
    Ref<CameraHandler> m_targetHandler;
    std::optional<CameraInfo> m_interruptCameraInfo; ///< Where the camera was when a blend was cut short.
    float m_currentSwitchDuration = 0;
    float m_currentSwitchTimer = 0;
    bool m_isSwitching = false;
    EasingType m_easing = EasingType::LINEAR;
};

} // namespace QuillLib
