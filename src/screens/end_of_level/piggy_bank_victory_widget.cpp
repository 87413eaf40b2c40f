#include "screens/end_of_level/piggy_bank_victory_widget.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "engine/animation/tween.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/particles/particle_system.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/localisation/i18n.h"

REGISTER_COMPONENT(PiggyBankVictoryWidget);

namespace {

constexpr float kFillSmoothTime = 0.1f;
constexpr float kFillMaxSpeed = 100;
constexpr float kGemGrowShare = 0.2f; ///< Of a gem's time; for the rest it flies.

PiggyBankManager& Bank() {
    return *Shortcuts::Get<PiggyBankManager>();
}

} // namespace

void PiggyBankVictoryWidget::StartPiggyReward() {
    if (Shortcuts::LevelManager().CurrentLevelIndex() < Shortcuts::GameParameters().PiggyBankUnlockLevel.Value())
        return;
    Owner().SetActive(true);
    StartRoutine(SendGems());
}

Routine PiggyBankVictoryWidget::GaugeAnimation() {
    for (float elapsed = 0; elapsed < m_animDuration; elapsed += Time::Delta()) {
        SmoothFill(elapsed / m_animDuration);
        co_await NextFrame();
    }
    if (Owner().IsActive())
        m_piggyWidgetScaling->Play();
}

void PiggyBankVictoryWidget::Describe(Fields& fields) {
    fields.Required("m_gemTemplate", m_gemTemplate);
    fields.Required("m_spawnTransform", m_spawnTransform);
    fields.Required("m_targetTransform", m_targetTransform);
    fields.Optional("m_animDuration", m_animDuration);
    fields.Optional("m_gemSlideDuration", m_gemSlideDuration);
    fields.Required("m_gaugeMask", m_gaugeMask);
    fields.Required("m_pin", m_pin);
    fields.Required("m_pinStart", m_pinStart);
    fields.Required("m_pinEnd", m_pinEnd);
    fields.Required("m_pinImage", m_pinImage);
    fields.Required("m_pinInProgressSprite", m_pinInProgressSprite);
    fields.Required("m_pinFullSprite", m_pinFullSprite);
    fields.Required("m_piggyAnimationPlayer", m_piggyAnimationPlayer);
    fields.Required("m_piggyWidgetScaling", m_piggyWidgetScaling);
    fields.Required("m_gemsAmountText", m_gemsAmountText);
    fields.Required("m_maxGemsAmountText", m_maxGemsAmountText);
    fields.Required("m_slash", m_slash);
    fields.Required("m_piggyFullText", m_piggyFullText);
    fields.Required("m_fullVFX", m_fullVFX);
    fields.Optional("m_gemSound", m_gemSound);
    fields.Operation("StartPiggyReward", this, &PiggyBankVictoryWidget::StartPiggyReward);
}

void PiggyBankVictoryWidget::OnStart() {
    Bank().OnLevelUp.Add(this, &PiggyBankVictoryWidget::RefreshVisual);
}

void PiggyBankVictoryWidget::OnShow() {
    RefreshVisual();
    if (m_targetFill < 1)
        m_fullVFX->Stop(ParticleStop::StopEmittingAndClear);
    SetFill(m_targetFill);
}

void PiggyBankVictoryWidget::OnHidden() {
    StopAllRoutines();
    // The screen also puts the widget away as it comes up, before the gems have set out.
    if (Shortcuts::GameStateManager().State() != EGameState::VICTORY)
        Bank().EndLanding();
    for (const Ref<Object>& gem : std::exchange(m_flyingGems, {})) {
        if (gem) {
            Tween::KillAll(gem);
            gem->Destroy();
        }
    }
    if (std::exchange(m_showPiggyScreenOnHide, false))
        Bank().ShowPiggyBankScreen();
}

void PiggyBankVictoryWidget::VisibleUpdate() {
    SmoothFill(Time::UnscaledDelta());
}

void PiggyBankVictoryWidget::RefreshVisual() {
    const int stored = Bank().GetStoredGems();
    const int max = Bank().GetMaxGemsStorage();
    m_gemsAmountText->SetText(stored < max ? std::to_string(stored) : I18n::GetString("ui_complete"));
    m_maxGemsAmountText->SetText(std::to_string(max));
    m_slash->SetEnabled(stored < max);
    m_targetFill = max > 0 ? static_cast<float>(stored) / static_cast<float>(max) : 1;
    m_piggyFullText->SetActive(Bank().IsPiggyBankFull() &&
                               Shortcuts::GameStateManager().State() != EGameState::VICTORY);
}

void PiggyBankVictoryWidget::SmoothFill(float timeStep) {
    const float fill = Math::SmoothDamp(m_gaugeMask->FillAmount(), m_targetFill, m_gaugeVelocity, kFillSmoothTime,
                                        timeStep, kFillMaxSpeed);
    // The smoothing only ever comes close, and a full bank must read as full.
    SetFill(std::abs(fill - m_targetFill) < 0.001f ? m_targetFill : fill);
}

void PiggyBankVictoryWidget::SetFill(float fill) {
    m_gaugeMask->SetFillAmount(fill);
    Vec3 pin = m_pin->LocalPosition();
    pin.x = Math::Lerp(m_pinStart->LocalPosition().x, m_pinEnd->LocalPosition().x, fill);
    m_pin->SetLocalPosition(pin);
    m_pinImage->SetSprite(fill >= 1 ? m_pinFullSprite : m_pinInProgressSprite);
    if (fill >= 1 && Owner().IsActive() && !m_fullVFX->IsPlaying())
        m_fullVFX->Play();
}

Routine PiggyBankVictoryWidget::SendGems() {
    const int count = Bank().GetEarnedGemsThisLevel();
    const float interval = (m_animDuration - m_gemSlideDuration) / static_cast<float>(count);
    // Timed from the start, so that more gems than frames still all leave within the animation.
    const float start = Time::Now();
    for (int sent = 0; sent < count; ++sent) {
        while (Time::Now() < start + interval * static_cast<float>(sent))
            co_await NextFrame();
        SendGem();
    }
}

void PiggyBankVictoryWidget::SendGem() {
    m_showPiggyScreenOnHide |= Bank().IsPiggyBankFull();
    const Ref<Object> gem = Instantiate(m_gemTemplate, Owner());
    gem->SetActive(true);
    gem->SetSiblingIndex(0);
    gem->SetLocalPosition(m_spawnTransform->LocalPosition());
    m_flyingGems.push_back(gem);
    Tween::Sequence(gem)
        .Append(Tween::Scale(gem, 1, m_gemSlideDuration * kGemGrowShare).From(0))
        .Append(Tween::LocalPosition(gem, m_targetTransform->LocalPosition(), m_gemSlideDuration * (1 - kGemGrowShare))
                    .Ease(Ease::InSine))
        .OnComplete([this, gem] {
            OnGemLanded();
            gem->Destroy();
        });
}

void PiggyBankVictoryWidget::OnGemLanded() {
    Audio::Play(m_gemSound);
    m_piggyAnimationPlayer->Stop();
    m_piggyAnimationPlayer->Play();
    Bank().LandGem();
    RefreshVisual();
    m_showPiggyScreenOnHide |= Bank().IsPiggyBankScreenAvailable();
}
