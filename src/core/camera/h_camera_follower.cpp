/*
 * Works out the pose of the camera that follows the player. Each update either glides or snaps to
 * the object plus an offset, then sets the field of view, which eases only during a game over. The
 * force flag lasts for a single update.
 */
#include "core/camera/h_camera_follower.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/platform/screen.h"

REGISTER_COMPONENT(HCameraFollower);

namespace {

constexpr float kOffsetSmoothSeconds = 0.2f;
constexpr float kGameOverZoomSeconds = 2;

} // namespace

void HCameraFollower::Describe(Fields& fields) {
    CameraHandler::Describe(fields);
    fields.Optional("m_smoothTime", m_smoothTime);
    fields.Optional("m_rotationSpeed", m_rotationSpeed);
    fields.Optional("m_gameOverFov", m_gameOverFov);
    fields.Optional("m_designAspect", m_designAspect);
}

void HCameraFollower::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void HCameraFollower::EnableHandler() {
    CameraHandler::EnableHandler();
    m_velocity = Vec3(0);
}

void HCameraFollower::UpdateHandler() {
    if (m_forceUpdate)
        Snap();
    else
        Follow();
    Zoom();
    // Cleared last, since Zoom reads it too.
    m_forceUpdate = false;
}

void HCameraFollower::Follow() {
    const float delta = Time::Delta();
    // The offset is eased on its own, with its own velocity, and the position then chases the
    // object plus that eased offset.
    m_offset = Math::SmoothDamp(m_offset, m_targetOffset, m_offsetVelocity, kOffsetSmoothSeconds, delta);
    m_info.Position = Math::SmoothDamp(m_info.Position, Position() + m_offset, m_velocity, m_smoothTime, delta);
    TurnTowardOwner(m_rotationSpeed);
}

void HCameraFollower::Snap() {
    m_offset = m_targetOffset;
    m_info.Position = Position() + m_offset;
    m_info.Rotation = Owner().Rotation();
    // Speed left from before the jump would carry the camera past its new place.
    m_velocity = m_offsetVelocity = Vec3(0);
}

void HCameraFollower::Zoom() {
    const bool gameOver = Shortcuts::GameStateManager().State() == EGameState::GAMEOVER;
    const float fov = FitToScreen(gameOver ? m_gameOverFov : m_baseFov);
    if (gameOver && !m_forceUpdate) {
        // On real time, because the player's death plays in slow motion.
        m_info.Fov = Math::SmoothDamp(m_info.Fov, fov, m_fovVelocity, kGameOverZoomSeconds, Time::UnscaledDelta());
    } else {
        // Set at once, so that an overridden field of view or a new screen shape shows in the same
        // frame.
        m_info.Fov = fov;
        m_fovVelocity = 0;
    }
}

// Widens the vertical angle on a screen narrower than the design, to keep the horizontal view.
// With a design aspect of 0.5625, a 1080 by 2340 screen gives a widening of about 1.22, and 60
// degrees become about 70.
float HCameraFollower::FitToScreen(float fov) const {
    const Vec2 screen = Screen::Size();
    const float widening = m_designAspect * screen.y / screen.x;
    // A design aspect of 0 turns the fitting off. Written as a negation, the test also catches
    // NaN, which 0 / 0 gives on a screen without width.
    if (!(widening > 1))
        return fov;
    return 2 * std::atan(std::tan(fov / 2 * Math::kDegToRad) * widening) * Math::kRadToDeg;
}
