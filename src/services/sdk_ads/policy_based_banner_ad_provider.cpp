/*
 * Loads one banner unit at a time and shows it when nothing forbids it. LoadAd runs the waterfall,
 * and its result names the unit that the show, hide, destroy and style calls work on. A show that
 * cannot happen yet is remembered, and the base class's tick leads to another try once the ad
 * turns available. Loading, hiding and destroying have no effect until InitializeAsync has
 * finished.
 */
#include "services/sdk_ads/policy_based_banner_ad_provider.h"

#include "remote_config/sdk_configuration/logging/logger.h"
#include "services/analytics/analytics.h"

namespace Dasko::Sdk::Ads {

PolicyBasedBannerAdProvider::PolicyBasedBannerAdProvider(
    IBannerAdProvider& provider, const Configuration::ConfigHandlePtr<BannerWaterfallConfig>& config,
    TypedAdBlocker adBlocker)
    : PolicyBasedAds(
          provider,
          [this](const std::string& adUnitId) {
              // The base class stores this loader before this class's own members are constructed.
              // That works because the members are first read when a load runs, which also means
              // that the style and placement are those of that moment.
              return m_adProvider.LoadAdAsync(adUnitId, m_adLoadPlacementName, m_adStyle.Value());
          },
          config, adBlocker, "Dasko.Sdk.Ads.BannerAds"),
      m_adStyle(config->Config()->DefaultBannerStyle.value_or(IReadOnlyBannerStyle())), m_adProvider(provider) {
    m_adStyle.PropertyChanged.Add(this, &PolicyBasedBannerAdProvider::OnStyleChanged);
}

Task<> PolicyBasedBannerAdProvider::InitializeAsync() {
    co_await InitializeProvider();
    m_adProvider.AdLoaded.Add(this, [this](const IAdInfo& info) {
        Post([this, info] {
            m_loadedAd = info;
            m_events.AdLoaded(info);
        });
    });
    m_adProvider.AdLoadFailed.Add(this,
                                  [this](const IAdInfo& info) { Post([this, info] { m_events.AdLoadFailed(info); }); });
    // Set last, once the handlers are in place, so that no load can start whose events would go
    // unheard.
    m_isInitialized = true;
}

void PolicyBasedBannerAdProvider::Deinitialize() {
    m_adProvider.AdLoaded.RemoveAll(this);
    m_adProvider.AdLoadFailed.RemoveAll(this);
    // Stops the tick, and makes an InitializeAsync that is still waiting for the provider throw
    // before it subscribes.
    m_lifetime.Cancel();
}

void PolicyBasedBannerAdProvider::LoadAd(const std::string& placementName) {
    if (!m_isInitialized)
        return;
    m_adLoadPlacementName = placementName;
    Load(m_load.emplace().Token());
}

Task<> PolicyBasedBannerAdProvider::Load(CancellationToken token) {
    co_await WaitUntilMayPreload(token);
    // An empty result also clears the unit of an earlier load.
    m_loadedAdConfig = co_await m_adWaterfall.LoadAd(token);
}

void PolicyBasedBannerAdProvider::ShowAd() {
    Analytics::Ads().UserTriesToShowAnAd(m_adLoadPlacementName, m_adProvider.AnalyticsAdTypeName());
    AdUnavailableReason reason{};
    // Whatever the reason for the refusal, the show stays pending; only the warning below is
    // limited to policies.
    m_adShowIsPending = !IsAdAvailable(reason);
    if (!m_adShowIsPending && m_loadedAdConfig) {
        Analytics::Ads().AdProviderShowRequest(m_adLoadPlacementName, m_adProvider.AnalyticsAdTypeName());
        m_adProvider.ShowAd(m_loadedAdConfig->AdUnitId);
    } else if (reason == AdUnavailableReason::RejectedByAdPolicy) {
        m_logger->LogWarning("Ad cannot be shown due to ad policies. Banner will be shown automatically when ad "
                             "policies allow it, unless you call HideAd() in the meantime.");
    }
}

void PolicyBasedBannerAdProvider::OnAdAvailabilityChange(bool available) {
    if (available && m_adShowIsPending)
        ShowAd();
}

void PolicyBasedBannerAdProvider::HideAd() {
    // A pending show is withdrawn, and in that case no hide goes to the provider.
    if (m_isInitialized && !std::exchange(m_adShowIsPending, false) && IsAdAvailable() && m_loadedAdConfig)
        m_adProvider.HideAd(m_loadedAdConfig->AdUnitId);
}

void PolicyBasedBannerAdProvider::DestroyAd() {
    if (!m_isInitialized || std::exchange(m_adShowIsPending, false) || !m_loadedAdConfig)
        return;
    // The provider needs the id, so the unit is forgotten only after this call. With the loaded ad
    // cleared too, the tick can report the loss.
    m_adProvider.DestroyAd(m_loadedAdConfig->AdUnitId);
    MarkAdAsUnloaded();
    m_loadedAdConfig.reset();
}

PixelRect PolicyBasedBannerAdProvider::GetAdRect() const {
    return m_loadedAdConfig ? m_adProvider.GetAdRect(m_loadedAdConfig->AdUnitId) : PixelRect();
}

// Without a loaded unit there is nothing to restyle, and the next load reads the current style
// anyway.
void PolicyBasedBannerAdProvider::OnStyleChanged() {
    // During a reload the unit can be without a banner.
    if (m_loadedAdConfig && m_adProvider.CanShowAd(m_loadedAdConfig->AdUnitId))
        m_adProvider.SetAdStyle(m_loadedAdConfig->AdUnitId, m_adStyle.Value());
}

} // namespace Dasko::Sdk::Ads
