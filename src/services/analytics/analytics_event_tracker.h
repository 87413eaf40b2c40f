#pragma once

#include <memory>

#include "engine/base/event.h"

namespace Dasko::Sdk {

class AnalyticsEvent;
struct AdRevenueData;

/// Takes the SDK's events to its services.
class AnalyticsEventTracker {
public:
    /// Raised on the main thread, after the services have had the event.
    static inline Event<const AnalyticsEvent&> EventTracked;

    /// From any thread. Delivery is on the main thread: at once when called there, otherwise with the next frame.
    static void TrackEvent(std::shared_ptr<const AnalyticsEvent> analyticsEvent);
    template <class T, class... Arguments>
    static void Track(const Arguments&... arguments) {
        TrackEvent(std::make_shared<T>(arguments...));
    }
    /// Goes to the analytics services and then the attribution services, on the caller's thread.
    static void TrackAdRevenue(const AdRevenueData& adRevenueData);
};

} // namespace Dasko::Sdk
