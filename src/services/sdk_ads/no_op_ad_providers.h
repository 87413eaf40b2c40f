/*
 * Provides ad providers that never have an ad: loads report failure, and the show and banner
 * controls do nothing. Callers can use them like real providers, without null checks.
 */
#pragma once

#include "services/sdk_ads/ad_providers.h"

namespace Dasko::Sdk::Ads {

/// Stands in for a format that the chosen module does not offer: every load fails.
template <class Interface>
class NoOpFullScreenAdProvider final : public Interface {
public:
    std::string SourceName() const override { return "none"; }
    Task<> InitializeAsync() override { co_return; }
    bool CanShowAd(const std::string&) const override { return false; }
    // Raises no event, not even AdShowFailed, so a caller should ask CanShowAd first.
    void ShowAd(const std::string&, const std::string&) override {}
    Task<bool> LoadAdAsync(std::string adUnitId) override {
        // The failure is told twice, by the event to listeners and by the result to whoever
        // awaits. The placement is empty because a full-screen load is not given one.
        this->AdLoadFailed({adUnitId, ""});
        co_return false;
    }
};

using NoOpRewardedAdProvider = NoOpFullScreenAdProvider<IRewardedAdProvider>;
using NoOpInterstitialAdProvider = NoOpFullScreenAdProvider<IInterstitialAdProvider>;

class NoOpBannerAdProvider final : public IBannerAdProvider {
public:
    std::string SourceName() const override { return "none"; }
    Task<> InitializeAsync() override { co_return; }
    bool CanShowAd(const std::string&) const override { return false; }
    void ShowAd(const std::string&) override {}
    void HideAd(const std::string&) override {}
    void DestroyAd(const std::string&) override {}
    // No style is ever stored, so SetAdStyle has no effect on this.
    std::optional<IReadOnlyBannerStyle> GetAdStyle(const std::string&) const override { return std::nullopt; }
    void SetAdStyle(const std::string&, const IReadOnlyBannerStyle&) override {}
    Task<bool> LoadAdAsync(std::string adUnitId, std::string placementName, IReadOnlyBannerStyle) override {
        // Unlike a full-screen load, a banner load knows its placement and passes it on.
        AdLoadFailed({adUnitId, placementName});
        co_return false;
    }
    PixelRect GetAdRect(const std::string&) const override { return {}; }
};

} // namespace Dasko::Sdk::Ads
