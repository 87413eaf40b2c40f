/*
 * Simulates rewarded, interstitial and banner ads: a load is a timed wait or a prompt that a
 * tester answers, and a shown ad is a page built from a template. The service provider creates one
 * provider per format and registers itself in static initialization. All formats load through
 * SimulateLoad, which returns the outcome or throws once the provider's lifetime token is
 * cancelled. The providers turn that outcome into events. Full-screen ads spend one load on each
 * show and get their page only then, while a banner gets its page at load time and keeps it until
 * it is destroyed or replaced.
 */
#include "services/sdk_ads/dummy/dummy_ad_providers.h"

#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "services/sdk_ads/dummy/load_ad_prompt.h"

namespace Dasko::Sdk::Ads::Dummy {

/// Offers the dummy providers to the ad facade, which knows this class by its full name.
class DummyAdsServiceProvider final : public IServiceProvider<IRewardedAdProvider>,
                                      public IServiceProvider<IInterstitialAdProvider>,
                                      public IServiceProvider<IBannerAdProvider> {
    std::shared_ptr<IRewardedAdProvider> GetService(std::type_identity<IRewardedAdProvider>) override {
        return m_rewardedAdProvider;
    }
    std::shared_ptr<IInterstitialAdProvider> GetService(std::type_identity<IInterstitialAdProvider>) override {
        return m_interstitialAdProvider;
    }
    std::shared_ptr<IBannerAdProvider> GetService(std::type_identity<IBannerAdProvider>) override {
        return m_bannerAdProvider;
    }

    // Created once with this object, so every caller gets the same instance and shares its loaded
    // state.
    std::shared_ptr<IRewardedAdProvider> m_rewardedAdProvider = std::make_shared<DummyRewardedAdProvider>();
    std::shared_ptr<IInterstitialAdProvider> m_interstitialAdProvider = std::make_shared<DummyInterstitialAdProvider>();
    std::shared_ptr<IBannerAdProvider> m_bannerAdProvider = std::make_shared<DummyBannerAdProvider>();
};

namespace {

// The initializer is there for its side effect: the registration runs when this file's statics are
// initialized.
const bool kRegistered =
    ReflectionUtility::Register<DummyAdsServiceProvider, IServiceProvider<IRewardedAdProvider>,
                                IServiceProvider<IInterstitialAdProvider>, IServiceProvider<IBannerAdProvider>>();

// The last field is a pointer to a member, not a value, so the duration is read from the config at
// each load.
constexpr DummyFormat kRewarded{"Rewarded", kRewardedPage, &DummyAdsConfig::RewardedLoadDurationInSeconds};
constexpr DummyFormat kInterstitial{"Interstitial", kInterstitialPage,
                                    &DummyAdsConfig::InterstitialLoadDurationInSeconds};
constexpr DummyFormat kBanner{"Banner", kBannerStrip, &DummyAdsConfig::BannerLoadDurationInSeconds};

// The strings are taken by value because the coroutine goes on after the caller's arguments may be
// gone.
Task<bool> SimulateLoad(DummyFormat format, std::string adUnitId, CancellationToken token) {
    const DummyAdsConfig config = *Configuration::Config::GetHandle<DummyAdsConfig>()->Config();
    // A negative duration counts as zero: -1 gives a load that waits 0 seconds.
    const double seconds = std::max(config.*format.loadSeconds, 0.0f);
    bool loaded = true;
    if (config.ShowAdPrompts)
        loaded = co_await LoadAdPromptContainer::Show(adUnitId, format.name, seconds);
    else
        co_await Delay(seconds, token);
    // The prompt is not given the token, so cancellation is checked here for both branches.
    // Throwing keeps the awaiting provider from touching its members after its Lifetime member has
    // cancelled.
    token.ThrowIfCancelled();
    co_return loaded;
}

} // namespace

void DummyAdsConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("ShowAdPrompts", ShowAdPrompts);
    fields.Add("BannerLoadDurationInSeconds", BannerLoadDurationInSeconds);
    fields.Add("InterstitialLoadDurationInSeconds", InterstitialLoadDurationInSeconds);
    fields.Add("RewardedLoadDurationInSeconds", RewardedLoadDurationInSeconds);
}

