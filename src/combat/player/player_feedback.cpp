#include "combat/player/player_feedback.h"

#include "combat/player/player_controller.h"
#include "core/camera/camera_shake.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "core/time/behaviour_ext.h"
#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/particles/particle_system.h"

REGISTER_COMPONENT(PlayerFeedback);

namespace {

constexpr float kStepsPerCycle = 2;
constexpr float kAudibleSpeed = 0.25f; ///< Of the animator's "Speed".
constexpr float kStepVolumeInFight = 0.45f;
constexpr float kHurtTrauma = 0.8f;
constexpr float kRingFlashSeconds = 0.6f;
constexpr float kRingScaleSeconds = 0.25f;
constexpr float kCryDelay = 0.18f; ///< Real seconds from the fatal blow, which is heard first.

} // namespace

void PlayerFeedback::Describe(Fields& fields) {
    fields.Required("m_ring", m_ring);
    fields.Required("m_hurtColor", m_hurtColor);
    fields.Required("m_stepFX", m_stepFX);
    fields.Required("m_deathFX", m_deathFX);
    fields.Required("m_hurtShakeProfile", m_hurtShakeProfile);
    fields.Optional("m_stepSound", m_stepSound);
    fields.Optional("m_deathSound", m_deathSound);
    fields.Optional("m_equipSound", m_equipSound);
}

void PlayerFeedback::OnCreate() {
    m_ringColor = m_ring->GetColor();
    m_player = GetComponent<PlayerController>();
    m_player->OnDamageTaken.Add(this, &PlayerFeedback::OnHurt);
    m_player->OnDeath.Add(this, &PlayerFeedback::OnDeath);
    m_player->OnSwitchWeapon.Add(this, [this] { Audio::Play(m_equipSound); });
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::VICTORY, {this, &PlayerFeedback::OnVictory});
}

void PlayerFeedback::OnLateUpdate() {
    Step();
    FitRing();
}

void PlayerFeedback::Step() {
    // Timed by the run clip, so that the sound stays with the feet at any pace.
    const Animator& animator = *m_player->Animator();
    const int step = Math::FloorToInt(animator.CurrentState().normalizedTime * kStepsPerCycle);
    if (std::exchange(m_lastStep, step) == step || animator.GetFloat("Speed") < kAudibleSpeed ||
        m_player->IsInVehicle())
        return;
    const bool isFighting = Shortcuts::GameStateManager().State() == EGameState::INGAME;
    Audio::Play(m_stepSound, isFighting ? kStepVolumeInFight : 1);
    m_stepFX->Play();
}

void PlayerFeedback::FitRing() {
    // On a journey, it would wait for him in the new world.
    const bool isOnFoot = !m_player->IsInVehicle() && !LobbyFloor::IsPlayerAway();
    const bool show = isOnFoot && !m_player->IsDead();
    if (std::exchange(m_isRingShown, show) == show)
        return;
    Tween::KillAll(m_ring->Owner());
    Tween::Scale(m_ring->Owner(), show ? 1 : 0, kRingScaleSeconds).Ease(show ? Ease::OutBack : Ease::InBack).Unscaled();
}

void PlayerFeedback::OnHurt() {
    m_hurtShakeProfile->AddTrauma(kHurtTrauma);
    m_ringFlash.Kill();
    m_ringFlash = Tween::Value(this, 0, 1, kRingFlashSeconds, [this](float faded) {
                      m_ring->SetColor(Math::Lerp(m_hurtColor, m_ringColor, faded));
                  }).Ease(Ease::InCubic);
}

void PlayerFeedback::OnDeath() {
    BehaviourExt::InvokeAfterRealtime(this, kCryDelay, [this] { Audio::Play(m_deathSound); });
    m_deathFX->Play();
}

void PlayerFeedback::OnVictory() {
    if (!m_player->IsDead() && !m_player->IsInVehicle())
        m_player->Animator()->SetTrigger("Victory");
}
