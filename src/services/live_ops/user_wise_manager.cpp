/*
 * Sends the player's state to LiveOpsEventsSdk as attributes and turns the events that come back
 * into rewards or a saved offer. Report drives the cycle: it sets attributes, waits, then calls
 * RefreshContent, which may raise OnEventActive and so reach DeserializeGameEventData. From there
 * LoadVideoEvent or LoadOffer checks the payload, writes the save and marks the kind loaded,
 * unless the offer has to wait. ConsumeEvent clears that mark and records the level as taken, so
 * that the next attributes keep the event from being raised again there.
 */
#include "services/live_ops/user_wise_manager.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/stored_moment.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "engine/assets/serial.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/platform/preferences.h"
#include "remote_config/startup/identifiers.h"
#include "remote_config/tuning/player_measures.h"
#include "services/live_ops/event_data.h"
#include "services/live_ops/live_ops_events_sdk.h"

REGISTER_COMPONENT(UserWiseManager);

using enum UserWiseEventType;

namespace {

constexpr float kRefreshDelay = 0.25f; ///< Scaled seconds.

bool IsVideoKind(UserWiseEventType kind) {
    return kind == AdaptiveRV || kind == RvVsRV || kind == GetAllVsGetOne;
}

void SendPlayerAttributes() {
    GameSaveData& save = Shortcuts::SaveData();
    // The index counts from 0, so index 4 is level 5. ConsumeEvent adds the same 1, and the two
    // must agree, or a taken event would not match its level_progression.
    const int progression = Shortcuts::LevelManager().CurrentLevelIndex() + 1;
    const int retention = (DateTime::Now().Date() - StoredMoment(save.FirstGameStartDateTime).Date()).Days();
    const int videos = Preferences::GetInt(kLifetimeRewardedVideosKey);
    Log::Info("UW -> Assigning Attributes: = level_progression {}, retention {}, playtime {}, iap_bought {}, "
              "rv_watched {}, fails {}",
              progression, retention, save.Playtime, save.IAPsBought, videos, save.LevelFailTimes);
    LiveOpsEventsSdk::Get().SetAttributes({{"level_progression", progression},
                                           {"retention", retention},
                                           {"playtime", save.Playtime},
                                           {"iap_bought", save.IAPsBought},
                                           {"rv_watched", videos},
                                           {"fails", save.LevelFailTimes},
                                           {"event_waiting", save.LiveOpsEventWaiting},
                                           {"event_taken", save.LiveOpsEventTaken}});
}

/// Nothing when the calendar has no such day.
std::optional<DateTime> DaysFromNow(int days) {
    const DateTime now = DateTime::Now();
    // Both limits are the whole days left to the ends of the calendar, checked first so that
    // AddDays is not asked for a date out of range. The lower limit is negative.
    if (days > (DateTime{DateTime::kMaxTicks} - now).Days() || days < (DateTime{} - now).Days())
        return std::nullopt;
    return now.AddDays(days);
}

/// The service reports an event again after a restart.
bool IsRunningAs(const AdaptiveIAPUserWiseData& saved, AdaptiveIAPUserWiseData arrived) {
    // The end, the popup flag and the videos watched may differ between a fresh arrival and the
    // offer in progress, so they are copied over before the comparison, which leaves the terms,
    // such as ids, rewards and discount. An offer past its end is not running, even with equal
    // terms.
    arrived.PopupEndTime = saved.PopupEndTime;
    arrived.IsIAPPopupShown = saved.IsIAPPopupShown;
    arrived.RVSwatched = saved.RVSwatched;
    return DateTime::Now() < saved.PopupEndTime && Serial::ToJson(arrived) == Serial::ToJson(saved);
}

/// False when it has to wait, since nobody loses a video that he has watched.
bool StoreOffer(AdaptiveIAPUserWiseData offer) {
    GameSaveData& save = Shortcuts::SaveData();
    const std::shared_ptr<AdaptiveIAPUserWiseData>& saved = save.IAPUserWiseData;
    // Keeping the saved offer preserves its end time and its watched videos; the repeat counts as
    // stored.
    if (saved && IsRunningAs(*saved, offer))
        return true;
    offer.IsIAPPopupShown = saved && saved->IsIAPPopupShown;
    // With 2 videos watched and an hour left, the arrival goes to NextOffer, over any that waited
    // there already, and the result is false. With none watched or the time up, it replaces the
    // saved offer at once.
    const bool isBeingEarned = saved && saved->RVSwatched > 0 && DateTime::Now() < saved->PopupEndTime;
    (isBeingEarned ? save.NextOffer : save.IAPUserWiseData) =
        std::make_shared<AdaptiveIAPUserWiseData>(std::move(offer));
    return !isBeingEarned;
}

} // namespace

void UserWiseManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::INGAME,
                                                       {this, &UserWiseManager::OnAttributesDataSentToUW});
}

void UserWiseManager::OnStart() {
    DEFAULT_USER_ID = Dasko::Sdk::Identifiers::DaskoGamesId();
    LiveOpsEventsSdk& sdk = LiveOpsEventsSdk::Get();
    // The user data and this listener have to be in place before Start, which raises
    // OnSessionInitialized only for the call that begins the session. In a session already begun,
    // the attributes go out on entering INGAME.
    if (!sdk.IsSessionInitialized()) {
        sdk.UserId = Strings::Trim(DEFAULT_USER_ID);
        sdk.EnvironmentStage = LiveOpsEventsSdk::Stage::Live;
        sdk.ApiKey = Shortcuts::Get<LiveOpsSettings>()->ApiKey;
        sdk.OnSessionInitialized.Add(this, &UserWiseManager::OnAttributesDataSentToUW);
    }
    // Also in a session that an earlier game scene began, since its listener went with it.
    sdk.OnEventActive.Add(this, &UserWiseManager::OnGameEventActive);
    sdk.Start();
}

void UserWiseManager::OnUpdate() {
    // Here for all who look at the offer's end.
    if (const auto& offer = Shortcuts::SaveData().IAPUserWiseData)
        StoredMoment(offer->PopupEndTime, TimeSpan::FromDays(offer->OfferTime));
}

bool UserWiseManager::IsEventLoaded(UserWiseEventType kind) const {
    if (IsVideoKind(kind))
        return canPlayRVEvent && m_currentRvEventType == kind;
    return (kind == AdaptiveIAP && canPlayIAPEvent) || (kind == AdaptiveIAPvsRV && canPlayIAPvsRVEvent);
}

void UserWiseManager::MarkEventLoaded(UserWiseEventType kind) {
    if (IsVideoKind(kind))
        m_currentRvEventType = kind;
    SetLoaded(kind, true);
}

void UserWiseManager::ConsumeEvent(UserWiseEventType kind) {
    GameSaveData& save = Shortcuts::SaveData();
    // Waiting level 5 at index 4 becomes taken 5, which holds the event back while the player is
    // on that level. At another index it becomes 0, as the level no longer matches.
    const int level = std::exchange(save.LiveOpsEventWaiting, 0);
    save.LiveOpsEventTaken = level == Shortcuts::LevelManager().CurrentLevelIndex() + 1 ? level : 0;
    SetLoaded(kind, false);
}

void UserWiseManager::EndOffer() {
    std::shared_ptr<AdaptiveIAPUserWiseData>& saved = Shortcuts::SaveData().IAPUserWiseData;
    // The lobby's button may have led to it before its own popup came.
    if (saved && !IsVideoKind(saved->UserWiseEventType) && IsEventLoaded(saved->UserWiseEventType))
        ConsumeEvent(saved->UserWiseEventType);
    // Moves the waiting offer in and leaves NextOffer null, so it cannot be taken up twice.
    saved = std::exchange(Shortcuts::SaveData().NextOffer, nullptr);
    if (!saved) {
        saved = std::make_shared<AdaptiveIAPUserWiseData>();
        return;
    }
    // The days run from the moment the offer takes its place, not from its arrival. If the
    // calendar has no such day, the end set on arrival stays.
    saved->PopupEndTime = DaysFromNow(saved->OfferTime).value_or(saved->PopupEndTime);
    MarkEventLoaded(saved->UserWiseEventType);
}

// The video kinds share one flag, so clearing it for one of them clears it for all three. A kind
// that is not listed changes nothing.
void UserWiseManager::SetLoaded(UserWiseEventType kind, bool loaded) {
    if (IsVideoKind(kind))
        canPlayRVEvent = loaded;
    else if (kind == AdaptiveIAP)
        canPlayIAPEvent = loaded;
    else if (kind == AdaptiveIAPvsRV)
        canPlayIAPvsRVEvent = loaded;
}

void UserWiseManager::OnAttributesDataSentToUW() {
    StartRoutine(Report(SendPlayerAttributes));
}

void UserWiseManager::AssignRvPopupAttribute(bool taken) {
    StartRoutine(Report([taken] { LiveOpsEventsSdk::Get().SetAttributes({{"took_last_liveops_rv", taken}}); }));
}

void UserWiseManager::AssignIAPPopupAttribute(bool taken) {
    StartRoutine(Report([taken] { LiveOpsEventsSdk::Get().SetAttributes({{"took_last_liveops_iap", taken}}); }));
}

