#include "services/analytics/service_wrappers.h"

#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/analytics/analytics_event.h"

namespace Dasko::Sdk {
namespace {

std::string ClassNameOf(const IDaskoService& service) {
    return NameOf(typeid(service));
}

template <class T>
void StartSampling(std::optional<EventSampler<T>>& sampler) {
    sampler.emplace(Configuration::Config::GetHandle<T>(), EventSamplerBase::InstallationSeed());
}

/// An author's run gets only the services that ask for it.
template <class Wrapper, class Service, class Kind>
void AddWrapped(std::vector<std::shared_ptr<Kind>>& services, const std::shared_ptr<Service>& service) {
    if (!ApplicationInfo::IsEditor || service->SupportsEditor())
        services.push_back(std::make_shared<Wrapper>(service));
}

} // namespace

AnalyticsInterfaceForwarder::AnalyticsInterfaceForwarder(const std::shared_ptr<IAnalytics>& implementer)
    : AnalyticsRelay(implementer),
      IsForwardingToDaskoAnalytics(Strings::Contains(ClassNameOf(*implementer), "DaskoAnalytics")) {}

void AnalyticsInterfaceForwarder::Initialize(std::function<void()> onInitialized) {
    if (const auto service = std::dynamic_pointer_cast<IAnalyticsWithInitializationCallback>(Implementer))
        return service->InitializeWithCallback(std::move(onInitialized));
    Implementer->Initialize();
    if (onInitialized)
        onInitialized();
}

void AnalyticsInterfaceForwarder::TrackEvent(const AnalyticsEvent& analyticsEvent) {
    analyticsEvent.TrackThroughIAnalytics(*Implementer, IsForwardingToDaskoAnalytics);
}

void AnalyticsInterfaceForwarder::TrackAdRevenue(const AdRevenueData& adRevenueData) {
    if (const auto service = std::dynamic_pointer_cast<IAnalyticsAdRevenue>(Implementer))
        service->TrackAdRevenue(adRevenueData);
}

void AnalyticsWithSampling::Initialize(std::function<void()> onInitialized) {
    Implementer->Initialize(std::move(onInitialized));
    StartSampling(m_eventSampler);
}

void AnalyticsWithSampling::TrackEvent(const AnalyticsEvent& analyticsEvent) {
    if (!m_eventSampler || !m_eventSampler->IsEventDiscarded(analyticsEvent.EventName()))
        Implementer->TrackEvent(analyticsEvent);
}

void AttributionWithSampling::InitializeWithCallback(std::function<void()> onInitialized) {
    const auto service = std::dynamic_pointer_cast<IAttributionWithInitializationCallback>(m_service);
    if (!service)
        throw std::logic_error("Attribution implementation does not implement IAttributionWithInitializationCallback");
    service->InitializeWithCallback(std::move(onInitialized));
    StartSampling(m_eventSampler);
}

void AttributionWithSampling::TrackEvent(const std::string& eventName, const JsonMap& arguments) {
    if (Keeps(eventName))
        m_service->TrackEvent(eventName, arguments);
}

void AttributionWithSampling::TrackEventWithPartnerParameters(const std::string& eventName,
                                                              const JsonMap& partnerParameters,
                                                              const JsonMap& arguments) {
    if (Keeps(eventName))
        m_service->TrackEventWithPartnerParameters(eventName, partnerParameters, arguments);
}

void DaskoBridgeServices::Inject(const std::shared_ptr<IDaskoService>& service) {
    if (const auto legacy = std::dynamic_pointer_cast<IAnalytics>(service))
        AddWrapped<AnalyticsWithSampling>(SdkServices::Analytics,
                                          std::make_shared<AnalyticsInterfaceForwarder>(legacy));
    else if (const auto analytics = std::dynamic_pointer_cast<AnalyticsBase>(service))
        AddWrapped<AnalyticsWithSampling>(SdkServices::Analytics, analytics);
    else if (const auto attribution = std::dynamic_pointer_cast<IAttribution>(service))
        AddWrapped<AttributionWithSampling>(SdkServices::Attribution, attribution);
    else if (const auto support = std::dynamic_pointer_cast<ICustomerSupport>(service))
        SdkServices::CustomerSupport = support;
    else
        LoggerFactory::Create(typeid(DaskoBridgeServices))
            ->LogWarning("Service of type " + ClassNameOf(*service) + " could not be injected!");
}

} // namespace Dasko::Sdk
