#pragma once

#include "services/sdk_ads/ad_providers.h"

namespace Dasko::Sdk::MediationMax {

/// Builds the mediation's three providers and offers them to the ad facade, which keeps them and drops this. It is made
/// at every start, whichever source of ads is chosen, so making it starts nothing and logs nothing.
class MaxServiceProvider final : public Ads::IServiceProvider<Ads::IInterstitialAdProvider>,
                                 public Ads::IServiceProvider<Ads::IRewardedAdProvider>,
                                 public Ads::IServiceProvider<Ads::IBannerAdProvider> {
public:
    static constexpr const char* kLogCategory = "Dasko.Sdk.MediationMax";

    MaxServiceProvider();

    std::shared_ptr<Ads::IInterstitialAdProvider>
    GetService(std::type_identity<Ads::IInterstitialAdProvider>) override {
        return m_interstitialAdProvider;
    }
    std::shared_ptr<Ads::IRewardedAdProvider> GetService(std::type_identity<Ads::IRewardedAdProvider>) override {
        return m_rewardedAdProvider;
    }
    std::shared_ptr<Ads::IBannerAdProvider> GetService(std::type_identity<Ads::IBannerAdProvider>) override {
        return m_bannerAdProvider;
    }

private:
    std::shared_ptr<Ads::IInterstitialAdProvider> m_interstitialAdProvider;
    std::shared_ptr<Ads::IRewardedAdProvider> m_rewardedAdProvider;
    std::shared_ptr<Ads::IBannerAdProvider> m_bannerAdProvider;
};

} // namespace Dasko::Sdk::MediationMax
