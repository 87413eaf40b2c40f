#include "services/analytics/pipeline/http_event_dispatcher.h"

#include <cstdlib>
#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/base/strings.h"
#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/startup/manifest.h"
#include "remote_config/startup/metrics.h"

namespace Dasko::Sdk {
namespace {

constexpr const char* EventNameMetricLabel = "event_name";
constexpr const char* EventCategoryMetricLabel = "event_category";
constexpr const char* StatusCodeMetricLabel = "status_code";

constexpr int kRetries = 2;
constexpr int kFirstServerError = 500;

size_t CharacterCount(std::string_view utf8) {
    return static_cast<size_t>(std::ranges::count_if(utf8, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

} // namespace

std::string EventDispatchResult::ToString() const {
    if (IsSuccessful)
        return "Success";
    return fmt::format("{}{}{}", EventIsValid ? "" : "Event is invalid. ", IsNetworkFailure ? "Network failure. " : "",
                       ErrorMessage);
}

std::string HttpEventDispatcher::HostFromSettings() {
    const char* fromEnvironment = std::getenv("HOLDFAST_ANALYTICS_HOST");
    const auto fromManifest = DaskoTolvaManifestConfiguration::TryGetString({"analytics", "host"});
    const std::string address(Strings::Trim(fromEnvironment ? fromEnvironment : fromManifest.value_or("")));
    if (IsAllowedHttpAddress(address))
        return address.substr(0, address.find_first_of("/?#", address.find("://") + 3));
    if (!address.empty())
        LoggerFactory::Create(typeid(HttpEventDispatcher))
            ->LogError("The collector's address must be https, or http on this machine; no event will be sent.");
    return {};
}

MetricLabels HttpEventDispatcher::LabelsOf(const RuntimeAnalyticsEvent& record) {
    return {{EventNameMetricLabel, record.EventName}, {EventCategoryMetricLabel, record.EventCategory}};
}

HttpEventDispatcher::HttpEventDispatcher(std::string host)
    : m_host(std::move(host)), m_eventDispatchedMetricRecorder(IMetricRecorderFactory::Default().CreateCounter(
                                   "sdk.analytics.event.dispatched", "", {})),
      m_eventDispatchFailedMetricRecorder(
          IMetricRecorderFactory::Default().CreateCounter("sdk.analytics.event.fail", "", {})),
      m_logger(LoggerFactory::Create(kClientName)) {}

Task<EventDispatchResult> HttpEventDispatcher::DispatchEvent(RuntimeAnalyticsEvent record,
                                                             CancellationToken cancellationToken) {
    const auto payload = DaskoAnalyticsJsonSerializer::SerializeForSend(record.ToDictionary());
    if (!payload) {
        m_eventDispatchFailedMetricRecorder->Record(1, LabelsOf(record));
        co_return EventDispatchResult::InvalidEvent("Could not serialize data");
    }
    if (const size_t length = CharacterCount(*payload); length > kMaxPayloadCharacters) {
        CountFailure(record, "EventTooBig");
        co_return EventDispatchResult::InvalidEvent(fmt::format("Event size too large: {0}", length));
    }

    const HttpJsonPost post{m_host, "/appevent", *payload, kRetries, AttemptSeconds, RetryDelay};
    const auto send = [post, cancellationToken] { return post.Execute(cancellationToken, [](const std::string&) {}); };
    try {
        const int status = co_await RunOnWorker(send);
        m_logger->LogTrace(
            fmt::format("Event {0} sent successfully. Code: {1}", record.EventName, HttpStatusName(status)));
        MetricLabels labels = LabelsOf(record);
        labels.push_back({StatusCodeMetricLabel, std::to_string(status)});
        m_eventDispatchedMetricRecorder->Record(1, labels);
        co_return EventDispatchResult::Success();
    } catch (const HttpRequestExecutionException& failure) {
        // The request layer reports a cancellation as a time-out.
        if (cancellationToken.IsCancelled()) {
            CountFailure(record, "cancelled");
            co_return EventDispatchResult::OtherError("Cancelled");
        }
        CountFailure(record, EnumName(failure.Cause), failure.StatusCode);
        co_return ResultOf(failure);
    }
}

EventDispatchResult HttpEventDispatcher::ResultOf(const HttpRequestExecutionException& failure) const {
    const std::string status = HttpStatusName(failure.StatusCode);
    switch (failure.Cause) {
    case HttpFailureCause::NonSuccessStatusCode: {
        const std::string message =
            fmt::format("Can't post event to server. Code: {0} Message: {1}.", status, failure.what());
        return failure.StatusCode >= kFirstServerError ? EventDispatchResult::NetworkFailure(message)
                                                       : EventDispatchResult::InvalidEvent(message);
    }
    case HttpFailureCause::Timeout:
        return EventDispatchResult::NetworkFailure("Client timeout");
    case HttpFailureCause::UnsupportedResponsePayload:
        m_logger->LogError(
            fmt::format("Unsupported response payload, but event sent properly with status code {0}", status));
        return EventDispatchResult::Success();
    case HttpFailureCause::ConnectionError:
        return EventDispatchResult::NetworkFailure("No connection");
    case HttpFailureCause::Other:
        break;
    }
    return EventDispatchResult::InvalidEvent("Exception: " + FullNameOf(typeid(failure)) + " " + failure.what());
}

void HttpEventDispatcher::CountFailure(const RuntimeAnalyticsEvent& record, std::string_view cause,
                                       std::optional<int> status) const {
    MetricLabels labels = LabelsOf(record);
    if (status)
        labels.push_back({StatusCodeMetricLabel, std::to_string(*status)});
    labels.push_back({"cause", std::string(cause)});
    m_eventDispatchFailedMetricRecorder->Record(1, labels);
}

} // namespace Dasko::Sdk
