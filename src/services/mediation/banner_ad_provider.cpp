/*
 * Creates, shows and destroys banners through the mediation SDK and mirrors them in two maps.
 * m_createdBanners holds style, placement and visibility once the SDK has been asked for the
 * banner, and m_lifetimes lets a unit's load be cancelled from its start. A load passes from
 * LoadAdAsync through DoLoadAsync to TryLoadAd, then waits for the SDK's report and the monitors'
 * verdict. A new load or DestroyAd ends the lifetime, and the older load sees that at its next
 * token check.
 */
#include "services/mediation/banner_ad_provider.h"

#include "engine/math/math.h"

namespace Dasko::Sdk::MediationMax {
namespace {

constexpr float kSmallestSquaredSize = 9.9999994e-11f;

IMediationSdk& Mediation() {
    return IMediationSdk::Instance();
}

// Any position other than Top ends up at the bottom centre.
BannerAnchor AnchorOf(const IReadOnlyBannerStyle& style) {
    return style.Position == BannerPosition::Top ? BannerAnchor::TopCenter : BannerAnchor::BottomCenter;
}

} // namespace

// The logger is copied and not moved, because the base class and the monitor bundle both take it.
ApplovinMaxBannerAdProvider::ApplovinMaxBannerAdProvider(std::shared_ptr<ILogger> logger,
                                                         std::shared_ptr<IMaxInitializer> maxInitializer,
                                                         AdAnalytics analyticsController,
                                                         Monitors<IBannerAdMonitor> adMonitors)
    : MediatedAdProvider(AdFormat::Banner, logger, std::move(maxInitializer), std::move(analyticsController),
                         {std::move(adMonitors), logger}) {}

void ApplovinMaxBannerAdProvider::Subscribe(MediationCallbacks& callbacks) {
    callbacks.Clicked.Add(this, &ApplovinMaxBannerAdProvider::OnAdClickedEvent);
    callbacks.ScreenPresented.Add(
        this, [this](const std::string& adUnitId, const MediatedAd&) { Raise(AdScreenPresented, InfoOf(adUnitId)); });
    callbacks.ScreenDismissed.Add(
        this, [this](const std::string& adUnitId, const MediatedAd&) { Raise(AdScreenDismissed, InfoOf(adUnitId)); });
    m_analyticsController.CustomBannerDataInvalidated().Add(this,
                                                            &ApplovinMaxBannerAdProvider::UpdateAllCustomBannerData);
}

Task<bool> ApplovinMaxBannerAdProvider::LoadAdAsync(std::string adUnitId, std::string placementName,
                                                    IReadOnlyBannerStyle style) {
    if (m_lifetimes.contains(adUnitId))
        DestroyAd(adUnitId);
    const CancellationToken token = m_lifetimes[adUnitId].Token();
    const BannerInfo banner{.BannerStyle = style, .PlacementName = std::move(placementName)};
    const bool loaded = co_await DoLoadAsync(adUnitId, banner, token);
    // Must come before the monitors and listeners hear of the result. If a second load of the unit
    // replaced this one during the wait, AdLoadConsumed would otherwise hit the second load, and
    // listeners would get a stale report.
    token.ThrowIfCancelled();
    if (!loaded)
        m_adMonitor.AdLoadConsumed(adUnitId);
    Raise(loaded ? AdLoaded : AdLoadFailed, AdInfo{adUnitId});
    co_return loaded;
}

Task<bool> ApplovinMaxBannerAdProvider::DoLoadAsync(std::string adUnitId, BannerInfo banner, CancellationToken token) {
    // Taken before the request goes out, so that an early answer from the SDK still finds someone
    // waiting.
    const Task<bool> report = NextLoadReport(adUnitId);
    if (!co_await TryLoadAd(adUnitId, std::move(banner), token) || !co_await report)
        co_return false;
    co_return co_await m_adMonitor.ValidateAdLoadAsync(adUnitId);
}

Task<bool> ApplovinMaxBannerAdProvider::TryLoadAd(std::string adUnitId, BannerInfo banner, CancellationToken token) {
    co_await m_adMonitor.BeforeAdLoadAsync(adUnitId, banner.BannerStyle);
    // The monitors' wait may outlast the banner's lifetime. Standing before the creation, the
    // check keeps a cancelled load from making a banner, and standing outside the try, it reaches
    // the caller as a cancellation and not as a failed load.
    token.ThrowIfCancelled();
    try {
        m_analyticsController.RegisterAdLoadStarted(adUnitId);
        Mediation().CreateBanner(adUnitId, AnchorOf(banner.BannerStyle));
        Mediation().SetUnitExtraParameter(m_format, adUnitId, "adaptive_banner", "true");
        Mediation().SetUnitExtraParameter(m_format, adUnitId, "disable_auto_retries", "true");
        // SetAdStyle looks the unit up with at(), so the entry has to exist first.
        m_createdBanners.emplace(adUnitId, banner);
        SetAdStyle(adUnitId, banner.BannerStyle);
        Mediation().SetBannerPlacement(adUnitId, banner.PlacementName);
        UpdateCustomBannerData(adUnitId, banner.PlacementName);
        co_return true;
    } catch (const std::exception&) {
        m_logger->LogError("Exception while loading a banner ad.", std::current_exception());
        // The record and the SDK's banner go together, so CanShowAd is false after a failed
        // request.
        RemoveBanner(adUnitId);
        co_return false;
    }
}

void ApplovinMaxBannerAdProvider::DestroyAd(const std::string& adId) {
    // Goes first, so that a load woken by the cleanup below finds its token cancelled and raises
    // no event.
    m_lifetimes.erase(adId);
    m_adMonitor.AdLoadConsumed(adId);
    RemoveBanner(adId);
}

void ApplovinMaxBannerAdProvider::RemoveBanner(const std::string& adId) {
    CancelPendingLoads(adId);
    m_createdBanners.erase(adId);
    Mediation().DestroyBanner(adId);
}

void ApplovinMaxBannerAdProvider::ShowAd(const std::string& adId) {
    m_createdBanners.at(adId).IsShown = true;
    Mediation().ShowBanner(adId);
}

void ApplovinMaxBannerAdProvider::HideAd(const std::string& adId) {
    m_createdBanners.at(adId).IsShown = false;
    Mediation().HideBanner(adId);
}

std::optional<IReadOnlyBannerStyle> ApplovinMaxBannerAdProvider::GetAdStyle(const std::string& adId) const {
    return CanShowAd(adId) ? std::optional(m_createdBanners.at(adId).BannerStyle) : std::nullopt;
}

void ApplovinMaxBannerAdProvider::SetAdStyle(const std::string& adId, const IReadOnlyBannerStyle& style) {
    // An unknown unit throws here, before the SDK is touched.
    m_createdBanners.at(adId).BannerStyle = style;
    Mediation().SetBannerBackgroundColor(adId, style.BackgroundColor);
    Mediation().UpdateBannerPosition(adId, AnchorOf(style));
}

PixelRect ApplovinMaxBannerAdProvider::GetAdRect(const std::string& adId) const {
    if (!CanShowAd(adId) || !m_createdBanners.at(adId).IsShown)
        return {};
    const auto [left, top, width, height] = Mediation().GetBannerLayout(adId);
    if (width * width + height * height < kSmallestSquaredSize)
        return {};
    const float density = Mediation().ScreenDensity();
    // The layout is measured from the top in density-independent units, the result from the bottom
    // in pixels. With density 2 and a screen 2000 high, top 950 and height 50 give 2000 - 1900 -
    // 100 = 0, a banner on the lower edge.
    const float bottom = static_cast<float>(Screen::Height()) - top * density - height * density;
    return {Math::RoundToInt(left * density), Math::RoundToInt(bottom), Math::RoundToInt(width * density),
            Math::RoundToInt(height * density)};
}

void ApplovinMaxBannerAdProvider::UpdateCustomBannerData(const std::string& adUnitId,
                                                         const std::string& placementName) const {
    Mediation().SetBannerCustomData(adUnitId, m_analyticsController.MakeBannerAdCustomData(adUnitId, placementName));
}

void ApplovinMaxBannerAdProvider::UpdateAllCustomBannerData() const {
    for (const auto& [adUnitId, banner] : m_createdBanners)
        UpdateCustomBannerData(adUnitId, banner.PlacementName);
}

// The ad data that comes with the click is passed over; the placement is taken from the record
// made at load.
void ApplovinMaxBannerAdProvider::OnAdClickedEvent(const std::string& adUnitId, const MediatedAd&) const {
    Raise(AdClicked, InfoOf(adUnitId));
}

AdInfo ApplovinMaxBannerAdProvider::InfoOf(const std::string& adUnitId) const {
    return {adUnitId, CanShowAd(adUnitId) ? m_createdBanners.at(adUnitId).PlacementName : ""};
}

} // namespace Dasko::Sdk::MediationMax
