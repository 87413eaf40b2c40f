/*
 * Puts together the three ad providers and registers the class that offers them. One instance of
 * each monitor class is made first, and these are then sorted into a list per format. The
 * providers share one logger, one analytics object and one initializer, so whichever starts first
 * starts the mediation SDK for all.
 */
#include "services/mediation/max_service_provider.h"

#include "remote_config/sdk_configuration/config.h"
#include "services/mediation/banner_ad_provider.h"
#include "services/mediation/full_screen_ad_providers.h"

namespace Dasko::Sdk::MediationMax {
namespace {

const bool kRegistered =
    ReflectionUtility::Register<MaxServiceProvider, Ads::IServiceProvider<Ads::IInterstitialAdProvider>,
                                Ads::IServiceProvider<Ads::IRewardedAdProvider>,
                                Ads::IServiceProvider<Ads::IBannerAdProvider>>();

struct MonitorInstance {
    const ClassInfo* type;
    std::shared_ptr<void> object; ///< Null when it could not be made.
};

std::shared_ptr<void> TryCreate(const ClassInfo& type) {
    try {
        // A type with no factory, or whose constructor throws a standard exception, gives null, so
        // one such monitor does not keep the providers from being built.
        return type.Create ? type.Create({}) : nullptr;
    } catch (const std::exception&) {
        return nullptr;
    }
}

/// One instance of each monitor class, however many formats it serves.
std::vector<MonitorInstance> InstantiateMonitors() {
    std::vector<MonitorInstance> instances;
    for (const auto& types : {ReflectionUtility::GetImplementingTypes<IInterstitialAdMonitor>(),
                              ReflectionUtility::GetImplementingTypes<IRewardedAdMonitor>(),
                              ReflectionUtility::GetImplementingTypes<IBannerAdMonitor>()}) {
        for (const ClassInfo* type : types) {
            // A class that serves all three formats turns up in three lists but is made once. One
            // that could not be made is kept with null, so it is not tried again for its next
            // format.
            if (std::ranges::count(instances, type, &MonitorInstance::type) == 0)
                instances.push_back({type, TryCreate(*type)});
        }
    }
    return instances;
}

template <class Monitor>
Monitors<Monitor> ThoseOf(const std::vector<MonitorInstance>& instances) {
    Monitors<Monitor> monitors;
    for (const auto& [type, object] : instances) {
        // The object is held as a void pointer, and with several bases the Monitor part need not
        // lie at its start. The converter registered for that base is therefore applied before the
        // cast.
        if (object && type->InheritsOrImplements(typeid(Monitor)))
            monitors.push_back(std::static_pointer_cast<Monitor>(type->Bases.at(typeid(Monitor))(object)));
    }
    return monitors;
}

} // namespace

MaxServiceProvider::MaxServiceProvider() {
    const auto logger = LoggerFactory::Create(kLogCategory);
    const auto analytics = std::make_shared<DaskoSdkAnalytics>();
    const auto initializer = std::make_shared<MaxInitializer>(analytics, Configuration::Config::Service());
    const std::vector<MonitorInstance> monitors = InstantiateMonitors();

    m_interstitialAdProvider = std::make_shared<ApplovinMaxInterstitialAdProvider>(
        logger, initializer, AdAnalytics(analytics, AdType::Interstitial), ThoseOf<IInterstitialAdMonitor>(monitors));
    m_rewardedAdProvider = std::make_shared<ApplovinMaxRewardedAdProvider>(
        logger, initializer, AdAnalytics(analytics, AdType::RewardedVideo), ThoseOf<IRewardedAdMonitor>(monitors));
    m_bannerAdProvider = std::make_shared<ApplovinMaxBannerAdProvider>(
        logger, initializer, AdAnalytics(analytics, AdType::Banner), ThoseOf<IBannerAdMonitor>(monitors));
}

} // namespace Dasko::Sdk::MediationMax
