/*
 * Defines the events for the launch, sessions, SDK start, sound and network. Each constructor sets
 * a design name, and all but the launch add properties first. The three built on SessionEvent can
 * be held back from an interface; the other three derive from ListedEvent directly and are not.
 */
#pragma once

#include <algorithm>
#include <fmt/format.h>

#include "services/analytics/events/listed_event.h"

namespace Dasko::Sdk {

/// The publisher's own analytics keep their own sessions, so their older interface is not told of these.
class SessionEvent : public ListedEvent {
public:
    void TrackThroughIAnalytics(IAnalytics& implementer, bool isForwardingToDaskoAnalytics) const override {
        if (!isForwardingToDaskoAnalytics)
            ListedEvent::TrackThroughIAnalytics(implementer, false);
    }

protected:
    SessionEvent() : ListedEvent("session_event") {}
};

struct GameLaunched final : SessionEvent {
    GameLaunched() { SetDesign("GameLaunched"); }
};

struct SessionStarted final : SessionEvent {
    SessionStarted(int number, float offlineMinutes) {
        Add("SessionNumber", number);
        Add("OfflineTime", offlineMinutes);
        // Session 3 after 90 minutes away gives Session:3:Started with the value 90.
        SetDesign(fmt::format("Session:{0}:Started", number), offlineMinutes);
    }
};

struct SessionPlayed final : SessionEvent {
    SessionPlayed(int number, std::int64_t seconds) {
        Add("SessionNumber", number);
        Add("SessionLength", seconds);
        // A float holds whole seconds exactly up to 16,777,216; the property keeps the full
        // integer.
        SetDesign(fmt::format("Session:{0}:Played", number), static_cast<float>(seconds));
    }
};

struct DaskoTolvaInitialized final : ListedEvent {
    explicit DaskoTolvaInitialized(std::int64_t seconds) : ListedEvent("system_event") {
        Add("TotalGameplaySeconds", seconds);
        // A negative total becomes 0 in the design form, while the property keeps it as it came.
        SetDesign("DaskoTolva_Initialized", std::max(0.f, static_cast<float>(seconds)));
    }
};

struct AudioMuteStatus final : ListedEvent {
    explicit AudioMuteStatus(bool muted) : ListedEvent("system_event") {
        Add("MuteStatus", muted ? "muted" : "unmuted");
        // The state is part of the name, not a value, so muting and unmuting are two design
        // events.
        SetDesign(muted ? "Audio:Muted" : "Audio:Unmuted");
    }
};

struct NetworkReachability final : ListedEvent {
    explicit NetworkReachability(bool reachable) : ListedEvent("system_event") {
        Add("Reachability", reachable ? "reachable" : "unreachable");
        SetDesign(reachable ? "NetworkReachability:Reachable" : "NetworkReachability:NotReachable");
    }
};

} // namespace Dasko::Sdk
