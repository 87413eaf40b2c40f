#pragma once

#include "ui_framework/views/ui_behaviour.h"

class StreakBreakUI;

/// Follows the player's death in an ordinary level: one revive for each attempt, or the way back to the lobby, which
/// may cost a life, an interstitial and the win streak.
class GameOverScreen : public UIBehaviour {
public:
    void Revive();
    void GoToLobby();
    /// Breaks the streak and leaves, with no ad.
    void ReturnToLobby();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    void ShowStreak(bool canRevive) const;
    void InterstitialResultCallback();

    Ref<Object> m_revivePanel;
    Ref<Object> m_cantRevivePanel;
    Ref<StreakBreakUI> m_streakContainer;
    Ref<Object> m_streakText;
    bool m_payToPlay = false;
    bool m_enableLifeSystem = false;
    bool m_awaitsInterstitial = false; ///< The buttons stay within reach while an ad break counts down.
};
