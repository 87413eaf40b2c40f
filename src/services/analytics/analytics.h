#pragma once

#include <map>
#include <optional>
#include <string>

#include "services/analytics/ads_analytics.h"

namespace Dasko::Sdk {

struct DesignDimensions;

/// What the SDK's analytics know of the player. It starts on first use, and goes with the engine.
class Analytics {
public:
    /// From then on the ads are heard as soon as the SDK is initialized.
    static void Start();

    static AnalyticsDatabase& Database();
    static Sdk::GameplayClock& GameplayClock();
    static AdsAnalytics& Ads();

    static void OnApplicationPause(bool paused);
    static void DesignEvent(const std::string& eventName, const DesignDimensions* designDimensions = nullptr);

    static std::optional<int> CurrentLevelId();
    static std::map<std::string, std::string> GetUserProperties();
    static std::optional<std::string> GetCurrentImpressionIdFor(const std::string& placementId) {
        return AdsAnalytics::GetCurrentImpressionIdFor(placementId);
    }
};

} // namespace Dasko::Sdk
