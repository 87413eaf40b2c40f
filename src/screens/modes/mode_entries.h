#pragma once

// The ways from the lobby into the bonus arena and infinite mode.

#include "ui_framework/widgets/ui_button.h"

class Image;
class StartBonusLevelPopup;
class Text;
class UIVisibilityHelper;

inline namespace QuillLib {
class TranslateTMP;
}

/// Pays for the arena in gems.
class BuyBonusLevelButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void StartBonusLevel();
    UIButton::FeedbackType GetFeedback() override;
    void RefreshTextColor();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    Ref<Text> m_costText;
    Color m_notEnoughCoinsColor;
    Ref<StartBonusLevelPopup> m_startBonusLevelPopup;
    int m_cost = 0;
};

/// The lobby's button for infinite mode. It shows, locked, some levels before it opens.
class InfiniteModeButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnEnterLobby();
    void OnEnterIngame();
    void Refresh();

    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Ref<Object> m_notifMarker;
    Color m_disabledColor;
    Ref<Image> m_icon;
    Ref<TranslateTMP> m_lockText;
    Ref<Object> m_lockPanel;
};

/// A popup from which a run starts. The currency bar takes no taps while it is up.
class InfiniteModeEntryPopup : public UIBehaviour {
public:
    /// Leaves the save alone when the run is refused.
    void StartInfiniteMode(bool isDifficultMode);

protected:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHidden() override;
};

/// Offers the normal run and the difficult one.
class InfiniteStartChoicePopup : public InfiniteModeEntryPopup {
private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    Ref<Object> m_difficultChoice;
};

/// Starts the normal run: free, for a video or for gems.
class InfiniteModeFTUEPopup : public InfiniteModeEntryPopup, public IButtonFeedbackProvider {
public:
    void OnGemButtonClicked();
    /// Offers gems to a player who is short of them.
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OfferWay(const Ref<Button>& way);

    Ref<Button> m_freeButton;
    Ref<Button> m_gemButon;
    Ref<Button> m_rvButton;
    Ref<Text> m_gemCostText;
    Ref<Button> m_startNormalModeButton; ///< Does what the way on offer does.
    int m_gemCost = 0;
};

/// Makes the counter of weapon tokens a way to infinite mode, in the lobby.
class WeaponTokenCurrencyWidget : public Component {
public:
    void OnClick();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    Ref<Object> m_input;
};
