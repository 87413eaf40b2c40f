#pragma once

#include "core/states/game_state.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Powerup;
class UIVisibilityHelper;

inline namespace QuillLib {
class RewardedAdButton;
class UIAnimationPlayer;
} // namespace QuillLib

/// What the two buttons that fire a powerup share: they scale in and out, and go pale when they are spent.
class PowerupButtonBase : public UIBehaviour, public IButtonFeedbackProvider {
public:
    /// The alpha of the icon and the background.
    void SetButtonVisibility(float buttonVisibility);

protected:
    void Describe(Fields& fields) override;

    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Ref<Image> m_powerupIconImage;
    Ref<Image> m_backgroundImage;
    bool m_isAvailable = true;
    bool m_isDead = false; ///< It has been hidden because the player is.
};

/// Opens the choice of a powerup as its level starts, then holds the chosen one for its single use.
class PowerupButton : public PowerupButtonBase {
public:
    void UsePowerup();
    void SetAvailable(bool available);
    bool CanPowerupBeUsed() const;
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void VisibleUpdate() override;

    void OnEnterLobby();
    void OnEnterIngame(EGameState newState, EGameState oldState);
    Routine PowerupRoutine();
    void Beckon(bool usable);
    void RunTimer();
    void StopTimer();

    Ref<UIAnimationPlayer> m_animator;
    Ref<Object> m_powerUpTimerObject;
    Ref<Image> m_powerupTimerFillImage;
    Ref<Object> m_outlineImage;

    RoutineHandle m_choice;
    Ref<Powerup> m_currentPowerup;
    bool m_isInRange = false;
    bool m_isTimerEnabled = false;
    float m_powerupTotalTime = 0;
    float m_powerupTimer = 0;
};

/// Offers an air strike round the player for a video, after his first wound. In the other modes it may recharge.
class PanicPowerupButton : public PowerupButtonBase {
public:
    void EnableButton();
    void HideButton();
    /// These two leave alone whether it is meant to show.
    void ShowPanicButton();
    void HideActiveButton();

    /// The tap, which asks for the video; `UsePowerup` is its reward.
    void OnClick();
    void UsePowerup();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void VisibleUpdate() override;

    Ref<Object> m_coolDownTimerObject;
    Ref<Image> m_coolDownTimerFillImage;
    Ref<RewardedAdButton> m_rewardedAdButton;
    Ref<UIAnimationPlayer> m_animationPlayer;

    Ref<UIButton> m_uiButton;
    float m_uiButtonDefaultCoolDown = 0;
    bool m_isButtonShowing = false;
    bool m_isInCooldown = false;
    float m_coolDownTimer = 0;
};
