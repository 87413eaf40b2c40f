#pragma once

#include "ui_framework/views/ui_behaviour.h"

class PiggyBankVictoryWidget;
class WinStreakUI;

/// Celebrates a won level, then returns to the lobby by itself, unless the win streak or the gauge leads on.
class VictoryScreen : public UIBehaviour {
public:
    static bool ShowsGauge();

    void GoToLobby();
    void HideScreen();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHiding() override { m_isHidden = true; }
    void OnUpdate() override;

    bool ShowsWinStreak() const;

    float m_hideDelay = 0; ///< Scaled seconds.
    Ref<PiggyBankVictoryWidget> m_piggyBankVictoryWidget;
    Ref<Object> m_piggyBankIcon;
    Ref<Object> m_result;
    Ref<Object> m_victoryGauge;
    Ref<WinStreakUI> m_winStreakUI;
    Ref<Object> m_continueButton; ///< Cuts the wait short; there only while the screen would leave by itself.

    float m_shownTime = 0;
    bool m_isHidden = true;
};
