#pragma once

#include "services/mediation/monitors/ad_monitors.h"

namespace Dasko::Sdk {
class ILogger;
}

namespace Dasko::Sdk::MediationMax {

/// An ad network's hook into the providers: it is told once of their start, and awaited before every load. The game has
/// none of its own.
class AppLovinPreInitializationService {
public:
    using List = std::vector<std::shared_ptr<AppLovinPreInitializationService>>;

    virtual ~AppLovinPreInitializationService() = default;

    /// Add a service before the ad facade is made; later ones are not seen. The list goes with the engine.
    static List& Subscribers();

    const std::string& ServiceName() const { return m_serviceName; }

    virtual void BeforeInitialization() = 0;
    virtual Task<> BeforeBannerLoad(std::string adUnitId) = 0;
    virtual Task<> BeforeInterstitialLoad(std::string adUnitId) = 0;
    virtual Task<> BeforeRewardedVideoLoad(std::string adUnitId) = 0;

protected:
    explicit AppLovinPreInitializationService(std::string serviceName) : m_serviceName(std::move(serviceName)) {}

private:
    std::string m_serviceName;
};

/// Serves the services one after another. One that fails is logged, and costs the others nothing.
class PreInitializationController {
public:
    using Service = AppLovinPreInitializationService;

    PreInitializationController(Service::List services, std::shared_ptr<ILogger> logger);

    void BeforeInitialization() const;
    Task<> BeforeInterstitialAdLoad(std::string adUnitId) const;
    Task<> BeforeRewardedVideoAdLoad(std::string adUnitId) const;
    Task<> BeforeBannerAdLoad(std::string adUnitId) const;

private:
    Task<> BeforeLoad(Task<> (Service::*hook)(std::string), const char* formatName, std::string adUnitId) const;

    Service::List m_services;
    std::shared_ptr<ILogger> m_logger;
};

/// Carries the controller's hooks into the bundles of all three formats.
class PreInitializationAdMonitor final : public AllFormatsAdMonitor {
public:
    PreInitializationAdMonitor();

private:
    Task<> InitializeFor(AdFormat format) override;
    Task<> BeforeLoadOf(AdFormat format, std::string adUnitId) override;

    PreInitializationController m_controller;
};

} // namespace Dasko::Sdk::MediationMax
