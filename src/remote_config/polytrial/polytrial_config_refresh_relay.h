#pragma once

#include <vector>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "remote_config/polytrial/polytrial_response_data.h"

namespace Dasko::Sdk {
class AnalyticsEvent;
}

namespace DaskoGames::Vireo {

/// Asks for a fresh configuration a little after an analytics event that may have moved the player to another segment,
/// when the server has had time to hear of it. A burst of such events gives one request.
class PolytrialConfigRefreshRelay : public Referable {
public:
    static constexpr double RefreshDelay = 5; ///< Real seconds.
    /// Of the events that report a request for the configuration. Those never ask for another, or "*" would do so for
    /// ever.
    static constexpr const char* kRequestCategory = "remote_configuration_fetch_event";

    PolytrialConfigRefreshRelay();
    ~PolytrialConfigRefreshRelay() override;

    Event<> ConfigRefreshRequested;
    std::vector<AnalyticsEventPredicate> EventPredicatesForRefresh;

private:
    void OnEventTracked(const Dasko::Sdk::AnalyticsEvent& event);
    Task<> RequestRefreshLater(CancellationToken token);

    CancellationSource m_refreshCancellationTokenSource;
};

} // namespace DaskoGames::Vireo
