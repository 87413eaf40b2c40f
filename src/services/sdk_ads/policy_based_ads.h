#pragma once

#include "services/sdk_ads/ad_providers.h"
#include "services/sdk_ads/ad_waterfall.h"
#include "services/sdk_ads/game_clock.h"
#include "services/sdk_ads/policies/ad_policies.h"

namespace Dasko::Sdk {
class ILogger;
}

namespace Dasko::Sdk::Ads {

/// What the three ad services share: a waterfall that loads one unit, the policies that gate it, and a look every
/// second at whether the ad has become available. The provider and the blocker must outlive the service.
class PolicyBasedAds : public Referable {
public:
    /// Whether an ad can be shown now and, if not, why.
    bool IsAdAvailable(AdUnavailableReason& reason) const;
    bool IsAdAvailable() const {
        AdUnavailableReason reason{};
        return IsAdAvailable(reason);
    }

protected:
    static constexpr double kTickSeconds = 1;

    PolicyBasedAds(IAdProvider& provider, AdWaterfall::AdLoader loader, WaterfallConfigHandle config,
                   TypedAdBlocker adBlocker, const std::string& logCategory);

    Task<> InitializeProvider();
    Task<> WaitUntilMayPreload(CancellationToken token) const;
    /// Handles a provider's event with the next frame, outside whatever call raised it. Errors are logged.
    void Post(std::function<void()> handler);
    virtual void OnAdAvailabilityChange(bool available) = 0;
    /// The next look at the availability tells of it.
    void MarkAdAsUnloaded() { m_loadedAd.reset(); }

    TypedAdBlocker m_adBlocker;
    std::shared_ptr<ILogger> m_logger;
    AdWaterfall m_adWaterfall;
    std::optional<AdPlacementConfig> m_loadedAdConfig; ///< What the waterfall loaded.
    std::optional<IAdInfo> m_loadedAd;                 ///< What the provider has said is loaded.
    bool m_isInitialized = false;
    Lifetime m_lifetime;

private:
    void OnEverySecond();

    IAdProvider& m_provider;
    bool m_reportedAvailable = false;
};

} // namespace Dasko::Sdk::Ads
