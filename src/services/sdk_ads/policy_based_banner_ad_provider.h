#pragma once

#include "services/sdk_ads/adverts.h"
#include "services/sdk_ads/policy_based_ads.h"

namespace Dasko::Sdk::Ads {

/// The banner service. Showing a banner does not use it up.
class PolicyBasedBannerAdProvider final : public PolicyBasedAds, public IBannerAds {
public:
    PolicyBasedBannerAdProvider(IBannerAdProvider& provider,
                                const Configuration::ConfigHandlePtr<BannerWaterfallConfig>& config,
                                TypedAdBlocker adBlocker);

    Task<> InitializeAsync();
    /// Ends the events: the provider is no longer heard, and availability no longer looked at.
    void Deinitialize();

    BannerAdEvents& Events() override { return m_events; }
    BannerStyle& AdStyle() override { return m_adStyle; }
    void LoadAd(const std::string& placementName) override;
    void ShowAd() override;
    void HideAd() override;
    PixelRect GetAdRect() const override;
    void DestroyAd() override;

private:
    Task<> Load(CancellationToken token);
    void OnAdAvailabilityChange(bool available) override;
    void OnStyleChanged();

    BannerStyle m_adStyle;
    BannerAdEvents m_events;
    IBannerAdProvider& m_adProvider;
    std::optional<Lifetime> m_load; ///< Of the latest request, which the next one cancels.
    std::string m_adLoadPlacementName = "defaultPlacementName";
    bool m_adShowIsPending = false;
};

} // namespace Dasko::Sdk::Ads
