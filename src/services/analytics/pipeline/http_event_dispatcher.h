#pragma once

#include "remote_config/sdk_configuration/foundation/http_request_layer.h"
#include "services/analytics/pipeline/event_record.h"

namespace Dasko::Sdk {

class ILogger;
class IMetricRecorder;
struct MetricLabel;

struct EventDispatchResult {
    bool EventIsValid = true;
    bool IsSuccessful = false;
    std::string ErrorMessage = {};
    bool IsNetworkFailure = false; ///< The only failure after which a record is kept.

    static EventDispatchResult Success() { return {.IsSuccessful = true}; }
    static EventDispatchResult NetworkFailure(std::string message) {
        return {.ErrorMessage = std::move(message), .IsNetworkFailure = true};
    }
    static EventDispatchResult OtherError(std::string message) { return {.ErrorMessage = std::move(message)}; }
    static EventDispatchResult InvalidEvent(std::string message) {
        return {.EventIsValid = false, .ErrorMessage = std::move(message)};
    }

    std::string ToString() const;
};

/// Posts records to the collector, each on a worker.
class HttpEventDispatcher {
public:
    static constexpr const char* kClientName = "sdk.dasko_analytics";
    static constexpr size_t kMaxPayloadCharacters = 32768;
    // These are wall time, so tests change them.
    static inline HttpRetryDelay RetryDelay;
    static inline double AttemptSeconds = 10;

    /// From HOLDFAST_ANALYTICS_HOST, or else the manifest. Empty when there is none, or none that may be used.
    static std::string HostFromSettings();
    /// A record's name and category.
    static std::vector<MetricLabel> LabelsOf(const RuntimeAnalyticsEvent& record);

    explicit HttpEventDispatcher(std::string host);

    bool HasHost() const { return !m_host.empty(); }
    const std::string& Host() const { return m_host; }
    /// The engine's end cancels it too.
    Task<EventDispatchResult> DispatchEvent(RuntimeAnalyticsEvent record, CancellationToken cancellationToken = {});

private:
    EventDispatchResult ResultOf(const HttpRequestExecutionException& failure) const;
    void CountFailure(const RuntimeAnalyticsEvent& record, std::string_view cause,
                      std::optional<int> status = {}) const;

    std::string m_host;
    std::shared_ptr<IMetricRecorder> m_eventDispatchedMetricRecorder;
    std::shared_ptr<IMetricRecorder> m_eventDispatchFailedMetricRecorder;
    std::shared_ptr<ILogger> m_logger;
};

} // namespace Dasko::Sdk
