#pragma once

#include "screens/end_of_level/coin_offer.h"
#include "screens/end_of_level/gauge_swing.h"

class GaugeDial;

inline namespace QuillLib {
class RewardedAdButton;
class UIAnimationPlayer;
} // namespace QuillLib

/// The victory screen's gauge: a marker travels along an arc of five multipliers. It pays the whole multiplied amount
/// on top of the level's own coins, and then leads on to the lobby.
class VictoryCoinMultiplierGauge : public CoinOffer {
public:
    void OnClick();
    virtual int GetCoinReward(float sectorMultiplier) const;
    virtual void ClaimReward();
    void OnClaimFail() { m_paused = false; }
    void GoToLobby();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;
    void OnHidden() override { Owner().SetActive(false); }
    void VisibleUpdate() override;

    void PlaceCursor() const;
    void OnExitVictory();

    GaugeSwing::Multipliers m_multiplier{};
    Ref<RewardedAdButton> m_rvButton;
    Ref<GaugeDial> m_dial;
    Ref<Object> m_cursor;
    Ref<Object> m_cursorStart; ///< Both marks are the cursor's siblings.
    Ref<Object> m_cursorEnd;
    Ref<CurrencyFXUI> m_currencyFXUI;
    Ref<UIAnimationPlayer> m_bullseyePrompt;
    Ref<UIAnimationPlayer> m_multiplierPrompt;
    Ref<Text> m_multiplierText;

    GaugeSwing m_swing;
    float m_multiplierSector = 0; ///< The multiplier under the cursor.
    bool m_paused = false;
};
