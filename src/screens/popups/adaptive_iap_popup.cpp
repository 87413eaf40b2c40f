#include "screens/popups/adaptive_iap_popup.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/common/ad_widgets.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "screens/popups/offer_buttons.h"
#include "screens/popups/reward_slots.h"
#include "services/live_ops/user_wise_manager.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(AdaptiveIAPPopup);

void AdaptiveIAPPopup::Describe(Fields& fields) {
    FlyInPopup::Describe(fields);
    fields.Required("m_rewardSlot", m_rewardSlot);
    fields.Required("m_rewardsContainer", m_rewardsContainer);
    fields.Required("m_timerText", m_timerText);
    fields.Required("m_discountText", m_discountText);
    fields.Required("m_iapButton", m_iapButton);
    fields.Operation("Hide", this, &AdaptiveIAPPopup::Hide);
    fields.Operation("AssignIAPAttribute", this, &AdaptiveIAPPopup::AssignIAPAttribute);
}

std::string AdaptiveIAPPopup::DiscountText(const AdaptiveIAPUserWiseData& offer) {
    return fmt::format("-{0}%", std::int64_t{100} - Math::TruncateToInt(offer.discountPercentage * 100));
}

std::string AdaptiveIAPPopup::TimeLeftText(const AdaptiveIAPUserWiseData& offer) {
    const TimeSpan left = std::max(offer.PopupEndTime - DateTime::Now(), TimeSpan{});
    return I18n::GetString("live_ops_time_left", left.Days(), left.Hours());
}

void AdaptiveIAPPopup::Show(const AdaptiveIAPUserWiseData& offer, UserWiseEventType /*eventType*/) {
    m_discountText->SetText(DiscountText(offer));
    m_timerText->SetText(TimeLeftText(offer));
    m_rewards = offer.rewards;
    RebuildSlots(m_rewardSlots, m_rewardSlot, m_rewardsContainer, m_rewards);
    Open();
}

void AdaptiveIAPPopup::Show() {
    // A copy, since showing can complete the offer and take it out of the save.
    if (const auto offer = Shortcuts::SaveData().IAPUserWiseData; offer && offer->IsIAPPopupShown)
        Show(*offer, offer->UserWiseEventType);
}

void AdaptiveIAPPopup::Hide() {
    if (!HasEverythingArrived())
        return;
    UIViewManager::ShowView(OpenIAPPopupButton::kViewName);
    if (GetUIView()->IsHiding())
        return;
    GetUIView()->Hide();
    Shortcuts::Get<DynamicPopupManager>()->ShowEndOfLevelScreen();
}

bool AdaptiveIAPPopup::IsOffering(UserWiseEventType kind) const {
    const auto& offer = Shortcuts::SaveData().IAPUserWiseData;
    return IsUndecided() && offer && offer->UserWiseEventType == kind && offer->rewards == m_rewards;
}

void AdaptiveIAPPopup::ClaimRewards() {
    ClaimSlots(m_rewardSlots);
}

void AdaptiveIAPPopup::ClaimNoAdsReward() {
    m_iapButton->GetComponent<NoAdsButton>()->OnNoAdsAcquired();
    AfterClaimClose();
}

void AdaptiveIAPPopup::AfterClaimClose() {
    if (!HasEverythingArrived() || !GetUIView()->IsVisible() || GetUIView()->IsHiding())
        return;
    Shortcuts::Get<InputBlocker>()->SetInputBlocked(false);
    Shortcuts::Get<UserWiseManager>()->EndOffer();
    if (!Shortcuts::SaveData().IAPUserWiseData->IsIAPPopupShown)
        UIViewManager::HideView(OpenIAPPopupButton::kViewName);
    GetUIView()->Hide();
}

void AdaptiveIAPPopup::AssignIAPAttribute(bool isOfferTaken) {
    Shortcuts::Get<UserWiseManager>()->AssignIAPPopupAttribute(isOfferTaken);
}
