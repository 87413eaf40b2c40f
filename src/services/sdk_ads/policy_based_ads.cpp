/*
 * Holds the gates and the clock that the ad services build on. InitializeProvider starts a
 * one-second tick that combines what the provider reported as loaded with what the policies allow,
 * and passes on changes only. IsAdAvailable asks for more: a finished initialisation, a unit from
 * the waterfall and the provider's consent.
 */
#include "services/sdk_ads/policy_based_ads.h"

#include "engine/platform/network.h"
#include "remote_config/sdk_configuration/logging/logger.h"

namespace Dasko::Sdk::Ads {

PolicyBasedAds::PolicyBasedAds(IAdProvider& provider, AdWaterfall::AdLoader loader, WaterfallConfigHandle config,
                               TypedAdBlocker adBlocker, const std::string& logCategory)
    : m_adBlocker(adBlocker), m_logger(LoggerFactory::Create(logCategory)),
      m_adWaterfall(std::move(loader), std::move(config)), m_provider(provider) {}

// The first hurdle that fails gives the reason, and Unknown means that none did.
bool PolicyBasedAds::IsAdAvailable(AdUnavailableReason& reason) const {
    using enum AdUnavailableReason;
    if (!m_isInitialized)
        reason = ModuleNotInitialized;
    else if (!m_adBlocker.CanShowAd())
        reason = RejectedByAdPolicy;
    else if (!m_loadedAdConfig)
        reason = m_adWaterfall.IsInProgress() ? AdLoading : AdNotLoaded;
    else
        reason = m_provider.CanShowAd(m_loadedAdConfig->AdUnitId) ? Unknown : RejectedByAdProvider;
    return reason == Unknown;
}

Task<> PolicyBasedAds::InitializeProvider() {
    // Taken before the wait, so that a cancellation during it ends the initialisation here and no
    // tick is scheduled.
    const CancellationToken token = m_lifetime.Token();
    co_await m_provider.InitializeAsync();
    token.ThrowIfCancelled();
    RuntimeGameClock::ScheduleCallback(kTickSeconds, [this] { OnEverySecond(); }, token);
}

Task<> PolicyBasedAds::WaitUntilMayPreload(CancellationToken token) const {
    while (!m_adBlocker.CanPreloadAd() || !Network::IsReachable())
        co_await Delay(kTickSeconds, token);
}

void PolicyBasedAds::Post(std::function<void()> handler) {
    // Handlers capture the service's bare pointer, so they run only if the Ref still finds the
    // service when their turn comes.
    MainThread::Post([self = Ref(this), handler = std::move(handler)] {
        try {
            if (self)
                handler();
        } catch (const std::exception&) {
            self->m_logger->LogError(std::current_exception());
        }
    });
}

void PolicyBasedAds::OnEverySecond() {
    const bool available = m_loadedAd && m_adBlocker.CanShowAd();
    // The exchange stores the new state and yields the old one: false, true, true over three ticks
    // makes a single call, at the second.
    if (std::exchange(m_reportedAvailable, available) != available)
        OnAdAvailabilityChange(available);
}

} // namespace Dasko::Sdk::Ads
