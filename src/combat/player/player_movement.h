#pragma once

#include "combat/freeze_share.h"
#include "engine/scene/component.h"

class Animator;
class CharacterMover;
class IPlayerController;
class Renderer;

/// The legs of the player and of every bot. It follows a steering input or walks to a point by itself, gathers and
/// loses speed over a few frames, and tells the model's animator how it moves.
class PlayerMovement : public Component {
public:
    float MaxSpeed = 0;
    /// The speed that the run clips were made for; above it they play faster.
    float DefaultSpeed = 0;

    /// Steers for one frame. `input` is world x and z, of length 0 to 1.
    void Move(Vec2 input);
    /// Walks there in a straight line, whatever the steering says. Held up for longer than `patience` seconds, the walk
    /// ends where it is.
    void MoveTo(Vec3 targetPosition, std::function<void()> onEnd = nullptr, float patience = Math::kInfinity);
    /// Ends the walk where it is, as if it had arrived.
    void EndMoveTo();
    /// Ends the walk without its callback.
    void CancelMoveTo() { m_isMovingAutomatically = false; }

    float Speed() const { return m_speed; }
    /// Takes that share of the top speed off the current one.
    void SlowDown(float maxSpeedPercentage) { m_speed -= MaxSpeed * maxSpeedPercentage; }
    void SetColliderEnabled(bool colliderEnabled);

    float FreezePercentage() const { return m_freezePercentage; }
    /// It melts by itself.
    void SetFreezePercentage(FreezeShare freezePercentage);
    void ApplyFreeze(float deltaTime);

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    void Halt(float deltaTime);
    void RampSpeed(float deltaTime);
    Vec2 StepDirection(float deltaTime);
    bool IsHeldUp(float distance, float deltaTime);
    void Animate(float groundSpeed, Vec3 strafe, float deltaTime);
    void SnapToGround();
    float FreezeMultiplier() const { return 1 - m_freezePercentage; }

    Ref<Object> m_characterVisual;
    Ref<Renderer> m_characterRenderer;

    Ref<CharacterMover> m_controller;
    Ref<IPlayerController> m_baseController;
    Ref<Animator> m_animator;

    Vec3 m_velocity;
    Vec2 m_lastInput;
    float m_speed = 0;
    bool m_inputReceived = false;

    bool m_isMovingAutomatically = false;
    Vec3 m_targetPosition;
    std::function<void()> m_onTargetReached;
    float m_patience = 0;
    float m_secondsHeld = 0;
    float m_closestDistance = 0; ///< That this walk has come to its target.

    FreezeShare m_freezePercentage;
};
