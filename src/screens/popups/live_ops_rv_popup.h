#pragma once

#include "ui_framework/views/ui_behaviour.h"

class RewardBase;

inline namespace QuillLib {
class CurrencyFXUI;
}

/// The base of the popups that offer live-ops rewards for a video. After a claim it stays, with input blocked, until
/// the coins and gems have arrived.
class LiveOpsRvPopup : public UIBehaviour {
public:
    /// The list is emptied afterwards, so a popup keeps its own copies.
    virtual void Show(const std::vector<std::shared_ptr<RewardBase>>& rewards) = 0;
    /// Does nothing while a fly-in is pending.
    void Hide();
    /// Closes, and lets the popup chain go on.
    virtual void OnNoThanksClicked();

    const Ref<CurrencyFXUI>& CoinFx() const { return m_coinFx; }
    const Ref<CurrencyFXUI>& GemFx() const { return m_hcFx; }

protected:
    void Describe(Fields& fields) override;

    /// False while that currency's fly-in is pending.
    bool m_finishedCoins = true;
    bool m_finishedGems = true;

private:
    Ref<CurrencyFXUI> m_coinFx;
    Ref<CurrencyFXUI> m_hcFx;
};
