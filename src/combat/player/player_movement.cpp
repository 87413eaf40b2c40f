#include "combat/player/player_movement.h"

#include "combat/player/player_controller.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"

// After the controllers, so that a frame's steering moves the character in that same frame.
REGISTER_COMPONENT(PlayerMovement, 10);

namespace {

constexpr float kAcceleration = 6.66f; ///< Top speeds a second.
constexpr float kBraking = 10;
constexpr float kArrivalDistance = 0.1f;
constexpr float kLeastProgress = 0.05f;
constexpr float kApproachDistance = 0.5f; ///< The last stretch of a walk is taken at half speed.
constexpr float kAnimatedRunSpeed = 6;    ///< Where the animator's "Speed" is 1.
constexpr float kStrafeSmoothSeconds = 0.05f;
constexpr float kSnapHeight = 0.6f;

} // namespace

void PlayerMovement::Describe(Fields& fields) {
    fields.Required("m_characterVisual", m_characterVisual);
    fields.Required("m_characterRenderer", m_characterRenderer);
}

void PlayerMovement::OnCreate() {
    m_animator = m_characterVisual->GetComponentInChildren<Animator>();
    m_controller = GetComponent<CharacterMover>();
    m_baseController = GetComponent<IPlayerController>();
}

void PlayerMovement::Move(Vec2 input) {
    m_lastInput = input;
    m_inputReceived = true;
}

void PlayerMovement::MoveTo(Vec3 targetPosition, std::function<void()> onEnd, float patience) {
    m_onTargetReached = std::move(onEnd);
    m_patience = patience;
    m_secondsHeld = 0;
    m_closestDistance = Math::kInfinity;
    m_isMovingAutomatically = true;
    m_targetPosition = targetPosition;
}

void PlayerMovement::EndMoveTo() {
    m_isMovingAutomatically = false;
    if (const auto onEnd = std::exchange(m_onTargetReached, nullptr))
        onEnd();
}

void PlayerMovement::SetColliderEnabled(bool colliderEnabled) {
    m_controller->SetEnabled(colliderEnabled);
}

void PlayerMovement::SetFreezePercentage(FreezeShare freezePercentage) {
    if (!m_baseController->IsInVehicle())
        m_freezePercentage = freezePercentage;
}

void PlayerMovement::ApplyFreeze(float deltaTime) {
    m_speed *= FreezeMultiplier();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const float look = m_freezePercentage / FreezeShare(parameters.FrozenZombieExplosionFreezePercentagePlayer);
    m_freezePercentage =
        m_baseController->IsInVehicle() ? 0 : m_freezePercentage - deltaTime / parameters.PlayerUnfreezeMaxDuration;

    static const ShaderProperty kFreezePercent("_FreezePercent");
    m_characterRenderer->Values().SetFloat(kFreezePercent, m_freezePercentage > 0 ? look : 0);
}

void PlayerMovement::OnUpdate() {
    const float deltaTime = Time::Delta();
    if (m_baseController->HasPreventMove() || !m_controller->IsEnabled())
        return Halt(deltaTime);

    if (m_controller->IsGrounded() && m_velocity.y < 0)
        m_velocity.y = 0;
    RampSpeed(deltaTime);
    const Vec2 direction = StepDirection(deltaTime);
    ApplyFreeze(deltaTime);

    const Vec3 strafe = Math::Euler(0, -m_characterVisual->EulerAngles().y, 0) * m_velocity;
    m_velocity = {direction.x * m_speed, m_velocity.y + Physics::Gravity().y * deltaTime, direction.y * m_speed};
    m_controller->Move(m_velocity * deltaTime);
    Animate(glm::length(direction * m_speed), strafe, deltaTime);

    if (Position().y > kSnapHeight)
        SnapToGround();
}

void PlayerMovement::Halt(float deltaTime) {
    m_velocity = Vec3(0);
    m_speed = 0;
    m_lastInput = Vec2(0);
    Animate(0, Vec3(0), deltaTime);
}

void PlayerMovement::RampSpeed(float deltaTime) {
    const bool driven = std::exchange(m_inputReceived, false) || m_isMovingAutomatically;
    m_speed =
        Math::MoveTowards(m_speed, driven ? MaxSpeed : 0, MaxSpeed * (driven ? kAcceleration : kBraking) * deltaTime);
}

Vec2 PlayerMovement::StepDirection(float deltaTime) {
    if (!m_isMovingAutomatically)
        return m_lastInput;

    const Vec2 offset(m_targetPosition.x - Position().x, m_targetPosition.z - Position().z);
    const float distance = glm::length(offset);
    if (distance < kArrivalDistance || IsHeldUp(distance, deltaTime)) {
        EndMoveTo();
        return m_lastInput;
    }
    const float strength = distance < kApproachDistance ? 0.5f : 1;
    // A fast walker in a long frame would step over the target, and back, for ever.
    const float stride = std::max(distance, m_speed * deltaTime * strength);
    return offset / stride * strength;
}

bool PlayerMovement::IsHeldUp(float distance, float deltaTime) {
    if (distance < m_closestDistance - kLeastProgress) {
        m_closestDistance = distance;
        m_secondsHeld = 0;
    }
    m_secondsHeld += deltaTime;
    return m_secondsHeld > m_patience;
}

void PlayerMovement::Animate(float groundSpeed, Vec3 strafe, float deltaTime) {
    const float speed = groundSpeed / kAnimatedRunSpeed;
    m_animator->SetFloat("Speed", speed);
    m_animator->SetFloat("SpeedMult", DefaultSpeed > 0 ? std::max(groundSpeed / DefaultSpeed, 1.0f) : 1);
    // The thumb can reverse in one frame; the legs must not.
    m_animator->SetFloat("StrafeX", strafe.x, kStrafeSmoothSeconds, deltaTime);
    m_animator->SetFloat("StrafeY", strafe.z, kStrafeSmoothSeconds, deltaTime);

    if (!m_baseController->IsInVehicle())
        return;
    if (const Ref<PlayerController> player = m_baseController.As<PlayerController>(); player && player->TankAnimator())
        player->TankAnimator()->SetFloat("Speed", speed);
}

void PlayerMovement::SnapToGround() {
    m_controller->SetEnabled(false);
    Owner().SetPosition(Math::Flat(Position()));
    m_baseController->OnSnapToGround();
    m_controller->SetEnabled(true);
}
