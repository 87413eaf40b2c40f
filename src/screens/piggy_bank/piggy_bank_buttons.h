#pragma once

#include "engine/canvas/sprite.h"
#include "ui_framework/widgets/ui_button.h"

class FTUEArrow;
class Image;
class ParticleSystem;
class Text;
class UIVisibilityHelper;

inline namespace QuillLib {
class CurrencyFXUI;
class TranslateTMP;
class UIAnimationPlayer;
class UIShineEffect;
} // namespace QuillLib

/// The lobby's way to the piggy bank. It comes with a level, is pointed at until its first tap, and dances when its
/// view is shown with the bank full.
class OpenPiggyBankButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

    void EnablePiggyBank();
    void DisablePiggyBank();
    void CheckForFTUE();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override { RefreshDance(); }

    void CheckUnlock();
    void HideContent();
    void OnLevelUp() { SetDancing(false); }
    void RefreshDance();
    void SetDancing(bool dancing);

    Ref<UIAnimationPlayer> m_piggyAnimationPlayer;
    Ref<ParticleSystem> m_starsFX;
    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Color m_disabledColor;
    Ref<Image> m_icon;
    Ref<TranslateTMP> m_lockText;
    Ref<Object> m_lockPanel;

    Ref<FTUEArrow> ftueArrow;
};

/// Empties the piggy bank into the wallet, and moves it on to its next stage.
class PiggyBankButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void ClaimReward();
    UIButton::FeedbackType GetFeedback() override;
    void RefreshButton();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;
    void OnHidden() override;

    Ref<CurrencyFXUI> m_currencyFxui;
    int m_cycleAmount = 10;
    Ref<Image> m_buttonImage;
    Sprite m_disabledButtonSprite;
    Ref<Image> m_buttonShineImage;
    Ref<Object> m_fullText;
    Ref<Text> m_priceText;
    Color m_disabledPriceColor;
    Ref<UIShineEffect> m_uiShineEffect;
    Ref<UIAnimationPlayer> m_smash; ///< The pig breaks, and the next one comes.

    Sprite m_baseButtonSprite;
    Ref<UIAnimationPlayer> m_buttonAnimationPlayer;
};
