/*
 * Chooses at most one popup for the lobby after a victory and shows it when its turn comes. With a
 * popup due, it leaves a request with `LobbyFloor`; otherwise the dynamic chain starts at once.
 * Whether a popup is due depends on its settings, on the player's state and on the save record
 * kept under its `UniqueId`. Showing updates that record, which starts the next cooldown, and arms
 * the view so that closing it resumes the dynamic chain.
 */
#include "screens/popups/popup_manager.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "core/time/stored_moment.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "remote_config/tuning/player_segmentation.h"
#include "screens/popups/dynamic_popup_manager.h"
#include "screens/shop/pack_offers.h"
#include "services/ads/ad_manager.h"
#include "services/analytics/dasko_tolva.h"
#include "services/rating/rating_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(PopupManager, -1000);

using enum PopupManager::PopupType;
using PopupSettings = PopupManager::PopupSettings;

namespace {

int LevelIndex() {
    return Shortcuts::LevelManager().CurrentLevelIndex();
}

PopupSaveData& RecordOf(const PopupSettings& popup) {
    // `try_emplace` leaves an existing record alone, so only a popup that is new to the save
    // starts from the present moment.
    return Shortcuts::SaveData().PopupData.try_emplace(popup.UniqueId, PopupSaveData{DateTime::Now()}).first->second;
}

int CooldownMinutes(const PopupSettings& popup) {
    if (const auto segmentation = Shortcuts::Get<PlayerSegmentation>();
        segmentation && segmentation->IsSegmentEnabled()) {
        const auto& treatment = Shortcuts::SaveData().SegmentationTreatment;
        // An enabled segment overrides the popup's own cooldown by a word in its id: "vip_popup"
        // takes the VIP value. An id with both words would take it too, as it is tested first.
        if (popup.UniqueId.find("vip") != std::string::npos)
            return treatment.VipPopupCoolDown;
        if (popup.UniqueId.find("starter") != std::string::npos)
            return treatment.StarterPackCoolDown;
    }
    return popup.Cooldown;
}

bool IsCoolingDown(const PopupSettings& popup) {
    PopupSaveData& record = RecordOf(popup);
    const double elapsed = (DateTime::Now() - StoredMoment(record.LastAppearance)).TotalMinutes();
    // A popup that has not appeared yet waits for its first cooldown, later ones for the regular
    // one. With 30 minutes set, 29.5 still blocks and 30 does not.
    if (record.TodayAppearanceCount == 0)
        return popup.FirstCooldown.Parameter() && elapsed < popup.FirstCooldown.GetValue();
    // The popup's own parameter is the switch here: without it, a segment's cooldown does not
    // apply either.
    return popup.Cooldown.Parameter() && elapsed < CooldownMinutes(popup);
}

bool IsMissingAds() {
    // Being offline matters only to players who would see ads, so holders of the no-ads product
    // are left out.
    return Shortcuts::Get<AdManager>()->LastNetworkReachability() == Reachability::NotReachable &&
           !Shortcuts::Get<ProductHoldings>()->HoldsNoAds();
}

bool IsPopupValid(PopupManager::PopupType type) {
    GameSaveData& save = Shortcuts::SaveData();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const ProductHoldings& holdings = *Shortcuts::Get<ProductHoldings>();
    switch (type) {
    case RATE_GAME:
        return !Shortcuts::Get<RatingManager>()->HasAlreadyAsked();
    case VIP_POPUP:
        return !holdings.Holds(Products::kVipSubscription);
    case STARTER_PACK:
        // With a duration of 48 hours the pack is valid until just before 48 hours have passed
        // since the first start.
        return !holdings.Holds(Products::kStarterPack) &&
               StoredMoment(save.FirstGameStartDateTime).AddHours(parameters.StarterPackDurationHours.Value()) >
                   DateTime::Now();
    case NETWORK_REMINDER:
        return IsMissingAds() && save.NetworkReminderClaimCount < parameters.NetworkReminderMaxClaim.Value();
    case SURVEY:
        return !save.ShownSurvey;
    case PLANE_MODE_REMINDER:
        return IsMissingAds();
    case WHEEL_OF_FORTUNE:
        return !save.ShownWheelOfFortune;
    }
    // List entries beyond the named types have no condition of their own and pass.
    return true;
}

bool IsDue(const PopupSettings& popup, PopupManager::PopupType type) {
    if (popup.Enabled.Parameter() && !popup.Enabled.GetValue())
        return false;
    // With 3 required, a level index of 2 is too early and 3 is enough.
    if (popup.LevelRequired.Parameter() && LevelIndex() < popup.LevelRequired.GetValue())
        return false;
    return !IsCoolingDown(popup) && IsPopupValid(type);
}

/// The lobby in which the missions' button first appears is left to them.
bool AreMissionsIntroduced() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // Equality holds the popups back at that one level index; they return with the next.
    return parameters.EnableDailyMissions.Value() && LevelIndex() == parameters.ShowAfterLevelIndex.Value();
}

