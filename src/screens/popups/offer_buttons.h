#pragma once

#include "screens/lobby/lobby_controls.h"
#include "services/ads/rewarded_ad_button.h"

class AdaptiveIAPPopup;
class Text;

/// Counts the videos that earn the timed offer, and claims it with the last. The count is in the save.
class AdaptiveIAPRVButton : public RewardedAdButton {
public:
    void OnRVClaimed();
    void IncreaseRVCount();
    void UpdateRVClaimButtonText();
    void HandleRVCalculation();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    bool HasOffer() const;

    Ref<Text> m_rVClaimButtonText;
    Ref<AdaptiveIAPPopup> m_adaptiveIAPPopup;
};

/// The lobby's way back to the timed offer. Whenever it is shown it decides whether to stay, and clears away an offer
/// that has ended.
class OpenIAPPopupButton : public AwayInDefeat {
public:
    static constexpr std::string_view kViewName = "OpenIAPPopupButton";

    void OnClick();
    void UpdateIAPData();
    void HandleOnShow();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override { HandleOnShow(); }

    Ref<Text> m_timerText;
    Ref<Text> m_discountText;
    std::string m_adaptiveIAPViewName;
    std::string m_adaptiveIAPVSRVViewName;
    Ref<Object> m_uIDiscount;
    Ref<Object> m_uINoDiscount;
};
