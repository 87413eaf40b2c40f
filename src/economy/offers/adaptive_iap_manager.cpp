#include "economy/offers/adaptive_iap_manager.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "screens/popups/adaptive_iap_popup.h"
#include "services/live_ops/user_wise_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(AdaptiveIAPManager);

using enum UserWiseEventType;

namespace {

constexpr UserWiseEventType kKinds[] = {AdaptiveIAPvsRV, AdaptiveIAP};

bool IsDue(UserWiseEventType kind) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const auto& display =
        kind == AdaptiveIAP ? parameters.UserwiseDisplayIAPPopup : parameters.UserwiseDisplayIAPVSRVPopup;
    return display.Value() && Shortcuts::Get<UserWiseManager>()->IsEventLoaded(kind);
}

/// The save has room for one offer, so a kind may still be loaded after the other has replaced its offer, or after
/// that offer has ended.
bool IsSaved(UserWiseEventType kind) {
    const auto& offer = Shortcuts::SaveData().IAPUserWiseData;
    return offer && offer->UserWiseEventType == kind && DateTime::Now() < offer->PopupEndTime;
}

} // namespace

void AdaptiveIAPManager::Describe(Fields& fields) {
    fields.Required("m_adaptiveIAPViewName", m_adaptiveIAPViewName);
    fields.Required("m_adaptiveIAPVSRVViewName", m_adaptiveIAPVSRVViewName);
    fields.Required("NoAdsRewardTexture", NoAdsRewardTexture);
    fields.Required("P2BotRewardTexture", P2BotRewardTexture);
}

void AdaptiveIAPManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

bool AdaptiveIAPManager::CheckForAdaptiveIAP() const {
    return std::ranges::any_of(kKinds, [](UserWiseEventType kind) { return IsDue(kind) && IsSaved(kind); });
}

void AdaptiveIAPManager::ShowIAPPopupWithDelay() {
    LobbyFloor::Ask(
        LobbyFloor::Turn::Offer, this, [this] { return CheckForAdaptiveIAP(); }, [this] { ShowIAPPopup(); });
}

void AdaptiveIAPManager::ShowIAPPopup() {
    for (const UserWiseEventType kind : kKinds) {
        if (!IsDue(kind))
            continue;
        Shortcuts::Get<UserWiseManager>()->ConsumeEvent(kind);
        if (IsSaved(kind))
            ShowSavedOffer(kind);
    }
}

void AdaptiveIAPManager::ShowSavedOffer(UserWiseEventType kind) {
    const std::shared_ptr<AdaptiveIAPUserWiseData> offer = Shortcuts::SaveData().IAPUserWiseData;
    UIViewManager::GetView(kind == AdaptiveIAP ? m_adaptiveIAPViewName : m_adaptiveIAPVSRVViewName)
        ->GetComponentInChildren<AdaptiveIAPPopup>(Inactive::Include)
        ->Show(*offer, kind);
    offer->IsIAPPopupShown = true;
}
