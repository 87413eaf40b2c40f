#pragma once

#include "economy/rewards/reward_base.h"
#include "ui_framework/views/ui_behaviour.h"

/// A popup that pays once for each showing. After its claim it stays, with input blocked, until the coins and gems have
/// arrived. Its view hides by DISABLE_CANVAS.
class FlyInPopup : public UIBehaviour {
public:
    const Ref<CurrencyFXUI>& CoinFx() const { return m_coinFx; }
    const Ref<CurrencyFXUI>& GemFx() const { return m_hcFx; }

    /// From a slot, when its claim has ended.
    void OnRewardArrived(RewardBase::RewardType type);

protected:
    void Describe(Fields& fields) override;

    /// Shows the view, with nothing claimed.
    void Open();
    /// Whether the player can still take or refuse what it offers.
    bool IsUndecided() const;
    bool HasEverythingArrived() const { return m_finishedCoins && m_finishedGems; }

    /// Does nothing once the player has decided.
    template <class Slot>
    void ClaimSlots(std::vector<Ref<Slot>> slots) {
        if (!IsUndecided())
            return;
        BeginClaim();
        // All first, since most kinds arrive inside their claim.
        for (const Ref<Slot>& slot : slots)
            SetFinished(slot->RewardType(), false);
        for (const Ref<Slot>& slot : slots)
            slot->ClaimReward();
        if (slots.empty())
            CloseAfterClaim();
    }

private:
    /// After each arrival. It is to wait for `HasEverythingArrived`, and then unblock input.
    virtual void CloseAfterClaim() = 0;
    void BeginClaim();
    void SetFinished(RewardBase::RewardType type, bool finished);

    Ref<CurrencyFXUI> m_coinFx;
    Ref<CurrencyFXUI> m_hcFx;
    /// False while that currency's fly-in is pending.
    bool m_finishedCoins = true;
    bool m_finishedGems = true;
    bool m_isOnOffer = false;
};
