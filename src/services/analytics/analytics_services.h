#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk {

class AnalyticsEvent;

/// A destination of the SDK's analytics. It overrides what it cares about.
class AnalyticsBase {
public:
    virtual ~AnalyticsBase() = default;

    virtual bool SupportsEditor() const { return false; }
    virtual void Initialize(std::function<void()> /*onInitialized*/) {}
    virtual void OnApplicationPause(bool /*pause*/) {}
    virtual void ValidateIntegration() {}
    virtual void SetUserIsAboveRequiredAge(bool /*consent*/) {}
    virtual void SetTermsAndConditionsAcceptance(bool /*consent*/) {}
    virtual void SetAnalyticsTrackingConsentGranted(bool /*consent*/) {}
    virtual void SetTailoredAdsConsentGranted(bool /*consent*/) {}
    virtual void TrackErrorEvent(ErrorSeverity /*severity*/, const std::string& /*message*/) {}
    virtual void TrackAdRevenue(const AdRevenueData& /*adRevenueData*/) {}
    virtual void SetCustomDimension01(const std::string& /*customDimension*/) {}
    virtual void SetCustomDimension02(const std::string& /*customDimension*/) {}
    virtual void SetCustomDimension03(const std::string& /*customDimension*/) {}
    virtual void TrackEvent(const AnalyticsEvent& /*analyticsEvent*/) {}
    virtual void TrackIapRevenue(const InAppPurchase& /*purchase*/) {}
};

/// A service with the older interface, which knows events only by a name and a value.
class IAnalytics {
public:
    virtual ~IAnalytics() = default;
    virtual void TrackDesignEvent(const std::string& eventName, std::optional<float> eventValue) = 0;
};

/// A service that ties installs and revenue to the campaigns that brought them.
class IAttribution {
public:
    virtual ~IAttribution() = default;

    virtual bool SupportsEditor() const = 0;
    virtual void Initialize(const std::string& appSubversion) = 0;
    virtual void OnApplicationPause(bool pause) = 0;
    virtual void ValidateIntegration() = 0;
    virtual void SetUserIsAboveRequiredAge(bool consent) = 0;
    virtual void SetTermsAndConditionsAcceptance(bool consent) = 0;
    virtual void SetAnalyticsTrackingConsentGranted(bool consent) = 0;
    virtual void SetTailoredAdsConsentGranted(bool consent) = 0;
    virtual void TrackInAppPurchaseEvent(const InAppPurchase& purchase) = 0;
    virtual void TrackAdRevenue(const AdRevenueData& adRevenueData) = 0;
    virtual void TrackEvent(const std::string& eventName, const JsonMap& arguments) = 0;
    virtual void TrackEventWithPartnerParameters(const std::string& eventName, const JsonMap& partnerParameters,
                                                 const JsonMap& arguments) = 0;
};

/// The running services. Start-up adds one of each class that the type registry has under these two bases.
struct SdkServices {
    static inline std::vector<std::shared_ptr<AnalyticsBase>> Analytics;
    static inline std::vector<std::shared_ptr<IAttribution>> Attribution;
};

} // namespace Dasko::Sdk