// The send function is taken by value so that it lives in the coroutine after the caller has
// returned. The attributes must be set before RefreshContent, which compares them with the events.
Routine UserWiseManager::Report(std::function<void()> send) {
    co_await EndOfFrame();
    send();
    co_await Seconds(kRefreshDelay);
    LiveOpsEventsSdk::Get().RefreshContent();
}

template <class Data>
void UserWiseManager::LoadVideoEvent(const LiveOpsEvent& event, UserWiseEventType kind) {
    Log::Info("UserWise: Trying To Deserialize Event With Name {}", event.Name);
    Data data;
    data.Deserialize(event.Payload.Json);
    const std::optional<ItemList> items = data.DeserializedData ? data.DeserializedData->Items() : std::nullopt;
    // A frame that did not read, missing items or rejected rewards all end here, with the earlier
    // event and the save untouched.
    if (std::optional<RewardList> rewards = items ? ConvertToAdaptiveReward(*items) : std::nullopt) {
        Shortcuts::Get<AdaptiveRVManager>()->PopupRewards = std::move(*rewards);
        // The saved level goes out as event_waiting, so the event counts as active again after a
        // restart, when the SDK's set of active events is empty.
        Shortcuts::SaveData().LiveOpsEventWaiting = event.LevelProgression;
        MarkEventLoaded(kind);
    }
}

template <class Data>
void UserWiseManager::LoadOffer(const LiveOpsEvent& event, UserWiseEventType kind) {
    constexpr bool kIsForVideos = std::is_same_v<Data, IAPVSRVData>;
    Log::Info("{}: Trying To Deserialize Event With Name {}", kIsForVideos ? "UserWise" : "UserWiseManager",
              event.Name);
    Data data;
    data.Deserialize(event.Payload.Json);
    const auto& frame = data.DeserializedData;
    if (!frame)
        return;
    const auto& items = frame->Items();
    const auto& ids = frame->PlatformIDData;
    if (!items || !ids)
        return;
    std::optional<RewardList> rewards = ConvertToIAPReward(*items);
    if (!rewards && !kIsForVideos)
        Log::Info("UserWiseManager: User Already Posseses Event Rewards, Event Wont Be Shown");
    const std::optional<DateTime> end = DaysFromNow(frame->OfferTime);
    if (!rewards || !end)
        return;

    AdaptiveIAPUserWiseData offer;
    offer.OfferTime = frame->OfferTime;
    offer.PopupEndTime = *end;
    offer.UserWiseEventType = kind;
    offer.AndroidID = ids->AndroidID;
    offer.IOSID = ids->IOSID;
    offer.discountPercentage = frame->DiscountPercentage;
    offer.rewards = std::move(*rewards);
    // IAPFrame has no RewardVideoCount, so an ordinary if would not compile for IAPData.
    if constexpr (kIsForVideos)
        offer.TotalRVsNeededForFreeUnlock = frame->RewardVideoCount;
    Shortcuts::SaveData().LiveOpsEventWaiting = event.LevelProgression;
    // An offer put aside is not marked loaded and raises no OnIAPEventLoaded; EndOffer marks it
    // when its turn comes.
    if (!StoreOffer(std::move(offer)))
        return;
    MarkEventLoaded(kind);
    OnIAPEventLoaded();
}

void UserWiseManager::DeserializeGameEventData(const LiveOpsEvent& event) {
    // An event whose switch is off is dropped without a log line. The SDK has already noted it as
    // active, so it is not raised again until it stops being active or the game restarts.
    const GameParameterList& parameters = Shortcuts::GameParameters();
    if (event.Name == ADAPTIVE_RV_EVENT) {
        if (parameters.UserwiseDisplayRVPopup.Value())
            LoadVideoEvent<RVData>(event, AdaptiveRV);
    } else if (event.Name == RV_VS_RV_EVENT) {
        if (parameters.UserwiseDisplayRVVSRVPopup.Value())
            LoadVideoEvent<RvVsRvData>(event, RvVsRV);
    } else if (event.Name == GET_ONE_VS_ALL_EVENT) {
        if (parameters.UserwiseDisplayGetAllRVPopup.Value())
            LoadVideoEvent<GetOneVsGetAllData>(event, GetAllVsGetOne);
    } else if (event.Name == ADAPTIVE_IAP_EVENT) {
        if (parameters.UserwiseDisplayIAPPopup.Value())
            LoadOffer<IAPData>(event, AdaptiveIAP);
    } else if (event.Name == ADAPTIVE_IAP_VS_RV_EVENT) {
        if (parameters.UserwiseDisplayIAPVSRVPopup.Value())
            LoadOffer<IAPVSRVData>(event, AdaptiveIAPvsRV);
    } else {
        Log::Error("UserWiseManager: Event Type {} Not Handled", event.Name);
    }
}
