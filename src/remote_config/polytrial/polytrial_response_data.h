#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "remote_config/sdk_configuration/foundation/json_token.h"

namespace DaskoGames::Vireo {

using Dasko::Sdk::JsonMap;
using Dasko::Sdk::JsonToken;

/// Picks out analytics events by name and category; "*" stands for any.
struct AnalyticsEventPredicate {
    std::string EventName = "*";
    std::string CategoryName = "*";

    bool Match(std::string_view eventName, std::string_view categoryName) const;
    bool operator==(const AnalyticsEventPredicate&) const = default;
};

struct SegmentationConfig {
    std::optional<std::vector<std::string>> SegmentNames;
    std::optional<std::string> SegmentBitArray;
    std::optional<std::vector<std::string>> SegmentationEventNames;
};

struct LiveOpsConfiguration {
    std::optional<std::vector<std::string>> VariantIds;
    std::optional<SegmentationConfig> Segmentation;
    std::optional<std::string> Hash;
    std::optional<JsonMap> Config;
};

/// The server's answer.
struct LiveOpsConfigResponse {
    std::vector<std::string> Warnings;
    std::optional<LiveOpsConfiguration> Configuration;

    /// Throws JsonException.
    static LiveOpsConfigResponse Parse(std::string_view text);
};

/// A configuration as the client keeps it: in memory, in the cache file and in the shipped default.
struct PolytrialResponseData {
    std::optional<std::vector<std::string>> VariantIds;
    std::optional<std::vector<std::string>> SegmentNames;
    std::optional<std::string> SegmentBitArray;
    std::optional<std::vector<AnalyticsEventPredicate>> SegmentationEventPredicates;
    std::optional<std::string> ConfigHash;
    std::optional<JsonMap> Config;

    /// None for the text "null". Throws JsonException.
    static std::optional<PolytrialResponseData> Parse(std::string_view text);
    std::string ToJson() const;

    /// Throws for a segmentation without its list of event names.
    static PolytrialResponseData FromLiveOpsConfiguration(const LiveOpsConfiguration& configuration);
    /// "category:event" or "event"; none for anything with more colons.
    static std::optional<AnalyticsEventPredicate> ParseEventPredicate(std::string_view text);
};

} // namespace DaskoGames::Vireo
