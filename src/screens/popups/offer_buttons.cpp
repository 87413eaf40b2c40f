/*
 * Two buttons serve the one timed offer that the save holds. The first counts watched videos and
 * claims the rewards when the total is reached. The second shows the time left and opens the view
 * that fits the kind of offer, or hides itself when there is nothing to return to. Both work on
 * the saved offer directly, so a change made by one is what the other reads.
 */
#include "screens/popups/offer_buttons.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/popups/adaptive_iap_popup.h"
#include "services/live_ops/user_wise_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(AdaptiveIAPRVButton);
REGISTER_COMPONENT(OpenIAPPopupButton);

using enum UserWiseEventType;

namespace {

// Returns the save's own pointer, which is null without an offer, so test it before use.
std::shared_ptr<AdaptiveIAPUserWiseData>& SavedOffer() {
    return Shortcuts::SaveData().IAPUserWiseData;
}

bool IsSaved(UserWiseEventType kind) {
    return SavedOffer() && SavedOffer()->UserWiseEventType == kind;
}

} // namespace

void AdaptiveIAPRVButton::Describe(Fields& fields) {
    RewardedAdButton::Describe(fields);
    fields.Required("m_rVClaimButtonText", m_rVClaimButtonText);
    fields.Required("m_adaptiveIAPPopup", m_adaptiveIAPPopup);
    fields.Operation("OnRVClaimed", this, &AdaptiveIAPRVButton::OnRVClaimed);
}

bool AdaptiveIAPRVButton::HasOffer() const {
    // True has to mean that the save holds an offer, since three methods dereference it on this
    // answer alone.
    return m_adaptiveIAPPopup->IsOffering(AdaptiveIAPvsRV);
}

void AdaptiveIAPRVButton::OnShow() {
    RewardedAdButton::OnShow();
    UpdateRVClaimButtonText();
    HandleRVCalculation();
}

void AdaptiveIAPRVButton::OnRVClaimed() {
    // The count goes up first, so that the text and the claim see the new number: with 3 needed,
    // 2/3 becomes 3/3 and claims.
    IncreaseRVCount();
    UpdateRVClaimButtonText();
    HandleRVCalculation();
}

void AdaptiveIAPRVButton::IncreaseRVCount() {
    if (HasOffer())
        ++SavedOffer()->RVSwatched;
}

void AdaptiveIAPRVButton::UpdateRVClaimButtonText() {
    if (HasOffer())
        m_rVClaimButtonText->SetText(
            fmt::format("{}/{}", SavedOffer()->RVSwatched, SavedOffer()->TotalRVsNeededForFreeUnlock));
}

void AdaptiveIAPRVButton::HandleRVCalculation() {
    // Run on showing as well as after a video, so a full count that was saved earlier still leads
    // to the claim.
    if (HasOffer() && SavedOffer()->RVSwatched >= SavedOffer()->TotalRVsNeededForFreeUnlock)
        m_adaptiveIAPPopup->ClaimRewards();
}

void OpenIAPPopupButton::Describe(Fields& fields) {
    fields.Required("m_timerText", m_timerText);
    fields.Required("m_discountText", m_discountText);
    fields.Required("m_adaptiveIAPViewName", m_adaptiveIAPViewName);
    fields.Required("m_adaptiveIAPVSRVViewName", m_adaptiveIAPVSRVViewName);
    fields.Required("m_uIDiscount", m_uIDiscount);
    fields.Required("m_uINoDiscount", m_uINoDiscount);
    fields.Operation("OnClick", this, &OpenIAPPopupButton::OnClick);
}

void OpenIAPPopupButton::OnCreate() {
    AwayInDefeat::OnCreate();
    UserWiseManager::OnIAPEventLoaded.Add(this, &OpenIAPPopupButton::UpdateIAPData);
}

void OpenIAPPopupButton::HandleOnShow() {
    // A function rather than a value, because `EndOffer` may change the save between the two
    // questions.
    const auto isShown = [] { return SavedOffer() && SavedOffer()->IsIAPPopupShown; };
    if (isShown() && DateTime::Now() >= SavedOffer()->PopupEndTime)
        Shortcuts::Get<UserWiseManager>()->EndOffer();
    isShown() ? UpdateIAPData() : GetUIView()->Hide(true);
}

void OpenIAPPopupButton::UpdateIAPData() {
    if (!SavedOffer())
        return;
    // The discount parts belong to one kind and the plain part to the other. For a different kind
    // they stay as they were, and only the timer changes.
    if (const bool hasDiscount = IsSaved(AdaptiveIAP); hasDiscount || IsSaved(AdaptiveIAPvsRV)) {
        m_uIDiscount->SetActive(hasDiscount);
        m_uINoDiscount->SetActive(!hasDiscount);
        m_discountText->Owner().SetActive(hasDiscount);
        m_discountText->SetText(AdaptiveIAPPopup::DiscountText(*SavedOffer()));
    }
    m_timerText->SetText(AdaptiveIAPPopup::TimeLeftText(*SavedOffer()));
}

void OpenIAPPopupButton::OnClick() {
    // The offer may have ended while the button stood there.
    HandleOnShow();
    // The kind is read again after the refresh, so an offer that has just been cleared opens no
    // view.
    if (IsSaved(AdaptiveIAP) || IsSaved(AdaptiveIAPvsRV)) {
        UIViewManager::GetView(IsSaved(AdaptiveIAP) ? m_adaptiveIAPViewName : m_adaptiveIAPVSRVViewName)
            ->GetComponentInChildren<AdaptiveIAPPopup>(Inactive::Include)
            ->Show();
    }
}
