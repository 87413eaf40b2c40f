/*
 * Declares the attribution service over the Adjust SDK, the event it sends about an attribution,
 * and the naming of ad revenue sources. A caller initializes the adapter once on the main thread
 * and then sends events and revenue through it. Consents do not arrive through the service's
 * setters, which are empty here.
 */
#pragma once

#include "services/analytics/analytics_services.h"
#include "services/analytics/events/listed_event.h"
#include "services/analytics/vendors/vendor_sdks.h"

namespace Dasko::Sdk {

class ILogger;

struct AttributionChangeEvent final : ListedEvent {
    AttributionChangeEvent(const IAttributionSdk::Attribution& attribution, const std::string& adid);
};

class AdjustAdRevenueSources {
public:
    /// The attribution SDK's word for an ad platform; one that it does not know passes unchanged.
    static std::string For(const std::string& adPlatform);
};

/// The service over the attribution SDK. It learns the consents from the privacy service.
class AdjustAttributionAdapter final : public IAttributionWithInitializationCallback, public Referable {
public:
    // Throws std::logic_error when called off the main thread.
    void InitializeWithCallback(std::function<void()> onInitialized) override;
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override;
    void TrackEvent(const std::string& eventName, const JsonMap& arguments) override;
    // TrackEvent ends here too, with empty partner parameters.
    void TrackEventWithPartnerParameters(const std::string& eventName, const JsonMap& partnerParameters,
                                         const JsonMap& arguments) override;

    bool SupportsEditor() const override { return false; }
    void OnApplicationPause(bool) override {}
    void ValidateIntegration() override {}
    void SetUserIsAboveRequiredAge(bool) override {}
    void SetTermsAndConditionsAcceptance(bool) override {}
    // Left empty, as are the other consent setter and the age and terms setters: Start subscribes
    // to the privacy service instead.
    void SetAnalyticsTrackingConsentGranted(bool) override {}
    void SetTailoredAdsConsentGranted(bool) override {}
    void TrackInAppPurchaseEvent(const InAppPurchase&) override {}

private:
    Task<> StartAndReport(std::function<void()> onInitialized);
    Task<> Start();
    IAttributionSdk::Config MakeConfig();
    void OnAttributionChanged(const IAttributionSdk::Attribution& attribution);

    // Set when a start begins, not when it succeeds.
    bool m_initialized = false;
    // Empty until the SDK has delivered the device's id during Start.
    std::string m_adid;
};

} // namespace Dasko::Sdk
