#pragma once

#include "services/sdk_ads/adverts.h"
#include "services/sdk_ads/policy_based_ads.h"

namespace Dasko::Sdk::Ads {

/// The rewarded or the interstitial service. It loads the next ad as soon as one has been hidden or has failed.
class PolicyBasedFullScreenAds final : public PolicyBasedAds, public IFullScreenAds {
public:
    PolicyBasedFullScreenAds(IFullScreenAdProvider& provider, WaterfallConfigHandle config, TypedAdBlocker adBlocker,
                             const std::string& logCategory);

    Task<> InitializeAsync();

    FullScreenAdEvents& Events() override { return m_events; }
    using PolicyBasedAds::IsAdAvailable;
    bool IsAdAvailable() const override { return PolicyBasedAds::IsAdAvailable(); }
    bool IsHighValueAdAvailable() const override {
        return IsAdAvailable() && m_loadedAdConfig && m_loadedAdConfig->IsHighValue;
    }
    void ShowAd(const std::string& placementName) override;

private:
    void RelayProviderEvents();
    Task<> StartPreloading();
    Task<> RunWaterfall();
    void OnAdAvailabilityChange(bool available) override;

    FullScreenAdEvents m_events;
    IFullScreenAdProvider& m_adProvider;
};

} // namespace Dasko::Sdk::Ads
