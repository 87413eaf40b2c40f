#pragma once

#include "core/save/game_enums.h"
#include "engine/scene/component.h"

struct LiveOpsEvent;

/// Tells the live-ops service about the player, and turns its events into offers: rewards for one of the three video
/// popups, or the timed offer in the save. An event is loaded from its arrival until a popup manager consumes it.
class UserWiseManager : public Component {
public:
    static constexpr std::string_view ADAPTIVE_RV_EVENT = "rewarded_video_popup";
    static constexpr std::string_view RV_VS_RV_EVENT = "rv_vs_rv";
    static constexpr std::string_view GET_ONE_VS_ALL_EVENT = "get_one_vs_all";
    static constexpr std::string_view ADAPTIVE_IAP_EVENT = "iap_offer_popup";
    static constexpr std::string_view ADAPTIVE_IAP_VS_RV_EVENT = "iap_vs_rv";

    /// A timed offer has been put in the save.
    static inline Event<> OnIAPEventLoaded;

    bool IsEventLoaded(UserWiseEventType kind) const;
    /// The three kinds of video event share one place, so each replaces the others.
    void MarkEventLoaded(UserWiseEventType kind);
    void ConsumeEvent(UserWiseEventType kind);
    /// When the saved offer has been earned or is over. The one that waited for it takes its place.
    void EndOffer();

    /// Each reports whether the player took the last popup of its sort.
    void AssignRvPopupAttribute(bool taken);
    void AssignIAPPopupAttribute(bool taken);
    void AssignAttributesAfterLevel() { OnAttributesDataSentToUW(); }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void SetLoaded(UserWiseEventType kind, bool loaded);

    void OnAttributesDataSentToUW();
    /// Sends at the end of the frame, and has the events looked at again a moment later.
    Routine Report(std::function<void()> send);

    void OnGameEventActive(const LiveOpsEvent& event) { DeserializeGameEventData(event); }
    void DeserializeGameEventData(const LiveOpsEvent& event);
    template <class Data>
    void LoadVideoEvent(const LiveOpsEvent& event, UserWiseEventType kind);
    template <class Data>
    void LoadOffer(const LiveOpsEvent& event, UserWiseEventType kind);

    std::string DEFAULT_USER_ID = "unknown";
    bool canPlayRVEvent = false;
    bool canPlayIAPEvent = false;
    bool canPlayIAPvsRVEvent = false;
    UserWiseEventType m_currentRvEventType = UserWiseEventType::None;
};
