#include "screens/powerups/powerup_buttons.h"

#include "combat/player/player_controller.h"
#include "combat/powerups/powerup.h"
#include "combat/powerups/powerups_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "engine/canvas/image.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/animation/ui_animation_player.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/widget_tweens.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(PowerupButton);
REGISTER_COMPONENT(PanicPowerupButton);

namespace {

constexpr float kSpentVisibility = 0.5f;
constexpr std::string_view kHudView = "IngameScreen";
constexpr std::string_view kAllyView = "RightPanel";

PlayerController& Player() {
    return *Shortcuts::Get<PlayerController>();
}

} // namespace

void PowerupButtonBase::Describe(Fields& fields) {
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Required("m_powerupIconImage", m_powerupIconImage);
    fields.Required("m_backgroundImage", m_backgroundImage);
}

void PowerupButtonBase::SetButtonVisibility(float buttonVisibility) {
    m_powerupIconImage->SetAlpha(buttonVisibility);
    m_backgroundImage->SetAlpha(buttonVisibility);
}

void PowerupButton::Describe(Fields& fields) {
    PowerupButtonBase::Describe(fields);
    fields.Required("m_animator", m_animator);
    fields.Required("m_powerUpTimerObject", m_powerUpTimerObject);
    fields.Required("m_powerupTimerFillImage", m_powerupTimerFillImage);
    fields.Required("m_outlineImage", m_outlineImage);
    fields.Operation("UsePowerup", this, &PowerupButton::UsePowerup);
}

void PowerupButton::OnCreate() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &PowerupButton::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::VICTORY, {this, &PowerupButton::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &PowerupButton::OnEnterIngame});
}

void PowerupButton::OnStart() {
    if (!m_choice)
        m_uiVisibilityHelper->Hide();
}

void PowerupButton::OnEnterLobby() {
    m_isAvailable = false;
    m_isDead = false;
    StopTimer();
    m_uiVisibilityHelper->Hide();
    if (!m_choice)
        return;
    // A level that is left before the choice takes the choice, and its pause, with it.
    m_choice.Stop();
    UIViewManager::HideView(PowerupsManager::kSelectionView);
    UIViewManager::ShowView(kAllyView);
}

void PowerupButton::OnEnterIngame(EGameState /*newState*/, EGameState oldState) {
    if (oldState != EGameState::LOBBY) {
        // A revive. The button cannot see it by itself, since hiding has switched it off.
        if (std::exchange(m_isDead, false))
            m_uiVisibilityHelper->Show();
        return;
    }
    m_isDead = false;
    if (!Shortcuts::Get<PowerupsManager>()->IsChoiceOffered())
        return m_uiVisibilityHelper->Hide();
    m_uiVisibilityHelper->Show();
    SetButtonVisibility(0);
    m_choice = StartRoutine(PowerupRoutine());
}

Routine PowerupButton::PowerupRoutine() {
    co_await EndOfFrame();
    UIViewManager::ShowView(PowerupsManager::kSelectionView);
    UIViewManager::HideView(kHudView);
    UIViewManager::HideView(kAllyView);
    co_await Until([] { return Player().IsPowerupSelected(); });

    m_currentPowerup = Shortcuts::Get<PowerupsManager>()->GetPowerup(Player().CurrentPowerup()->PowerupType);
    const bool isDeclined = m_currentPowerup->PowerupType == PowerupType::NONE;
    if (!isDeclined)
        TrackPowerupEvent("PU_Available", m_currentPowerup->PowerupType);
    SetAvailable(!isDeclined && m_currentPowerup->PowerupMode == PowerupMode::ACTIVE);
    if (m_isAvailable) {
        m_powerupIconImage->SetSprite(m_currentPowerup->Image);
        m_uiVisibilityHelper->Show();
    } else {
        m_uiVisibilityHelper->Hide();
    }
    UIViewManager::ShowView(kHudView);
    UIViewManager::ShowView(kAllyView);
}

void PowerupButton::SetAvailable(bool available) {
    m_isAvailable = available;
    if (available)
        SetButtonVisibility(1);
}

bool PowerupButton::CanPowerupBeUsed() const {
    const PlayerController& player = Player();
    return m_isInRange && m_isAvailable && m_currentPowerup && !player.IsDead() && !player.IsTankEquipped() &&
           player.CurrentPowerup()->PowerupMode != PowerupMode::PASSIVE;
}

UIButton::FeedbackType PowerupButton::GetFeedback() {
    return UIButton::FeedbackFor(CanPowerupBeUsed());
}

void PowerupButton::UsePowerup() {
    if (!CanPowerupBeUsed())
        return;
    m_isAvailable = false;
    if (m_currentPowerup->IsTimerEnabled) {
        m_isTimerEnabled = true;
        m_powerupTotalTime = m_powerupTimer = m_currentPowerup->PowerupTime;
        m_powerupTimerFillImage->SetFillAmount(1);
        m_powerUpTimerObject->SetActive(true);
    } else {
        SetButtonVisibility(kSpentVisibility);
    }
    Player().UsePowerup();
}

void PowerupButton::VisibleUpdate() {
    m_isInRange = Player().CurrentInfoPowerup() != nullptr;
    Beckon(CanPowerupBeUsed());
    if (Player().IsDead() && !std::exchange(m_isDead, true))
        m_uiVisibilityHelper->Hide();
    if (m_isTimerEnabled)
        RunTimer();
}

