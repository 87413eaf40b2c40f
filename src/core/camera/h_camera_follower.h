#pragma once

#include "core/camera/camera_handler.h"

/// The handler that rides on the player. It trails its object smoothly, and slowly zooms in on a game over.
class HCameraFollower : public CameraHandler {
public:
    /// A shift of the view that the camera glides to.
    Vec3 TargetOffset() const { return m_targetOffset; }
    void SetTargetOffset(Vec3 offset) { m_targetOffset = offset; }
    /// Makes the next update snap, as after a teleport.
    bool ForceUpdate() const { return m_forceUpdate; }
    void SetForceUpdate(bool force) { m_forceUpdate = force; }

    float GetFOV() const { return m_baseFov; }
    void SetOverrideFOV(float fov) { m_baseFov = fov; }

    void EnableHandler() override;
    void UpdateHandler() override;
    void DisableHandler() override {}

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void Follow();
    void Snap();
    void Zoom();
    float FitToScreen(float fov) const;

    float m_smoothTime = 10; ///< Scaled seconds.
    float m_rotationSpeed = 60;
    float m_gameOverFov = 40;
    float m_designAspect = 0; ///< Width over height. A narrower screen sees as wide as this one, and so further ahead.

    Vec3 m_offset;
    Vec3 m_targetOffset;
    bool m_forceUpdate = false;
    Vec3 m_velocity;
    Vec3 m_offsetVelocity;
    float m_fovVelocity = 0;
};
