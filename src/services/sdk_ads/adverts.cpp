/*
 * Builds the ad facade: it picks a provider for each format, wraps it in a service that is subject
 * to the ad policies, and hands out both. CreateAdverts sets the dummy module's priority from the
 * configuration, and the constructor of Adverts then asks the modules for providers. The three
 * services share one ad blocker, whose policies are replaced whenever the policy configuration
 * announces an update.
 */
#include "services/sdk_ads/adverts.h"

#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "services/sdk_ads/cross_module_service_provider.h"
#include "services/sdk_ads/no_op_ad_providers.h"
#include "services/sdk_ads/policies/ad_policy_config.h"
#include "services/sdk_ads/policies/ads_game_state.h"
#include "services/sdk_ads/policy_based_banner_ad_provider.h"
#include "services/sdk_ads/policy_based_full_screen_ads.h"

namespace Dasko::Sdk {
namespace Ads {

using Configuration::Config;

struct AdProviderSelectionConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-ads-ad-provider-selection"};

    bool ForceDummyAdsInEditor = true;
    bool ForceDummyAdsOnDevice = false;

    // The editor and a device have separate switches; by default just the editor forces dummy ads.
    bool ForcesDummyAds() const { return ApplicationInfo::IsEditor ? ForceDummyAdsInEditor : ForceDummyAdsOnDevice; }

    void Describe(Configuration::ConfigFields& fields) override {
        fields.Add("ForceDummyAdsInEditor", ForceDummyAdsInEditor);
        fields.Add("ForceDummyAdsOnDevice", ForceDummyAdsOnDevice);
    }
};

namespace {

// Falls back to the no-op provider when the chosen module returns null, so the result is never
// null. When no module can be started at all, GetService throws instead, and the exception passes
// through here.
template <class Provider, class NoOp>
std::shared_ptr<Provider> ProviderOr(CrossModuleServiceProvider& modules) {
    const std::shared_ptr<Provider> provider = modules.GetService<Provider>();
    return provider ? provider : std::make_shared<NoOp>();
}

/// Owns the providers, the policies and the three services that stand on them.
class Adverts final : public IAdverts, public Referable {
public:
    explicit Adverts(CrossModuleServiceProvider& modules)
        : m_rewardedAdProvider(ProviderOr<IRewardedAdProvider, NoOpRewardedAdProvider>(modules)),
          m_interstitialAdProvider(ProviderOr<IInterstitialAdProvider, NoOpInterstitialAdProvider>(modules)),
          m_bannerAdProvider(ProviderOr<IBannerAdProvider, NoOpBannerAdProvider>(modules)),
          m_gameStateController(*m_rewardedAdProvider, *m_interstitialAdProvider),
          m_adPolicyConfigHandle(Config::GetHandle<AdPolicyConfig>()), m_adBlocker(m_gameStateController.GameState()),
          m_rewarded(*m_rewardedAdProvider, Config::GetHandle<RewardedWaterfallConfig>(),
                     {m_adBlocker, AdType::RewardedVideo}, "Dasko.Sdk.Ads.RewardedAds"),
          m_interstitial(*m_interstitialAdProvider, Config::GetHandle<InterstitialWaterfallConfig>(),
                         {m_adBlocker, AdType::Interstitial}, "Dasko.Sdk.Ads.InterstitialAds"),
          m_banner(*m_bannerAdProvider, Config::GetHandle<BannerWaterfallConfig>(), {m_adBlocker, AdType::Banner}) {
        // Later updates arrive through the event; the direct call below puts the first policies in
        // place before the constructor ends.
        m_adPolicyConfigHandle->UpdateAvailable.Add(this, &Adverts::ReloadPolicies);
        ReloadPolicies();
    }

    IRewardedAds& Rewarded() override { return m_rewarded; }
    IInterstitialAds& Interstitial() override { return m_interstitial; }
    IBannerAds& Banner() override { return m_banner; }
    IRewardedAdProvider& RewardedAdProvider() override { return *m_rewardedAdProvider; }
    IInterstitialAdProvider& InterstitialAdProvider() override { return *m_interstitialAdProvider; }
    IBannerAdProvider& BannerAdProvider() override { return *m_bannerAdProvider; }
    // The rewarded provider answers for the whole facade, even if another format's provider comes
    // from a different module.
    std::string SourceName() const override { return m_rewardedAdProvider->SourceName(); }

    // The formats start one after another, so an exception from one leaves those after it
    // uninitialized.
    Task<> InitializeAsync() override {
        co_await m_rewarded.InitializeAsync();
        co_await m_interstitial.InitializeAsync();
        co_await m_banner.InitializeAsync();
    }

private:
    // UpdateConfig has to come before Config is read, or the policies would be built from the
    // earlier configuration. The whole set is replaced, and it also depends on whether this is the
    // player's first session.
    void ReloadPolicies() {
        m_adPolicyConfigHandle->UpdateConfig();
        m_adBlocker.SetPolicies(AdPolicies::FromConfig(*m_adPolicyConfigHandle->Config(),
                                                       m_gameStateController.GameState().IsFirstGameSession()));
    }

    // The order of these members matters: they are built from top to bottom, and the constructor
    // hands earlier ones to later ones. The providers come first, then the game state, then the
    // blocker that reads it, and last the services that use a provider and the blocker.
    // Destruction runs the other way, so the services go before what they use.
    std::shared_ptr<IRewardedAdProvider> m_rewardedAdProvider;
    std::shared_ptr<IInterstitialAdProvider> m_interstitialAdProvider;
    std::shared_ptr<IBannerAdProvider> m_bannerAdProvider;
    AdsGameStateController m_gameStateController;
    Configuration::ConfigHandlePtr<AdPolicyConfig> m_adPolicyConfigHandle;
    PolicyAdBlocker m_adBlocker;
    PolicyBasedFullScreenAds m_rewarded;
    PolicyBasedFullScreenAds m_interstitial;
    PolicyBasedBannerAdProvider m_banner;
};

} // namespace
} // namespace Ads

std::shared_ptr<IAdverts> CreateAdverts() {
    using Limits = std::numeric_limits<int>;
    const auto selection = Configuration::Config::GetHandle<Ads::AdProviderSelectionConfig>();
    Ads::CrossModuleServiceProvider modules;
    // This must precede the construction of Adverts, which does the picking. The highest priority
    // puts the dummy module ahead of the others; the lowest leaves it behind modules of the
    // default priority 0, so that it serves only when none of them can be started.
    modules.SetPriority("Dasko.Sdk.Ads.Dummy.DummyAdsServiceProvider",
                        selection->Config()->ForcesDummyAds() ? Limits::max() : Limits::min());
    return std::make_shared<Ads::Adverts>(modules);
}

} // namespace Dasko::Sdk
