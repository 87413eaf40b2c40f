/*
 * Answers the mediation interface inside the process. A load request is announced at once and
 * finished in a posted call, which settles whether the unit is ready and raises Loaded or
 * LoadFailed. Showing a full-screen ad uses that readiness up and opens a dummy page, whose
 * closing or failure raises the remaining callbacks. Banners have a map of their own: their strip
 * appears when a load finishes, and changes made before that are only recorded.
 */
#include "services/mediation/platform/local_mediation_sdk.h"

#include "engine/async/task.h"
#include "services/sdk_ads/dummy/dummy_ad_pages.h"

namespace Dasko::Sdk::MediationMax {
namespace {

using namespace Ads::Dummy;

constexpr const char* kNetworkName = "local";
constexpr const char* kNoFill = "No fill";

enum ErrorCode { kNoFillCode = 1, kNotReadyCode, kDisplayFailedCode };

WaterfallInfo WaterfallOfOne(AdLoadState state, std::optional<std::string> error = {}) {
    return {.Name = "local-waterfall",
            .TestName = "control",
            .NetworkResponses = {NetworkResponse{state, kNetworkName, 0, std::move(error)}}};
}

} // namespace

IMediationSdk& IMediationSdk::Instance() {
    return LocalMediationSdk::Get();
}

void LocalMediationSdk::SetExtraParameter(const std::string& key, const std::string& value) {
    m_settings.ExtraParameters[key] = value;
}

// Repeated calls are not merged: two of them leave StartRequests at 2, keep the second list of
// units and raise SdkInitialized twice.
void LocalMediationSdk::Initialize(const std::vector<std::string>& adUnitIds) {
    m_settings.AdUnitIds = adUnitIds;
    ++m_settings.StartRequests;
    MainThread::Post(Delegate<>(this, [this] { SdkInitialized(); }));
}

void LocalMediationSdk::SetUnitExtraParameter(AdFormat format, const std::string& adUnitId, const std::string& key,
                                              const std::string& value) {
    m_units[{format, adUnitId}].ExtraParameters[key] = value;
}

void LocalMediationSdk::SetLocalExtraParameter(AdFormat format, const std::string& adUnitId, const std::string& key,
                                               std::any value) {
    // The unit is created on first mention, so parameters can be set before its first load. They
    // stay until the same key is set again; a load does not clear them.
    m_units[{format, adUnitId}].LocalExtraParameters[key] = std::move(value);
}

void LocalMediationSdk::LoadAd(AdFormat format, const std::string& adUnitId) {
    // Raised before the load is posted. Fill is looked up only in FinishLoad, so a handler can
    // still decide the outcome of this very load through UnitsWithoutFill.
    LoadRequested(adUnitId);
    MainThread::Post(Delegate<>(this, [=, this] { FinishLoad(format, adUnitId); }));
}

void LocalMediationSdk::FinishLoad(AdFormat format, const std::string& adUnitId) {
    const bool filled = !UnitsWithoutFill.contains(adUnitId);
    // Written on failure too, so a failed reload takes away an ad that was ready before.
    m_units[{format, adUnitId}].IsReady = filled;
    if (!filled) {
        const MediationError error{kNoFillCode, kNoFill, WaterfallOfOne(AdLoadState::FailedToLoad, kNoFill)};
        return Callbacks(format).LoadFailed(adUnitId, error);
    }
    // The strip comes before the callback, so a Loaded handler can already ask for the banner's
    // layout.
    if (format == AdFormat::Banner)
        CreateStrip(adUnitId);
    Callbacks(format).Loaded(adUnitId, DescribeAd(format, adUnitId));
}

MediatedAd LocalMediationSdk::DescribeAd(AdFormat format, const std::string& adUnitId) {
    return {.AdUnitId = adUnitId,
            .Placement = GetUnit(format, adUnitId).Placement,
            .NetworkName = kNetworkName,
            .Revenue = Revenue,
            .RevenuePrecision = "exact",
            .Waterfall = WaterfallOfOne(AdLoadState::AdLoaded)};
}

bool LocalMediationSdk::IsAdReady(AdFormat format, const std::string& adUnitId) const {
    // Uses find because the bracket operator would add the unit; one never mentioned is simply not
    // ready.
    const auto unit = m_units.find({format, adUnitId});
    return unit != m_units.end() && unit->second.IsReady;
}

void LocalMediationSdk::ShowAd(AdFormat format, const std::string& adUnitId, const std::string& placement,
                               const std::string& customData) {
    Unit& unit = m_units[{format, adUnitId}];
    // Stored before DescribeAd, which copies the placement from the unit into the ad.
    unit.Placement = placement;
    unit.CustomData = customData;
    const MediatedAd ad = DescribeAd(format, adUnitId);
    // Reads and clears the flag in one step, so each load allows one show. A second show without a
    // new load fails with kNotReadyCode, which is 2.
    if (!std::exchange(unit.IsReady, false))
        return Callbacks(format).DisplayFailed(ad.AdUnitId, {kNotReadyCode, "No ad is ready"}, ad);

    const auto page = CreatePage<DummyFullScreenAd>(format == AdFormat::Rewarded ? kRewardedPage : kInterstitialPage);
    page->SetAdInfo({adUnitId, placement});
    page->FailedToShow.Add(this, [=, this] {
        Callbacks(format).DisplayFailed(ad.AdUnitId, {kDisplayFailedCode, "The ad was made to fail"}, ad);
    });
    page->Closed.Add(this, [=, this] { OnPageClosed(format, ad, *page); });
    // Raised last, when the page's failure and closing already have their handlers.
    Callbacks(format).Displayed(ad.AdUnitId, ad);
}

// A page closed with a reward gives RevenuePaid, RewardReceived and Hidden, in that order; without
// one, RevenuePaid and Hidden.
void LocalMediationSdk::OnPageClosed(AdFormat format, const MediatedAd& ad, const DummyFullScreenAd& page) {
    const MediationCallbacks& callbacks = Callbacks(format);
    // Only now, because a page can fail at any moment, and a failed display earns nothing.
    callbacks.RevenuePaid(ad.AdUnitId, ad);
    // Before the close: the game takes an ad that closes without a reward for a refusal.
    if (const auto& reward = page.Reward())
        callbacks.RewardReceived(ad.AdUnitId, {reward->Name, reward->Amount}, ad);
    callbacks.Hidden(ad.AdUnitId, ad);
}

void LocalMediationSdk::CreateBanner(const std::string& adUnitId, BannerAnchor anchor) {
    // Any earlier banner of the unit goes first, with its strip, so the new one starts hidden and
    // with a default style.
    DestroyBanner(adUnitId);
    Banner& banner = m_banners[adUnitId];
    // Must follow the creation of the entry, because ChangeBanner ignores units without one. There
    // is no strip yet, so this only records the position.
    UpdateBannerPosition(adUnitId, anchor);
    LoadRequested(adUnitId);
    // Bound to the banner and not to the SDK as in LoadAd, so this load belongs to this entry and
    // not to a later one for the same unit. The address holds while other banners come and go,
    // since map elements do not move.
    MainThread::Post(Delegate<>(&banner, [=, this] { FinishLoad(AdFormat::Banner, adUnitId); }));
}

void LocalMediationSdk::CreateStrip(const std::string& adUnitId) {
    // ChangeBanner applies the recorded visibility and style right after this, so the new strip
    // takes on whatever was set while it was loading.
    ChangeBanner(adUnitId, [&](Banner& banner) {
        banner.strip = CreatePage<DummyBannerAd>(kBannerStrip);
        banner.strip->BannerClicked.Add(this, [=, this] { OnStripClicked(adUnitId); });
    });
}

void LocalMediationSdk::OnStripClicked(const std::string& adUnitId) {
    const MediatedAd ad = DescribeAd(AdFormat::Banner, adUnitId);
    Callbacks(AdFormat::Banner).Clicked(ad.AdUnitId, ad);
    if (!BannersOpenAScreen)
        return;
    const auto page = CreatePage<DummyFullScreenAd>(kInterstitialPage);
    page->SetAdInfo({ad.AdUnitId, ad.Placement});
    // A page that fails counts as dismissed too, so either ending answers ScreenPresented.
    for (Event<>* end : {&page->Closed, &page->FailedToShow})
        end->Add(this, [=, this] { Callbacks(AdFormat::Banner).ScreenDismissed(ad.AdUnitId, ad); });
    Callbacks(AdFormat::Banner).ScreenPresented(ad.AdUnitId, ad);
}

void LocalMediationSdk::ChangeBanner(const std::string& adUnitId, const std::function<void(Banner&)>& change) {
    const auto found = m_banners.find(adUnitId);
    if (found == m_banners.end())
        return;
    Banner& banner = found->second;
    change(banner);
    // Visibility and style are both pushed after every change, whichever was altered, so each
    // setter only has to edit the record.
    if (banner.strip) {
        banner.strip->SetVisible(banner.isShown);
        banner.strip->SetBannerStyle(banner.style);
    }
}

void LocalMediationSdk::SetBannerBackgroundColor(const std::string& adUnitId, Color color) {
    ChangeBanner(adUnitId, [color](Banner& banner) { banner.style.BackgroundColor = color; });
}

void LocalMediationSdk::UpdateBannerPosition(const std::string& adUnitId, BannerAnchor anchor) {
    ChangeBanner(adUnitId, [anchor](Banner& banner) {
        // Every anchor other than TopCenter ends up at the bottom.
        banner.style.Position = anchor == BannerAnchor::TopCenter ? BannerPosition::Top : BannerPosition::Bottom;
    });
}

void LocalMediationSdk::SetBannerPlacement(const std::string& adUnitId, const std::string& placement) {
    // Kept with the unit and not the banner, so it outlives DestroyBanner and shows up in the next
    // ad described.
    m_units[{AdFormat::Banner, adUnitId}].Placement = placement;
}

void LocalMediationSdk::SetBannerCustomData(const std::string& adUnitId, const std::string& customData) {
    m_units[{AdFormat::Banner, adUnitId}].CustomData = customData;
}

void LocalMediationSdk::ShowBanner(const std::string& adUnitId) {
    ChangeBanner(adUnitId, [](Banner& banner) { banner.isShown = true; });
}

void LocalMediationSdk::HideBanner(const std::string& adUnitId) {
    ChangeBanner(adUnitId, [](Banner& banner) { banner.isShown = false; });
}

void LocalMediationSdk::DestroyBanner(const std::string& adUnitId) {
    // Taking the entry out first means the banner is no longer registered while its strip is
    // destroyed. An unknown unit gives an empty handle, and nothing happens.
    if (const auto banner = m_banners.extract(adUnitId); banner && banner.mapped().strip)
        banner.mapped().strip->Owner().Destroy();
}

BannerLayout LocalMediationSdk::GetBannerLayout(const std::string& adUnitId) const {
    const auto banner = m_banners.find(adUnitId);
    if (banner == m_banners.end() || !banner->second.strip)
        return {};
    const PixelRect rect = banner->second.strip->GetAdRect();
    const auto units = [this](int pixels) { return static_cast<float>(pixels) / ScreenDensity(); };
    // Turns pixels into density-independent units and measures the top edge from the top of the
    // screen. At density 2 on a screen 2000 pixels high, a strip with y 0 and height 100 gets a
    // top of (2000 - 0 - 100) / 2 = 950 and a height of 50.
    return {units(rect.x), units(Screen::Height() - rect.y - rect.height), units(rect.width), units(rect.height)};
}

float LocalMediationSdk::ScreenDensity() const {
    return Screen::Density();
}

} // namespace Dasko::Sdk::MediationMax
