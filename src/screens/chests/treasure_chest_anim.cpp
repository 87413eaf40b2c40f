#include "screens/chests/treasure_chest_anim.h"

#include "engine/animation/animator.h"
#include "engine/assets/fields.h"
#include "engine/particles/particle_system.h"
#include "engine/platform/input.h"
#include "ui_framework/animation/ui_animation_player.h"

#include <numbers>

REGISTER_COMPONENT(TreasureChestAnim);

namespace {

/// Of the clip and of its sound.
constexpr float kFastSpeed = 2;
constexpr float kFallHeight = 1200;
constexpr float kFallSeconds = 0.1f;
constexpr float kShakeReach = 10;
constexpr float kShakeSeconds = 0.2f;
constexpr float kShakeVibrato = 500; ///< Swings a second.

/// A shake from side to side that, unlike a tween's own, is as strong at its end as at its start.
Tween Rattle(const Ref<Object>& object) {
    const auto swing = [object, restX = object->LocalPosition().x](float swings) {
        Vec3 position = object->LocalPosition();
        position.x = restX + kShakeReach * std::sin(swings * std::numbers::pi_v<float>);
        object->SetLocalPosition(position);
    };
    return Tween::Value(object, 0.0f, kShakeVibrato * kShakeSeconds, kShakeSeconds, swing).Ease(Ease::Linear);
}

} // namespace

void TreasureChestAnim::Describe(Fields& fields) {
    fields.Required("m_chestAnimator", m_chestAnimator);
    fields.Required("m_wrapperAnimator", m_wrapperAnimator);
    fields.Required("m_coinFlowFX", m_coinFlowFX);
    fields.Required("m_gemFlowFX", m_gemFlowFX);
    fields.Required("m_ballFX", m_ballFX);
    fields.Required("m_upgoingTrailsFX", m_upgoingTrailsFX);
    fields.Required("m_incomingTrailsFX", m_incomingTrailsFX);
    fields.Required("m_chestDustFX", m_chestDustFX);
    fields.Required("m_chestTransform", m_chestTransform);
    fields.Required("m_backgroundGradient", m_backgroundGradient);
    fields.Required("m_effectGradientAfterFlash", m_effectGradientAfterFlash);
    fields.Required("m_actualUiCanvas", m_actualUiCanvas);
    fields.Required("m_rewardPanel", m_rewardPanel);
    fields.Required("m_showRewardAnimation", m_showRewardAnimation);
    fields.Optional("m_playShortAnim", m_playShortAnim);
    fields.Operation("PlaySound", this, &TreasureChestAnim::PlaySound);
    fields.Operation("CheckSwitchGem", this, &TreasureChestAnim::CheckSwitchGem);
    fields.Operation("ShowRewards", this, &TreasureChestAnim::ShowRewards);
    fields.Operation("OpenChestCap", this, &TreasureChestAnim::OpenChestCap);
    fields.Operation("PlayFX", this, &TreasureChestAnim::PlayFX);
    fields.Operation("StopFX", this, &TreasureChestAnim::StopFX);
    fields.Operation("SwitchGradientBackground", this, &TreasureChestAnim::SwitchGradientBackground);
}

void TreasureChestAnim::OnCreate() {
    m_basebackgroundGradient = m_backgroundGradient->GetGradient();
    m_baseChestScale = m_chestTransform->LocalScale();
}

void TreasureChestAnim::ClearStage() {
    m_arrival.Complete();
    m_wrapperAnimator->SetEnabled(false);
    m_wrapperAnimator->Rebind();
    m_wrapperAnimator->Update(0);
    m_backgroundGradient->SetGradient(m_basebackgroundGradient);
    for (const ETreasureChestFX effect : EnumValues<ETreasureChestFX>())
        StopFX(effect);
    m_chestTransform->SetActive(false);
    m_actualUiCanvas->SetActive(false);
    m_rewardPanel->SetActive(false);
}

void TreasureChestAnim::StartAnim(bool hasGems) {
    ClearStage();
    m_wrapperAnimator->SetFloat("Speed", kFastSpeed);
    m_openingSound = {};
    m_fastForward = false;
    m_touchCount = 0;
    m_hasGems = hasGems;
    m_chestTransform->SetActive(true);
    m_chestTransform->SetLocalScale(m_baseChestScale);
    m_chestAnimator->Rebind();
    m_chestAnimator->Update(0);

    Audio::Play("ChestFall");
    const float restHeight = m_chestTransform->LocalPosition().y;
    m_arrival = Tween::Sequence(this)
                    .Append(Tween::LocalY(m_chestTransform, restHeight, kFallSeconds).From(kFallHeight))
                    .AppendCallback([this] { m_chestDustFX->Play(); })
                    .Append(Rattle(m_chestTransform))
                    .AppendCallback([this] {
                        m_wrapperAnimator->SetEnabled(true);
                        m_wrapperAnimator->SetTrigger(m_playShortAnim ? "StartFast" : "Start");
                    })
                    .Unscaled();
}

void TreasureChestAnim::OnUpdate() {
    if (m_fastForward || !Input::PointerPressed() || ++m_touchCount < 2)
        return;
    m_fastForward = true;
    if (m_openingSound.IsPlaying())
        m_openingSound.SetPitch(m_openingSound.Pitch() * kFastSpeed);
    m_wrapperAnimator->SetFloat("Speed", kFastSpeed);
}

void TreasureChestAnim::PlaySound(const std::string& sound) {
    const SoundHandle played = Audio::Play(sound);
    if (sound.starts_with("ChestOpening")) {
        m_openingSound = played;
        m_openingSound.SetPitch(m_openingSound.Pitch() * kFastSpeed);
    }
}

void TreasureChestAnim::CheckSwitchGem() {
    if (!m_hasGems)
        return;
    m_coinFlowFX->Stop();
    m_gemFlowFX->Play();
}

void TreasureChestAnim::ShowRewards() {
    m_actualUiCanvas->SetActive(true);
    m_rewardPanel->SetActive(true);
    m_showRewardAnimation->Play();
}

void TreasureChestAnim::OpenChestCap() {
    m_chestAnimator->SetTrigger("Open");
}

ParticleSystem& TreasureChestAnim::Effect(ETreasureChestFX treasureChestFX) const {
    switch (treasureChestFX) {
    case ETreasureChestFX::COIN_FLOW:
        return *m_coinFlowFX;
    case ETreasureChestFX::GLOW_BALL:
        return *m_ballFX;
    case ETreasureChestFX::UPGOING_TRAIL:
        return *m_upgoingTrailsFX;
    case ETreasureChestFX::INCOMING_TRAIL:
        return *m_incomingTrailsFX;
    }
    throw std::out_of_range("treasureChestFX");
}

void TreasureChestAnim::PlayFX(ETreasureChestFX treasureChestFX) {
    Effect(treasureChestFX).Play();
}

void TreasureChestAnim::StopFX(ETreasureChestFX treasureChestFX) {
    const bool lingers = treasureChestFX == ETreasureChestFX::INCOMING_TRAIL;
    Effect(treasureChestFX).Stop(lingers ? ParticleStop::StopEmitting : ParticleStop::StopEmittingAndClear);
    if (treasureChestFX == ETreasureChestFX::COIN_FLOW)
        m_gemFlowFX->Stop(ParticleStop::StopEmittingAndClear);
}

void TreasureChestAnim::SwitchGradientBackground() {
    m_backgroundGradient->SetGradient(m_effectGradientAfterFlash);
}
