/*
 * Hands each event to the analytics services on the main thread and then to the listeners, and
 * passes ad revenue on directly.
 */
#include "services/analytics/analytics_event_tracker.h"

#include "engine/async/task.h"
#include "services/analytics/analytics_services.h"

namespace Dasko::Sdk {

void AnalyticsEventTracker::TrackEvent(std::shared_ptr<const AnalyticsEvent> analyticsEvent) {
    // The posted lambda shares ownership of the event until it runs; the repeated call then passes
    // this check.
    if (!MainThread::IsCurrent())
        return MainThread::Post([event = std::move(analyticsEvent)] { TrackEvent(event); });
    for (const auto& service : SdkServices::Analytics)
        service->TrackEvent(*analyticsEvent);
    EventTracked(*analyticsEvent);
}

void AnalyticsEventTracker::TrackAdRevenue(const AdRevenueData& adRevenueData) {
    for (const auto& service : SdkServices::Analytics)
        service->TrackAdRevenue(adRevenueData);
    for (const auto& service : SdkServices::Attribution)
        service->TrackAdRevenue(adRevenueData);
}

} // namespace Dasko::Sdk
