#pragma once

#include "ui_framework/widgets/ui_button.h"

class CanvasGroup;
class Text;
class UIVisibilityHelper;

inline namespace QuillLib {
class CurrencyFXUI;
class TranslateTMP;
} // namespace QuillLib

/// Stands in the lobby while a hunt is announced, and leads to the announcement.
class ZombieHuntButton : public Component {
public:
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    void OnZombieHuntButtonClicked();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override { OnLobby(); }
    void OnLobby();
    void OnEnterIngame() { Hide(); }
    void OnHuntStarted() { Hide(); }
    void SetShown(bool shown);

    Ref<UIVisibilityHelper> m_uiVisibilityHelper;
    Ref<CanvasGroup> m_canvasGroup;
};

/// What the hunt's three screens share: its title, and a coin panel that does not react while they are up.
class ZombieHuntScreen : public UIBehaviour {
protected:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHiding() override;

    void Close();
    /// Starts the race, unless one is running, and closes the screen.
    void StartHunt();

private:
    Ref<TranslateTMP> m_titleText;
    Ref<TranslateTMP> m_descriptionText; ///< The end screen has none.
};

/// Says in how many levels the hunt starts, and offers to start it now for gems or a video.
class ZombieHuntAnnounceScreen : public ZombieHuntScreen, public IButtonFeedbackProvider {
public:
    using ZombieHuntScreen::StartHunt;

    /// FAILURE while the gems are short.
    UIButton::FeedbackType GetFeedback() override;
    void OnGemButtonClicked();
    void OnContinueClicked() { Close(); }

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    Ref<TranslateTMP> m_startLaterText;
    Ref<Object> m_rvButton;
    Ref<Object> m_gemButton;
    Ref<Text> m_gemCostText;
    int m_gemCost = 0;
};

/// Starts the hunt that is due, or explains the one that is running.
class ZombieHuntStartScreen : public ZombieHuntScreen {
public:
    void OnStartClicked();
    void OnContinueClicked() { Close(); }

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    Ref<TranslateTMP> m_buttonText;
    Ref<Button> m_startButton;
    Ref<Object> m_off;      ///< Shown when the race is about to begin.
    Ref<Object> m_underWay; ///< Shown to a player who looks in on it.
    Ref<TranslateTMP> m_levelsLeftText;
};

/// Pays the winner, more for a video, and so ends the hunt.
class ZombieHuntEndScreen : public ZombieHuntScreen {
public:
    void OnClaimPressed() { ClaimReward(1); }
    void OnRewardedSuccessfully() { ClaimReward(m_rvMultiplier); }
    void ClaimReward(int multiplier);
    /// Does nothing until both fly-ins have landed.
    void AfterClaimClose();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void FlyIn(CurrencyFXUI& effect, double amount, bool ZombieHuntEndScreen::* collected);

    Ref<TranslateTMP> m_rvButtonText;
    Ref<CurrencyFXUI> m_coinFX;
    Ref<CurrencyFXUI> m_gemFX;
    Ref<Object> m_coinRewardSlot;
    Ref<Object> m_gemRewardSlot;
    Ref<TranslateTMP> m_coinRewardText;
    Ref<TranslateTMP> m_gemRewardText;

    int m_coinsEarned = 0;
    int m_gemsEarned = 0;
    int m_rvMultiplier = 1;
    bool m_coinsCollected = true;
    bool m_gemsCollected = true;
    bool m_isClaimed = false;
};
