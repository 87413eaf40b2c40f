#pragma once

#include "core/save/game_enums.h"
#include "screens/popups/fly_in_popup.h"

class AdaptiveIAPRewardSlot;
class Text;

/// The popup of the timed live-ops offer. It has two views: one for the offer that only money buys, and one for the
/// offer that videos earn.
class AdaptiveIAPPopup : public FlyInPopup {
public:
    /// The ally has become free for good.
    static inline Event<> OnBotPurchased;

    static std::string DiscountText(const AdaptiveIAPUserWiseData& offer);
    static std::string TimeLeftText(const AdaptiveIAPUserWiseData& offer);

    void Show(const AdaptiveIAPUserWiseData& offer, UserWiseEventType eventType);
    /// Reopens the saved offer, if it has been shown before.
    void Show();
    /// Closes without a claim, and lets the popup chain go on.
    void Hide();

    /// Whether its slots hold the saved offer, which is of that kind and has not been claimed.
    bool IsOffering(UserWiseEventType kind) const;
    /// Grants the offer. It takes no payment.
    void ClaimRewards();
    void ClaimNoAdsReward();
    /// Uses the offer up and closes, once the fly-ins have ended.
    void AfterClaimClose();
    void AssignIAPAttribute(bool isOfferTaken);

private:
    void Describe(Fields& fields) override;
    void CloseAfterClaim() override { AfterClaimClose(); }

    Ref<AdaptiveIAPRewardSlot> m_rewardSlot;
    Ref<Object> m_rewardsContainer;
    Ref<Text> m_timerText;
    Ref<Text> m_discountText;
    Ref<Object> m_iapButton; ///< With a `NoAdsButton`.

    std::vector<Ref<AdaptiveIAPRewardSlot>> m_rewardSlots;
    std::vector<std::shared_ptr<RewardBase>> m_rewards;
};
