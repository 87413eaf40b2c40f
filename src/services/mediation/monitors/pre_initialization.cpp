/*
 * Passes the ad providers' start and load events on to the registered services. The monitor copies
 * the list of subscribers into its controller when it is made, and picks the controller method
 * that fits the format of each load. The three load methods differ only in the hook and the name
 * they hand to one shared coroutine, which awaits the services in list order.
 */
#include "services/mediation/monitors/pre_initialization.h"

#include <fmt/format.h>

#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/mediation/max_service_provider.h"

namespace Dasko::Sdk::MediationMax {
namespace {

struct RegisteredServices final : EngineSystem {
    AppLovinPreInitializationService::List list;
};

} // namespace

// Hands out the live list by reference, so adding to the result registers a service.
AppLovinPreInitializationService::List& AppLovinPreInitializationService::Subscribers() {
    return Engine::System<RegisteredServices>().list;
}

PreInitializationController::PreInitializationController(Service::List services, std::shared_ptr<ILogger> logger)
    : m_services(std::move(services)), m_logger(std::move(logger)) {}

void PreInitializationController::BeforeInitialization() const {
    for (const auto& service : m_services) {
        try {
            service->BeforeInitialization();
        } catch (...) {
            m_logger->LogError("Exception while executing BeforeInitialization for service " + service->ServiceName(),
                               std::current_exception());
        }
    }
}

Task<> PreInitializationController::BeforeInterstitialAdLoad(std::string adUnitId) const {
    return BeforeLoad(&Service::BeforeInterstitialLoad, "Interstitial", std::move(adUnitId));
}

Task<> PreInitializationController::BeforeRewardedVideoAdLoad(std::string adUnitId) const {
    return BeforeLoad(&Service::BeforeRewardedVideoLoad, "Rewarded Video", std::move(adUnitId));
}

Task<> PreInitializationController::BeforeBannerAdLoad(std::string adUnitId) const {
    return BeforeLoad(&Service::BeforeBannerLoad, "Banner", std::move(adUnitId));
}

// The format's name serves only the log message. It is kept as a bare pointer across suspensions,
// so callers must pass a literal or something that lives as long.
Task<> PreInitializationController::BeforeLoad(Task<> (Service::*hook)(std::string), const char* formatName,
                                               std::string adUnitId) const {
    for (const auto& service : m_services) {
        try {
            // Inside the try, so both a throw from the hook and a failure of its task are caught
            // here. The waits add up: hooks of one and two seconds hold the load back for three.
            co_await (*service.*hook)(adUnitId);
        } catch (...) {
            m_logger->LogError(
                fmt::format("Exception while executing preloading {} ad with pre-initialization service {}", formatName,
                            service->ServiceName()),
                std::current_exception());
        }
    }
}

PreInitializationAdMonitor::PreInitializationAdMonitor()
    : m_controller(AppLovinPreInitializationService::Subscribers(),
                   LoggerFactory::Create(MaxServiceProvider::kLogCategory)) {}

Task<> PreInitializationAdMonitor::InitializeFor(AdFormat format) {
    // All three bundles call this, and the services are to hear of it once.
    if (format == AdFormat::Interstitial)
        m_controller.BeforeInitialization();
    // The services are told by a plain call, so they have all heard of the start by the time this
    // task completes.
    co_return;
}

Task<> PreInitializationAdMonitor::BeforeLoadOf(AdFormat format, std::string adUnitId) {
    if (format == AdFormat::Banner)
        return m_controller.BeforeBannerAdLoad(std::move(adUnitId));
    if (format == AdFormat::Interstitial)
        return m_controller.BeforeInterstitialAdLoad(std::move(adUnitId));
    // Takes Rewarded, and would take any new format that is given no branch above.
    return m_controller.BeforeRewardedVideoAdLoad(std::move(adUnitId));
}

} // namespace Dasko::Sdk::MediationMax
