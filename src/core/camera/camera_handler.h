#pragma once

#include "engine/scene/component.h"

inline namespace QuillLib {

/// A pose of the camera.
struct CameraInfo {
    Vec3 Position;
    Quat Rotation;
    float Fov = 60; ///< Vertical, in degrees.

    void Describe(Fields& fields);
};

/// Something in the scene that says where the camera should be. The camera manager asks the one in charge after every
/// frame.
class CameraHandler : public Component {
public:
    const CameraInfo& Info() const { return m_info; }
    float BaseFov() const { return m_baseFov; }
    void SetBaseFov(float degrees) { m_baseFov = degrees; }

    /// Starts from this object's own pose.
    virtual void EnableHandler();
    virtual void UpdateHandler() = 0;
    virtual void DisableHandler() = 0;

protected:
    void Describe(Fields& fields) override;
    /// Eases the wanted rotation toward this object's own.
    void TurnTowardOwner(float rotationSpeed);

    float m_baseFov = 60;
    CameraInfo m_info;
};

/// Keeps the camera on its own object, a little behind.
class CameraFollower : public CameraHandler {
public:
    void EnableHandler() override;
    void UpdateHandler() override;
    void DisableHandler() override {}

private:
    void Describe(Fields& fields) override;

    float m_smoothTime = 10; ///< In frames.
    float m_rotationSpeed = 60;
    Vec3 m_velocity;
};

} // namespace QuillLib