void OpenView(const PopupSettings& popup) {
    // The origin is set before the view comes up, so that it is in place when the screen opens.
    if (popup.UniqueId == "vip_popup")
        UnlockVipButton::FullscreenOrigin = EFullscreenOrigin::POPUP;
    else if (popup.UniqueId == "starter_pack_popup")
        StarterPackPopup::FullscreenOrigin = EFullscreenOrigin::POPUP;
    DaskoTolva::Bridge().TrackDesignEvent("Popup_Suggested:" + popup.UniqueId, 0);
    // `Hide` uses the arming up, so it is renewed at each showing. The search includes inactive
    // objects.
    UIViewManager::ShowView(popup.ViewName)
        ->GetComponentInChildren<FullScreenPopup>(Inactive::Include)
        ->CheckPopupAfterClose();
}

} // namespace

void PopupSettings::Describe(Fields& fields) {
    fields.Required("UniqueId", UniqueId);
    fields.Optional("ViewName", ViewName);
    fields.Optional("OnCall", OnCall);
    fields.Optional("Enabled", Enabled);
    fields.Optional("Cooldown", Cooldown);
    fields.Optional("FirstCooldown", FirstCooldown);
    fields.Optional("LevelRequired", LevelRequired);
    fields.Optional("Priority", Priority);
}

void PopupManager::Describe(Fields& fields) {
    fields.Optional("m_popupSettings", m_popupSettings);
}

void PopupManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    // The first cooldowns run from here.
    for (const PopupSettings& popup : m_popupSettings)
        RecordOf(popup);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &PopupManager::OnEnterLobby});
}

void PopupManager::OnEnterLobby(EGameState /*newState*/, EGameState oldState) {
    if (oldState != EGameState::VICTORY)
        return;
    // The popup is not fixed here. Both callbacks pick afresh, so one that has been bought or
    // shown in the meantime does not open by mistake.
    if (!GetBestSuitedPopup())
        Shortcuts::Get<DynamicPopupManager>()->CheckDynamicPopupAvailable();
    else
        LobbyFloor::Ask(
            LobbyFloor::Turn::Popup, this, [this] { return !AreMissionsIntroduced() && GetBestSuitedPopup(); },
            [this] { ShowPopup(GetBestSuitedPopup()); });
}

const PopupSettings* PopupManager::GetPopup(PopupType type) const {
    const auto index = static_cast<std::size_t>(type);
    return index < m_popupSettings.size() ? &m_popupSettings[index] : nullptr;
}

const PopupSettings* PopupManager::GetBestSuitedPopup() const {
    const PopupSettings* best = nullptr;
    for (std::size_t index = 0; index < m_popupSettings.size(); ++index) {
        const PopupSettings& popup = m_popupSettings[index];
        // On equal priority the later entry wins: with 5, 8 and 8 the third is chosen.
        if (IsDue(popup, static_cast<PopupType>(index)) &&
            (!best || popup.Priority.GetValue() >= best->Priority.GetValue()))
            best = &popup;
    }
    return best;
}

bool PopupManager::ShowPopup(const PopupSettings* settings) {
    // While the piggy bank is showing, nothing is recorded, so the popup stays due.
    if (const Ref<UIView> piggyBank = UIViewManager::GetGetAliveView("PiggyBankFullscreen");
        piggyBank && piggyBank->IsShowing())
        return false;
    if (!settings) {
        Shortcuts::Get<DynamicPopupManager>()->CheckDynamicPopupAvailable();
        return false;
    }
    // Repeated here for callers that come without a lobby request, such as
    // `TryShowPlaneModeReminder`.
    if (AreMissionsIntroduced())
        return false;

    // Recorded only after the refusals above, so a declined showing uses up no cooldown. The
    // raised count also ends the first cooldown's rule.
    PopupSaveData& record = RecordOf(*settings);
    ++record.TodayAppearanceCount;
    ++record.AppearanceCount;
    record.LastAppearance = DateTime::Now();
    if (!settings->ViewName.Name.empty())
        OpenView(*settings);
    // Runs for entries with a view as well, after the view has been opened.
    settings->OnCall();
    return true;
}

bool PopupManager::TryShowPlaneModeReminder() {
    const PopupSettings* reminder = GetPopup(PLANE_MODE_REMINDER);
    // This goes past `IsDue`: switch, level, cooldown and network are not asked about, only the
    // count.
    return reminder && RecordOf(*reminder).TodayAppearanceCount == 0 && ShowPopup(reminder);
}
