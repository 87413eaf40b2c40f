#pragma once

#include "services/analytics/analytics_services.h"
#include "services/analytics/event_sampler.h"

namespace Dasko::Sdk {

/// Passes on what analytics services of both interfaces take alike.
template <class Service>
class AnalyticsRelay : public AnalyticsBase {
public:
    const std::shared_ptr<Service> Implementer;

    explicit AnalyticsRelay(std::shared_ptr<Service> implementer) : Implementer(std::move(implementer)) {}

    bool SupportsEditor() const override { return Implementer->SupportsEditor(); }
    void OnApplicationPause(bool pause) override { Implementer->OnApplicationPause(pause); }
    void ValidateIntegration() override { Implementer->ValidateIntegration(); }
    void SetUserIsAboveRequiredAge(bool consent) override { Implementer->SetUserIsAboveRequiredAge(consent); }
    void SetTermsAndConditionsAcceptance(bool consent) override {
        Implementer->SetTermsAndConditionsAcceptance(consent);
    }
    void SetAnalyticsTrackingConsentGranted(bool consent) override {
        Implementer->SetAnalyticsTrackingConsentGranted(consent);
    }
    void SetTailoredAdsConsentGranted(bool consent) override { Implementer->SetTailoredAdsConsentGranted(consent); }
    void TrackErrorEvent(ErrorSeverity severity, const std::string& message) override {
        Implementer->TrackErrorEvent(severity, message);
    }
    void SetCustomDimension01(const std::string& dimension) override { Implementer->SetCustomDimension01(dimension); }
    void SetCustomDimension02(const std::string& dimension) override { Implementer->SetCustomDimension02(dimension); }
    void SetCustomDimension03(const std::string& dimension) override { Implementer->SetCustomDimension03(dimension); }
};

/// Lets a service with the older interface take events.
class AnalyticsInterfaceForwarder final : public AnalyticsRelay<IAnalytics> {
public:
    const bool IsForwardingToDaskoAnalytics;

    explicit AnalyticsInterfaceForwarder(const std::shared_ptr<IAnalytics>& implementer);

    void Initialize(std::function<void()> onInitialized) override;
    void TrackEvent(const AnalyticsEvent& analyticsEvent) override;
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override;
    void TrackIapRevenue(const InAppPurchase& purchase) override { Implementer->TrackInAppPurchaseEvent(purchase); }
};

/// Once initialized, it drops the events that this installation does not send. Nothing else is sampled.
class AnalyticsWithSampling final : public AnalyticsRelay<AnalyticsBase> {
public:
    using AnalyticsRelay::AnalyticsRelay;

    void Initialize(std::function<void()> onInitialized) override;
    void TrackEvent(const AnalyticsEvent& analyticsEvent) override;
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override { Implementer->TrackAdRevenue(adRevenueData); }
    void TrackIapRevenue(const InAppPurchase& purchase) override { Implementer->TrackIapRevenue(purchase); }

private:
    std::optional<EventSampler<AnalyticsSamplingConfig>> m_eventSampler;
};

/// The same for an attribution service.
class AttributionWithSampling final : public IAttributionWithInitializationCallback {
public:
    explicit AttributionWithSampling(std::shared_ptr<IAttribution> implementation)
        : m_service(std::move(implementation)) {}

    void InitializeWithCallback(std::function<void()> onInitialized) override;
    void TrackEvent(const std::string& eventName, const JsonMap& arguments) override;
    void TrackEventWithPartnerParameters(const std::string& eventName, const JsonMap& partnerParameters,
                                         const JsonMap& arguments) override;

    bool SupportsEditor() const override { return m_service->SupportsEditor(); }
    void OnApplicationPause(bool pause) override { m_service->OnApplicationPause(pause); }
    void ValidateIntegration() override { m_service->ValidateIntegration(); }
    void SetUserIsAboveRequiredAge(bool consent) override { m_service->SetUserIsAboveRequiredAge(consent); }
    void SetTermsAndConditionsAcceptance(bool consent) override { m_service->SetTermsAndConditionsAcceptance(consent); }
    void SetAnalyticsTrackingConsentGranted(bool consent) override {
        m_service->SetAnalyticsTrackingConsentGranted(consent);
    }
    void SetTailoredAdsConsentGranted(bool consent) override { m_service->SetTailoredAdsConsentGranted(consent); }
    void TrackInAppPurchaseEvent(const InAppPurchase& purchase) override {
        m_service->TrackInAppPurchaseEvent(purchase);
    }
    void TrackAdRevenue(const AdRevenueData& adRevenueData) override { m_service->TrackAdRevenue(adRevenueData); }

private:
    bool Keeps(const std::string& eventName) { return !m_eventSampler || !m_eventSampler->IsEventDiscarded(eventName); }

    std::shared_ptr<IAttribution> m_service;
    std::optional<EventSampler<AttributionSamplingConfig>> m_eventSampler;
};

class DaskoBridgeServices {
public:
    /// Wraps a service as its kind needs, and adds it to `SdkServices`.
    static void Inject(const std::shared_ptr<IDaskoService>& service);
};

} // namespace Dasko::Sdk
