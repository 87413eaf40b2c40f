/*
 * Drives the camera from one handler, or from two while it blends between them. A switch only
 * records the target and resets the timer; the late updates then advance the blend, hand over once
 * when it ends, and follow the new handler alone from there. Each pose goes through RefreshCamera,
 * which adds the shake.
 */
#include "core/camera/camera_manager.h"

#include "core/camera/camera_shake.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/render/camera.h"

REGISTER_COMPONENT(QCameraManager);

namespace {

CameraInfo Blend(const CameraInfo& from, const CameraInfo& to, float amount) {
    return {Math::Lerp(from.Position, to.Position, amount), Math::Lerp(from.Rotation, to.Rotation, amount),
            Math::Lerp(from.Fov, to.Fov, amount)};
}

} // namespace

void QCameraManager::Describe(Fields& fields) {
    fields.Required("m_camera", m_camera);
    fields.Optional("m_startCameraHandler", m_startCameraHandler);
}

void QCameraManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    SetStartCameraHandler(m_startCameraHandler);
}

void QCameraManager::SetStartCameraHandler(const Ref<CameraHandler>& handler) {
    m_currentHandler = handler;
    // Late updates need a current handler, so without one the manager is turned off.
    SetEnabled(static_cast<bool>(handler));
    if (!handler)
        return;
    m_targetHandler = handler;
    handler->EnableHandler();
    RefreshCamera(handler->Info());
}

void QCameraManager::SwitchToNewCamera(const Ref<CameraHandler>& cameraHandler, float duration, EasingType easing) {
    if (m_isSwitching) {
        // Read the pose before anything moves on. The old target then becomes the source of the
        // new blend, which has to happen before m_targetHandler is overwritten below.
        m_interruptCameraInfo = GetCurrentCameraInfo();
        HandOverToTarget();
    }
    m_targetHandler = cameraHandler;
    m_isSwitching = true;
    cameraHandler->EnableHandler();
    m_currentSwitchTimer = 0;
    m_currentSwitchDuration = duration;
    m_easing = easing;
}

CameraInfo QCameraManager::GetCurrentCameraInfo() const {
    return {m_camera->Position(), m_camera->Owner().Rotation(), m_camera->fieldOfView};
}

void QCameraManager::RefreshCamera(const CameraInfo& cameraInfo) {
    const Ref<CameraShake> shake = QuillLibCoreShortcuts::Get<CameraShake>();
    // Multiplied on the right, the shake turns the camera about its own axes and not the world's.
    m_camera->Owner().SetPositionAndRotation(cameraInfo.Position, shake ? cameraInfo.Rotation * shake->ShakeRotation()
                                                                        : cameraInfo.Rotation);
    m_camera->fieldOfView = cameraInfo.Fov;
}

void QCameraManager::OnLateUpdate() {
    // A scripted scene may destroy its handler while the camera is still leaving it. The blend then ends early.
    if (m_currentSwitchDuration > m_currentSwitchTimer && m_currentHandler)
        return RefreshCamera(AdvanceBlend());
    if (std::exchange(m_isSwitching, false)) {
        // After an early end the timer is still short of the duration, say 0.5 of 2 seconds. Left
        // so, the blend would resume in the next frame, as there is a current handler again.
        m_currentSwitchTimer = m_currentSwitchDuration;
        // Otherwise the next blend would start from this old pose.
        m_interruptCameraInfo.reset();
        HandOverToTarget();
    }
    m_currentHandler->UpdateHandler();
    RefreshCamera(m_currentHandler->Info());
}

CameraInfo QCameraManager::AdvanceBlend() {
    m_currentSwitchTimer += Time::UnscaledDelta();
    // Both handlers keep moving during the blend, so neither end of it is a frozen pose.
    m_currentHandler->UpdateHandler();
    m_targetHandler->UpdateHandler();
    const float amount = Easing::Ease(m_easing, m_currentSwitchTimer / m_currentSwitchDuration);
    const CameraInfo pose = Blend(m_currentHandler->Info(), m_targetHandler->Info(), amount);
    // The amount applies twice. Halfway, at 0.5, the result is half the interrupted pose and a
    // quarter of each handler's; at 0 it is just where the camera was, and at 1 just the target.
    return m_interruptCameraInfo ? Blend(*m_interruptCameraInfo, pose, amount) : pose;
}

void QCameraManager::HandOverToTarget() {
    // The old handler may have been destroyed during the blend.
    if (m_currentHandler)
        m_currentHandler->DisableHandler();
    m_currentHandler = m_targetHandler;
}