void PowerupButton::Beckon(bool usable) {
    if (m_outlineImage->IsActiveSelf() == usable)
        return;
    m_outlineImage->SetActive(usable);
    if (usable)
        m_animator->Play();
    else
        m_animator->Stop(true);
}

void PowerupButton::RunTimer() {
    m_powerupTimer -= Time::Delta();
    // The fall ends what it counts.
    if (m_powerupTimer > 0 && !m_isDead)
        return m_powerupTimerFillImage->SetFillAmount(m_powerupTimer / m_powerupTotalTime);
    StopTimer();
    SetButtonVisibility(kSpentVisibility);
}

void PowerupButton::StopTimer() {
    m_isTimerEnabled = false;
    m_powerUpTimerObject->SetActive(false);
}

void PanicPowerupButton::Describe(Fields& fields) {
    PowerupButtonBase::Describe(fields);
    fields.Required("m_coolDownTimerObject", m_coolDownTimerObject);
    fields.Required("m_coolDownTimerFillImage", m_coolDownTimerFillImage);
    fields.Required("m_rewardedAdButton", m_rewardedAdButton);
    fields.Required("m_animationPlayer", m_animationPlayer);
    fields.Operation("OnClick", this, &PanicPowerupButton::OnClick);
    fields.Operation("UsePowerup", this, &PanicPowerupButton::UsePowerup);
}

void PanicPowerupButton::OnCreate() {
    m_uiButton = m_rewardedAdButton->GetComponent<UIButton>();
    m_uiButtonDefaultCoolDown = m_uiButton->ClickCooldownDuration();
    if (!Shortcuts::GameParameters().PowersPanicButton)
        return;
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &PanicPowerupButton::HideButton});
    states.RegisterOnEnterState(EGameState::VICTORY, {this, &PanicPowerupButton::HideButton});
    PlayerController::EnablePanicButton.Add(this, &PanicPowerupButton::EnableButton);
}

void PanicPowerupButton::OnStart() {
    PowerupsManager& powerups = *Shortcuts::Get<PowerupsManager>();
    powerups.ShowPanicButtonInfiniteMode.Add(this, &PanicPowerupButton::ShowPanicButton);
    powerups.HidePanicButtonInfiniteMode.Add(this, &PanicPowerupButton::HideActiveButton);
    HideButton();
}

void PanicPowerupButton::EnableButton() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const LevelLogic& level = *Shortcuts::Get<LevelLogic>();
    if (level.IsInAlternateMode() && parameters.PanicPowerAlternateMode) {
        m_rewardedAdButton->SetAdName(level.IsCurrentLevelBonus() ? "PanicButtonArena" : "PanicButtonEndless");
        m_uiButton->SetClickCooldownDuration(parameters.PanicPowerCoolDown);
    } else {
        m_rewardedAdButton->SetAdName("PanicButton");
        m_uiButton->SetClickCooldownDuration(m_uiButtonDefaultCoolDown);
    }
    m_coolDownTimerObject->SetActive(false);
    m_isInCooldown = false;
    m_isButtonShowing = m_isAvailable = true;
    SetButtonVisibility(1);
    m_uiVisibilityHelper->ShowIfAway();
}

void PanicPowerupButton::HideButton() {
    m_isButtonShowing = m_isAvailable = false;
    // Or its end would bring the button back while it shrinks away.
    m_isInCooldown = false;
    m_uiVisibilityHelper->Hide();
}

void PanicPowerupButton::ShowPanicButton() {
    if (m_isButtonShowing)
        m_uiVisibilityHelper->Show();
}

void PanicPowerupButton::HideActiveButton() {
    m_uiVisibilityHelper->Hide();
}

UIButton::FeedbackType PanicPowerupButton::GetFeedback() {
    return UIButton::FeedbackFor(m_isAvailable);
}

void PanicPowerupButton::OnClick() {
    if (m_isAvailable)
        m_rewardedAdButton->OnClick();
}

void PanicPowerupButton::UsePowerup() {
    Player().UsePanicAirStrike();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const bool recharges = parameters.PanicPowerAlternateMode || parameters.PanicPowerArena;
    if (!recharges || !Shortcuts::Get<LevelLogic>()->IsInAlternateMode())
        return HideButton();

    m_isAvailable = false;
    m_isInCooldown = true;
    m_coolDownTimer = 0;
    m_coolDownTimerObject->SetActive(true);
    m_coolDownTimerFillImage->SetFillAmount(0);
    SetButtonVisibility(kSpentVisibility);
    m_animationPlayer->Stop(true);
}

void PanicPowerupButton::VisibleUpdate() {
    if (const bool isDead = Player().IsDead(); !std::exchange(m_isDead, isDead) && isDead)
        HideButton();
    if (!m_isInCooldown)
        return;
    const float coolDown = Shortcuts::GameParameters().PanicPowerCoolDown;
    m_coolDownTimer += Time::Delta();
    if (m_coolDownTimer < coolDown)
        return m_coolDownTimerFillImage->SetFillAmount(m_coolDownTimer / coolDown);
    EnableButton();
    m_animationPlayer->Play();
}
