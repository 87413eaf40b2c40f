#pragma once

#include "screens/end_of_level/coin_offer.h"
#include "screens/end_of_level/gauge_swing.h"

class GaugeDial;

inline namespace QuillLib {
class RewardedAdButton;
}

/// A needle that swings over five multipliers until the player stops it by asking for a video. This one is the lobby's,
/// in the view "RVCoins"; those of the arena and infinite mode derive from it.
class EndLevelCoinMultiplierGauge : public TimedCoinOffer {
public:
    bool IsDue() const;
    void TryShow();
    void OnClick();
    virtual void ClaimReward();
    void OnClaimFail() { m_paused = false; }
    /// What that multiplier adds to the earnings.
    virtual int GetCoinReward(float sectorMultiplier) const { return ExtraCoins(sectorMultiplier); }
    /// False when even the best sector would give "+0".
    bool IsWorthAVideo() const { return GetCoinReward(std::ranges::max(m_multiplier)) > 0; }

protected:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;
    /// What it offers stays as it was: a level that starts has earned nothing yet.
    void OnHiding() override { Stop(); }
    void OnHidden() override { Owner().SetActive(false); }
    void VisibleUpdate() override;
    /// Holds the needle and takes no more taps.
    void Stop() { m_paused = true; }

    Ref<CurrencyFXUI> m_currencyFXUI;

private:
    void OnExitLobby();

    GaugeSwing::Multipliers m_multiplier{};
    Ref<RewardedAdButton> m_rvButton;
    Ref<GaugeDial> m_dial;
    Ref<Object> m_cursor;
    bool m_makeDisappear = false;

    GaugeSwing m_swing;
    bool m_paused = false; ///< From the tap until the video fails, and from when it leaves until it shows again.
};