template <class Interface>
Task<bool> DummyFullScreenAdProvider<Interface>::LoadAdAsync(std::string adUnitId) {
    // A ready ad answers for any unit, and AdLoaded is not raised a second time.
    if (m_isAdLoaded)
        co_return true;
    if (co_await SimulateLoad(m_format, adUnitId, m_lifetime.Token())) {
        m_isAdLoaded = true;
        this->AdLoaded({adUnitId, ""});
    } else {
        this->AdLoadFailed({adUnitId, ""});
    }
    co_return m_isAdLoaded;
}

template <class Interface>
void DummyFullScreenAdProvider<Interface>::ShowAd(const std::string& adId, const std::string& placementName) {
    const IAdInfo info{adId, placementName};
    if (!m_isAdLoaded)
        return this->AdShowFailed(info);
    // The handlers below outlive this call, so they capture the info and the page by value.
    // OnClosed later reads the ad info and the reward from that page.
    const Ref<DummyFullScreenAd> page = CreatePage<DummyFullScreenAd>(m_format.templateName);
    page->SetAdInfo(info);
    page->FailedToShow.Add(this, [this, info] { this->AdShowFailed(info); });
    page->Closed.Add(this, [this, page] { OnClosed(*page); });
    // One load pays for one show. The flag is cleared before AdShown is raised, so a listener that
    // starts the next load there gets a real one, not the early return in LoadAdAsync.
    m_isAdLoaded = false;
    this->AdShown(info);
}

template <class Interface>
void DummyFullScreenAdProvider<Interface>::OnClosed(const DummyFullScreenAd& page) {
    // The reward goes first: the game takes an ad that closes without one for a refusal.
    if (const auto& reward = page.Reward())
        this->AdRewardEarned(page.AdInfo(), *reward);
    this->AdHidden(page.AdInfo());
}

// The template bodies are in this file and the header declares these instantiations extern, so
// another interface needs a line in both places. Both interfaces must offer AdRewardEarned, since
// OnClosed is compiled for each.
template class DummyFullScreenAdProvider<IRewardedAdProvider>;
template class DummyFullScreenAdProvider<IInterstitialAdProvider>;

DummyRewardedAdProvider::DummyRewardedAdProvider() : DummyFullScreenAdProvider(kRewarded) {}

DummyInterstitialAdProvider::DummyInterstitialAdProvider() : DummyFullScreenAdProvider(kInterstitial) {}

Task<bool> DummyBannerAdProvider::LoadAdAsync(std::string adUnitId, std::string placementName,
                                              IReadOnlyBannerStyle style) {
    const IAdInfo info{adUnitId, placementName};
    if (!co_await SimulateLoad(kBanner, adUnitId, m_lifetime.Token())) {
        AdLoadFailed(info);
        co_return false;
    }
    // The earlier banner goes only after the new load has succeeded, so a failed load leaves it in
    // place.
    DestroyAd(adUnitId);
    m_instantiatedBannerAd = CreatePage<DummyBannerAd>(kBanner.templateName);
    m_instantiatedBannerAd->BannerClicked.Add(this, [this, info] { AdClicked(info); });
    // Hiding and styling act on the member assigned above, and both come before AdLoaded, so a
    // listener that shows the banner at once is not undone.
    HideAd(adUnitId);
    SetAdStyle(adUnitId, style);
    AdLoaded(info);
    co_return true;
}

void DummyBannerAdProvider::ShowAd(const std::string& /*adId*/) {
    if (m_instantiatedBannerAd)
        m_instantiatedBannerAd->SetVisible(true);
}

void DummyBannerAdProvider::HideAd(const std::string& /*adId*/) {
    if (m_instantiatedBannerAd)
        m_instantiatedBannerAd->SetVisible(false);
}

void DummyBannerAdProvider::DestroyAd(const std::string& /*adId*/) {
    // The member is emptied before the page is destroyed, so CanShowAd turns false and a second
    // call does nothing.
    if (const Ref<DummyBannerAd> banner = std::exchange(m_instantiatedBannerAd, nullptr))
        banner->Owner().Destroy();
}

void DummyBannerAdProvider::SetAdStyle(const std::string& /*adId*/, const IReadOnlyBannerStyle& style) {
    // The style is kept even without a banner, and GetAdStyle goes on returning it after
    // DestroyAd. The next load replaces it with its own.
    m_currentStyle = style;
    if (m_instantiatedBannerAd)
        m_instantiatedBannerAd->SetBannerStyle(style);
}

PixelRect DummyBannerAdProvider::GetAdRect(const std::string& /*adId*/) const {
    return m_instantiatedBannerAd ? m_instantiatedBannerAd->GetAdRect() : PixelRect();
}

} // namespace Dasko::Sdk::Ads::Dummy
