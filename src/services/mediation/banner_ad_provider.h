#pragma once

#include "services/mediation/ad_records.h"
#include "services/mediation/mediated_ad_provider.h"
#include "services/mediation/monitors/ad_monitor_bundles.h"
#include "services/sdk_ads/game_clock.h"

namespace Dasko::Sdk::MediationMax {

/// Drives the mediation SDK's banners, one for each unit, and keeps their custom data current. It never raises
/// `AdRevenuePaid`.
class ApplovinMaxBannerAdProvider final : public MediatedAdProvider<Ads::IBannerAdProvider, BannerAdMonitorBundle> {
public:
    ApplovinMaxBannerAdProvider(std::shared_ptr<ILogger> logger, std::shared_ptr<IMaxInitializer> maxInitializer,
                                AdAnalytics analyticsController, Monitors<IBannerAdMonitor> adMonitors);

    /// The new banner takes the place of the unit's earlier one, and starts hidden. It stays until `DestroyAd`, also
    /// when its load fails, unless the request itself does. A load is cancelled when its banner is destroyed or
    /// replaced meanwhile.
    Task<bool> LoadAdAsync(std::string adUnitId, std::string placementName, IReadOnlyBannerStyle style) override;
    bool CanShowAd(const std::string& adId) const override { return m_createdBanners.contains(adId); }
    void DestroyAd(const std::string& adId) override;
    std::optional<IReadOnlyBannerStyle> GetAdStyle(const std::string& adId) const override;
    PixelRect GetAdRect(const std::string& adId) const override;

    // These three throw `std::out_of_range` for a unit without a banner.
    void ShowAd(const std::string& adId) override;
    void HideAd(const std::string& adId) override;
    void SetAdStyle(const std::string& adId, const IReadOnlyBannerStyle& style) override;

private:
    void Subscribe(MediationCallbacks& callbacks) override;
    Task<bool> DoLoadAsync(std::string adUnitId, BannerInfo banner, CancellationToken token);
    Task<bool> TryLoadAd(std::string adUnitId, BannerInfo banner, CancellationToken token);
    void RemoveBanner(const std::string& adId);
    void UpdateCustomBannerData(const std::string& adUnitId, const std::string& placementName) const;
    void UpdateAllCustomBannerData() const;
    void OnAdClickedEvent(const std::string& adUnitId, const MediatedAd& adInfo) const;
    /// Without a placement once the unit's banner has gone.
    AdInfo InfoOf(const std::string& adUnitId) const;

    std::map<std::string, BannerInfo> m_createdBanners;
    std::map<std::string, Ads::Lifetime> m_lifetimes; ///< Of each unit's banner, from the start of its load.
};

} // namespace Dasko::Sdk::MediationMax
