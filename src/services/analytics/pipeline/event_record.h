#pragma once

#include <optional>
#include <string>

#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace Dasko::Sdk {

class AnalyticsEvent;
enum class ErrorSeverity;
struct AdRevenueData;

class Segmentation {
public:
    /// Wins over the manifest.
    static inline std::optional<bool> ForcedValue;

    static bool IsEnabled();
};

/// What every request to the publisher says of the application and the device.
struct ApiQueryModel {
    /// Main thread only, here and below.
    JsonMap ToDictionary() const;
};

struct EventApiQueryModel : ApiQueryModel {
    std::optional<std::string> InstallId;
    std::optional<std::string> SessionId;
    std::optional<std::string> PolytrialId;
    std::optional<std::string> PolytrialOverrideId; ///< Never set or sent.
    std::string EventId;
    std::string EventCategory;
    std::string EventName;
    std::string CreatedTimeStamp; ///< UTC.
    JsonMap EventValues;

    EventApiQueryModel();

    JsonMap ToDictionary() const;
};

/// One record for the collector; docs/analytics.md has its wire form. It is a plain value, so a worker gets a copy.
struct RuntimeAnalyticsEvent : EventApiQueryModel {
    std::optional<std::string> UserId;
    std::optional<std::string> SegmentationBitArray;
    std::optional<std::string> SegmentationConfigHash;
    double TotalPlayTime = -1; ///< Seconds; -1 until it is set.
    JsonMap UserProperties;
    bool FromDisk = false;

    RuntimeAnalyticsEvent() = default;
    /// One of the pipeline's own, which are marked as not being for debugging.
    RuntimeAnalyticsEvent(std::string name, std::string category, JsonMap values = {});

    JsonMap ToDictionary() const;
    std::string ToString() const { return EventName + " (" + EventCategory + ")"; }
};

// The kinds of record. They differ only in how they are made.

RuntimeAnalyticsEvent SystemAnalyticsEvent(std::string name, JsonMap values);
RuntimeAnalyticsEvent ErrorAnalyticsEvent(ErrorSeverity severity, const std::string& message);
RuntimeAnalyticsEvent AdRevenueAnalyticsEvent(const AdRevenueData& data);

struct DaskoTolvaRuntimeAnalyticsEvent {
    /// None, with a warning, for no event.
    static std::optional<RuntimeAnalyticsEvent> FromAnalyticsEvent(const AnalyticsEvent* analyticsEvent);
};

/// Each logs its failure and answers none. Any thread may use it.
class DaskoAnalyticsJsonSerializer {
public:
    static std::optional<std::string> SerializeForSend(const JsonMap& value);
    /// One line, without its line break.
    static std::optional<std::string> SerializeForStorage(const RuntimeAnalyticsEvent& value);
    /// Whatever type the line names, it is read as a plain record.
    static std::optional<RuntimeAnalyticsEvent> Deserialize(std::string_view text);
};

} // namespace Dasko::Sdk
