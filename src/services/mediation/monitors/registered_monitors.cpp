// The registry's order is the link order from one file to the next, so the monitors are all registered here: this is
// the order in which they are asked.

#include "remote_config/sdk_configuration/foundation/reflection_utility.h"
#include "services/mediation/monitors/ad_quality_monitors.h"
#include "services/mediation/monitors/pre_bidding_monitor.h"
#include "services/mediation/monitors/pre_initialization.h"

namespace Dasko::Sdk::MediationMax {
namespace {

template <class Monitor>
bool RegisterForAllFormats() {
    return ReflectionUtility::Register<Monitor, IInterstitialAdMonitor, IRewardedAdMonitor, IBannerAdMonitor>();
}

[[maybe_unused]] const bool kRegistered[] = {
    ReflectionUtility::Register<AppHarbrRewardedAdMonitor, IRewardedAdMonitor>(),
    ReflectionUtility::Register<AppHarbrInterstitialAdMonitor, IInterstitialAdMonitor>(),
    ReflectionUtility::Register<AppHarbrBannerAdMonitor, IBannerAdMonitor>(),
    RegisterForAllFormats<AmazonAdMonitor>(),
    RegisterForAllFormats<PreInitializationAdMonitor>(),
};

} // namespace
} // namespace Dasko::Sdk::MediationMax
