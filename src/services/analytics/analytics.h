#pragma once

#include <map>
#include <optional>
#include <string>

#include "services/analytics/ads_analytics.h"

namespace Dasko::Sdk {

/// What the SDK's analytics know of the player, for the custom data of ad reports.
class Analytics {
public:
    static AdsAnalytics& Ads() {
        static AdsAnalytics ads;
        return ads;
    }

    // TODO: answer these two from the analytics database once it exists; until then it counts as not loaded.
    static std::optional<int> CurrentLevelId() { return std::nullopt; }
    static std::map<std::string, std::string> GetUserProperties() { return {}; }

    /// Impressions are given no identifiers.
    static std::optional<std::string> GetCurrentImpressionIdFor(const std::string& /*placementId*/) {
        return std::nullopt;
    }
};

} // namespace Dasko::Sdk
