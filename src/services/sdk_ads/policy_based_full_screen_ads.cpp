/*
 * Keeps a full-screen ad in stock and spends it on ShowAd. After initialisation the provider's
 * events are relayed to the game, and a first waterfall starts as soon as policies and network
 * permit. From then on the provider's AdHidden and AdShowFailed events each start the next
 * waterfall. The unit from the waterfall is given up when a show is requested, while the
 * provider's loaded ad is cleared when AdShown or AdShowFailed is handled.
 */
#include "services/sdk_ads/policy_based_full_screen_ads.h"

#include "engine/base/enum_names.h"
#include "engine/platform/network.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/analytics/analytics.h"

namespace Dasko::Sdk::Ads {

PolicyBasedFullScreenAds::PolicyBasedFullScreenAds(IFullScreenAdProvider& provider, WaterfallConfigHandle config,
                                                   TypedAdBlocker adBlocker, const std::string& logCategory)
    : PolicyBasedAds(
          provider, [&provider](const std::string& adUnitId) { return provider.LoadAdAsync(adUnitId); },
          std::move(config), adBlocker, logCategory),
      m_adProvider(provider) {}

Task<> PolicyBasedFullScreenAds::InitializeAsync() {
    co_await InitializeProvider();
    RelayProviderEvents();
    // Not awaited, so the service counts as initialised even while policies or the network still
    // hold back the first load.
    StartPreloading();
    m_isInitialized = true;
}

void PolicyBasedFullScreenAds::RelayProviderEvents() {
    const auto spendAdAndRaise = [this](Event<const IAdInfo&>& event) {
        // The event is a member of m_events and lives as long as the service, so a reference is
        // enough. The info is only lent for the call and has to be copied into the posted handler.
        return [this, &event](const IAdInfo& info) {
            Post([this, &event, info] {
                MarkAdAsUnloaded();
                event(info);
            });
        };
    };
    m_adProvider.AdLoaded.Add(this, [this](const IAdInfo& info) { Post([this, info] { m_loadedAd = info; }); });
    m_adProvider.AdShown.Add(this, spendAdAndRaise(m_events.AdShown));
    m_adProvider.AdShowFailed.Add(this, spendAdAndRaise(m_events.AdShowFailed));
    m_adProvider.AdHidden.Add(this, [this](const IAdInfo& info) { Post([this, info] { m_events.AdHidden(info); }); });
    m_adProvider.AdRewardEarned.Add(this, [this](const IAdInfo& info, const IAdReward& reward) {
        Post([this, info, reward] { m_events.AdRewardEarned(info, reward); });
    });
}

Task<> PolicyBasedFullScreenAds::StartPreloading() {
    co_await WaitUntilMayPreload(m_lifetime.Token());
    // Subscribed after the wait, so that no event can start a waterfall before preloading is
    // permitted. The policies are asked this once; later runs wait for the network alone.
    m_adProvider.AdShowFailed.Add(this, &PolicyBasedFullScreenAds::RunWaterfall);
    m_adProvider.AdHidden.Add(this, &PolicyBasedFullScreenAds::RunWaterfall);
    RunWaterfall();
}

Task<> PolicyBasedFullScreenAds::RunWaterfall() {
    const CancellationToken token = m_lifetime.Token();
    // An event can start another run while this one rests. The loop therefore ends if a unit has
    // been loaded meanwhile or a waterfall is in progress.
    do {
        while (!Network::IsReachable())
            co_await Delay(kTickSeconds, token);
        m_loadedAdConfig = co_await m_adWaterfall.LoadAd(token);
        if (m_loadedAdConfig)
            co_return;
        // Only an ad that has been shown asks for the next, so without this there would never be one again.
        co_await Delay(AdWaterfall::kRestSeconds + kTickSeconds, token);
    } while (!m_loadedAdConfig && !m_adWaterfall.IsInProgress());
}

void PolicyBasedFullScreenAds::ShowAd(const std::string& placementName) {
    const std::string adTypeName = m_adProvider.AnalyticsAdTypeName();
    // Copied now because the unit is reset before the provider is called; empty when nothing is
    // loaded.
    const std::string adUnitId = m_loadedAdConfig ? m_loadedAdConfig->AdUnitId : "";
    Analytics::Ads().UserTriesToShowAnAd(placementName, adTypeName);
    if (AdUnavailableReason reason{}; !IsAdAvailable(reason)) {
        Analytics::Ads().AdShowFailed(placementName, reason, adTypeName);
        m_logger->LogError(fmt::format("Ad show failed: {0}", EnumName(reason)));
        // Raised on the service's own events, not the provider's, so a refused show neither starts
        // a waterfall nor spends an ad that is loaded.
        m_events.AdShowFailed({adUnitId, placementName});
        return;
    }
    // Given up before the request, so that a second ShowAd finds no unit even if the provider's
    // AdShown has not been handled yet.
    m_loadedAdConfig.reset();
    Analytics::Ads().AdProviderShowRequest(placementName, adTypeName);
    m_logger->LogTrace("Requesting ShowAd from the Ad Provider. Ad Id:" + adUnitId);
    m_adProvider.ShowAd(adUnitId, placementName);
}

void PolicyBasedFullScreenAds::OnAdAvailabilityChange(bool available) {
    // A spent ad has already been cleared and is reported with an empty info; one that the
    // policies merely withhold still has its own.
    m_events.AdAvailabilityChanged(m_loadedAd.value_or(IAdInfo()), available);
}

} // namespace Dasko::Sdk::Ads
