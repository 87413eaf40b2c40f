#pragma once

#include "remote_config/sdk_configuration/config_record.h"
#include "services/sdk_ads/ad_providers.h"
#include "services/sdk_ads/game_clock.h"

// Providers that fetch nothing: a load is a wait, and an ad is a page of our own. Each holds one ad at a time, whatever
// its unit.
namespace Dasko::Sdk::Ads::Dummy {

class DummyBannerAd;
class DummyFullScreenAd;

struct DummyAdsConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-ads-dummy"};

    /// Shows each load as a prompt, on which a tester decides how it ends.
    bool ShowAdPrompts = false;
    float BannerLoadDurationInSeconds = 2;
    float InterstitialLoadDurationInSeconds = 2;
    float RewardedLoadDurationInSeconds = 3;

    void Describe(Configuration::ConfigFields& fields) override;
};

/// What tells one format's dummy ads from another's.
struct DummyFormat {
    const char* name;
    const char* templateName;
    float DummyAdsConfig::* loadSeconds;
};

template <class Interface>
class DummyFullScreenAdProvider : public Interface, public Referable {
public:
    std::string SourceName() const override { return "dummy"; }
    Task<> InitializeAsync() override { co_return; }
    bool CanShowAd(const std::string&) const override { return m_isAdLoaded; }
    Task<bool> LoadAdAsync(std::string adUnitId) override;
    void ShowAd(const std::string& adId, const std::string& placementName) override;

protected:
    explicit DummyFullScreenAdProvider(DummyFormat format) : m_format(format) {}

private:
    void OnClosed(const DummyFullScreenAd& page);

    DummyFormat m_format;
    bool m_isAdLoaded = false;
    Lifetime m_lifetime;
};

extern template class DummyFullScreenAdProvider<IRewardedAdProvider>;
extern template class DummyFullScreenAdProvider<IInterstitialAdProvider>;

class DummyRewardedAdProvider final : public DummyFullScreenAdProvider<IRewardedAdProvider> {
public:
    DummyRewardedAdProvider();
};

class DummyInterstitialAdProvider final : public DummyFullScreenAdProvider<IInterstitialAdProvider> {
public:
    DummyInterstitialAdProvider();
};

class DummyBannerAdProvider final : public IBannerAdProvider, public Referable {
public:
    std::string SourceName() const override { return "dummy"; }
    Task<> InitializeAsync() override { co_return; }
    bool CanShowAd(const std::string&) const override { return static_cast<bool>(m_instantiatedBannerAd); }
    void ShowAd(const std::string& adId) override;
    void HideAd(const std::string& adId) override;
    void DestroyAd(const std::string& adId) override;
    std::optional<IReadOnlyBannerStyle> GetAdStyle(const std::string&) const override { return m_currentStyle; }
    void SetAdStyle(const std::string& adId, const IReadOnlyBannerStyle& style) override;
    /// The new banner takes the place of an earlier one, and starts hidden.
    Task<bool> LoadAdAsync(std::string adUnitId, std::string placementName, IReadOnlyBannerStyle style) override;
    PixelRect GetAdRect(const std::string& adId) const override;

private:
    Ref<DummyBannerAd> m_instantiatedBannerAd;
    std::optional<IReadOnlyBannerStyle> m_currentStyle;
    Lifetime m_lifetime;
};

} // namespace Dasko::Sdk::Ads::Dummy
