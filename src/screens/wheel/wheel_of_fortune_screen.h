#pragma once

#include "economy/wheel/wheel_of_fortune_manager.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/ui_button.h"

class Animator;
class Text;
class UIVisibilityHelper;

inline namespace QuillLib {
class TranslateTMP;
}

/// The lobby's way to the wheel.
class OpenWheelOfFortuneButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnEnterLobby();
    void OnEnterIngame();

    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Ref<Image> m_icon;
};

/// One wedge of the wheel, which shows what its id stands for just now.
class WheelOfFortuneRewardSlot : public UIBehaviour {
public:
    /// The wheel has stopped here.
    void OnClick();
    void RefreshReward();
    const std::string& GetID() const { return m_rewardId; }
    bool IsPremiumReward() const { return m_isPremiumReward; }

private:
    void Describe(Fields& fields) override;
    void OnShow() override { RefreshReward(); }
    void LocalizeRewardNameIfNeeded();

    std::string m_rewardId;
    Ref<Image> m_icon;
    Ref<TranslateTMP> m_rewardName;
    Ref<Text> m_text;
    Ref<Text> m_nameText;
    bool m_isPremiumReward = false;

    WheelOfFortuneRewardDefinition m_definition;
};

/// The card that shows a prize, has it paid, and only then lets itself be closed.
class WheelOfFortuneRewardScreen : public UIBehaviour {
public:
    void SetRewardScreen(bool isPremiumReward, const WheelOfFortuneRewardDefinition& definition);
    void EnableClosingScreen() { SetClosable(true); }
    void HideScreen() { m_panel->SetActive(false); }

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void SetClosable(bool closable);
    Routine ClaimSequence();

    Ref<Object> m_panel;
    Ref<Image> m_rewardCard;
    Ref<Image> m_icon;
    Ref<Text> m_quantityText;
    Ref<Text> m_nameText;
    Ref<UIButton> m_closeButton;
    Ref<Object> m_closeTextBar;
    Sprite m_premiumRewardSprite;
    Sprite m_basicRewardSprite;
};

/// Frames a spin: once the wheel has stopped the bulbs blink, the card comes and pays, and closing it makes the wheel
/// ready again. Its view hides by DISABLE_OBJECT, which ends a spin.
class WheelOfFortuneScreen : public UIBehaviour {
public:
    static constexpr std::string_view kViewName = "WheelOfFortune";

    bool WheelReady = true;

    void SetRewardScreen(const Ref<WheelOfFortuneRewardSlot>& slot, const WheelOfFortuneRewardDefinition& definition);
    void ShowRewardScreen();
    /// The fly-ins start from that object.
    void ClaimSlot(const Object& rewardTransform);
    void RefreshRewards();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHidden() override;

    Ref<CurrencyFXUI> m_coinFx;
    Ref<CurrencyFXUI> m_hcFx;
    Ref<CurrencyFXUI> m_wtFx;
    Ref<Animator> m_bulbAnimator;
    std::string m_bulbBlinkAnimationTrigger = "Blink";
    std::string m_bulbSwitchAnimationTrigger = "Switch";
    Ref<WheelOfFortuneRewardScreen> m_rewardScreen;
    SoundName m_winSound;

    Ref<WheelOfFortuneRewardSlot> m_currentRewardSlot;
    WheelOfFortuneRewardDefinition m_currentRewardDefinition;
    std::optional<ScopedInputBlock> m_noTouches;
};

/// Passes the end of the bulbs' blink on to the screen.
class BulbRim : public Component {
public:
    void ShowRewardScreen();

private:
    void Describe(Fields& fields) override;
};
