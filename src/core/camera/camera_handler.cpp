/*
 * Holds the pose that a handler wants for the camera, and a follower that eases this pose toward
 * its own object. Enabling copies the object's pose, and each update moves on from the last one,
 * so EnableHandler has to come before the first UpdateHandler.
 */
#include "core/camera/camera_handler.h"

#include "engine/assets/fields.h"
#include "engine/base/time.h"

REGISTER_COMPONENT(CameraFollower);

void CameraHandler::EnableHandler() {
    m_info = {Position(), Owner().Rotation(), m_baseFov};
}

void CameraInfo::Describe(Fields& fields) {
    fields.Required("Position", Position);
    fields.Required("Rotation", Rotation);
    fields.Required("Fov", Fov);
}

void CameraHandler::Describe(Fields& fields) {
    fields.Optional("m_baseFov", m_baseFov);
}

void CameraHandler::TurnTowardOwner(float rotationSpeed) {
    constexpr float kTurnDamping = 0.9f;
    // At 60 frames a second and a speed of 60 the share is 1/60 * 0.9 * 60, so each frame closes
    // 90% of the angle left.
    m_info.Rotation = Math::Slerp(m_info.Rotation, Owner().Rotation(), Time::Delta() * kTurnDamping * rotationSpeed);
}

void CameraFollower::EnableHandler() {
    CameraHandler::EnableHandler();
    m_velocity = Vec3(0);
}

void CameraFollower::UpdateHandler() {
    const float delta = Time::Delta();
    // The smooth time counts frames, and delta turns it into seconds: 10 frames at 60 a second are
    // about 0.17.
    m_info.Position = Math::SmoothDamp(m_info.Position, Position(), m_velocity, m_smoothTime * delta, delta);
    TurnTowardOwner(m_rotationSpeed);
    m_info.Fov = m_baseFov;
}

void CameraFollower::Describe(Fields& fields) {
    CameraHandler::Describe(fields);
    fields.Optional("m_smoothTime", m_smoothTime);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
}
