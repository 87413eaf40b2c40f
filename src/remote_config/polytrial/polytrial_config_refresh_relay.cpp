/*
 * Turns tracked analytics events into a delayed refresh request. Each matching event cancels the
 * wait that the one before it started, and starts its own.
 */
#include "remote_config/polytrial/polytrial_config_refresh_relay.h"

#include <algorithm>

#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_event_tracker.h"

namespace DaskoGames::Vireo {

PolytrialConfigRefreshRelay::PolytrialConfigRefreshRelay() {
    Dasko::Sdk::AnalyticsEventTracker::EventTracked.Add(this, &PolytrialConfigRefreshRelay::OnEventTracked);
}

PolytrialConfigRefreshRelay::~PolytrialConfigRefreshRelay() {
    // A wait that is still pending then throws at its token check and does not touch the destroyed
    // relay.
    m_refreshCancellationTokenSource.Cancel();
}

void PolytrialConfigRefreshRelay::OnEventTracked(const Dasko::Sdk::AnalyticsEvent& event) {
    const std::string name = event.EventName();
    const auto matches = [&](const AnalyticsEventPredicate& predicate) {
        return predicate.Match(name, event.EventCategory());
    };
    if (event.EventCategory() == kRequestCategory || std::ranges::none_of(EventPredicatesForRefresh, matches))
        return;
    // The delay counts from the last match: events at 0 and 3 seconds give one request at 8
    // seconds.
    m_refreshCancellationTokenSource.Cancel();
    m_refreshCancellationTokenSource = {};
    RequestRefreshLater(m_refreshCancellationTokenSource.Token());
}

Task<> PolytrialConfigRefreshRelay::RequestRefreshLater(CancellationToken token) {
    co_await Delay(RefreshDelay, token);
    token.ThrowIfCancelled();
    ConfigRefreshRequested();
}

} // namespace DaskoGames::Vireo
