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

/// Start-up makes one of each class that the type registry has under this base, and gives it its place by its kind.
class IDaskoService {
public:
    virtual ~IDaskoService() = default;
};

/// A destination of the SDK's analytics. It overrides what it cares about.
class AnalyticsBase : public IDaskoService {
public:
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
class IAnalytics : public IDaskoService {
public:
    virtual bool SupportsEditor() const { return false; }
    virtual void Initialize() = 0;
    virtual void OnApplicationPause(bool /*pause*/) {}
    virtual void ValidateIntegration() {}
    virtual void SetUserIsAboveRequiredAge(bool /*consent*/) {}
    virtual void SetTermsAndConditionsAcceptance(bool /*consent*/) {}
    virtual void SetAnalyticsTrackingConsentGranted(bool /*consent*/) {}
    virtual void SetTailoredAdsConsentGranted(bool /*consent*/) {}
    virtual void TrackErrorEvent(ErrorSeverity /*severity*/, const std::string& /*message*/) {}
    virtual void SetCustomDimension01(const std::string& /*customDimension*/) {}
    virtual void SetCustomDimension02(const std::string& /*customDimension*/) {}
    virtual void SetCustomDimension03(const std::string& /*customDimension*/) {}
    virtual void TrackDesignEvent(const std::string& eventName, std::optional<float> eventValue) = 0;
    virtual void TrackInAppPurchaseEvent(const InAppPurchase& /*purchase*/) {}
};

/// One of those that says when it is ready.
class IAnalyticsWithInitializationCallback : public IAnalytics {
public:
    void Initialize() final { InitializeWithCallback(nullptr); }
    virtual void InitializeWithCallback(std::function<void()> onInitialized) = 0;
};

/// Offered, besides, by one of those that wants the ads' revenue.
class IAnalyticsAdRevenue {
public:
    virtual ~IAnalyticsAdRevenue() = default;
    virtual void TrackAdRevenue(const AdRevenueData& adRevenueData) = 0;
};

/// A service that ties installs and revenue to the campaigns that brought them.
class IAttribution : public IDaskoService {
public:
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

/// One that says when it is ready, as those that start-up makes must.
class IAttributionWithInitializationCallback : public IAttribution {
public:
    void Initialize(const std::string& /*appSubversion*/) final { InitializeWithCallback(nullptr); }
    virtual void InitializeWithCallback(std::function<void()> onInitialized) = 0;
};

/// A help desk. The game ships none.
class ICustomerSupport : public IDaskoService {
public:
    /// Called once the network is reachable.
    virtual void Initialize() = 0;
};

/// The running services, each inside its sampling wrapper.
struct SdkServices {
    static inline std::vector<std::shared_ptr<AnalyticsBase>> Analytics;
    static inline std::vector<std::shared_ptr<IAttribution>> Attribution;
    static inline std::shared_ptr<ICustomerSupport> CustomerSupport;
};

} // namespace Dasko::Sdk
