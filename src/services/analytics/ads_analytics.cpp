/*
 * Listens to the ad providers and turns what they report into analytics events, saved counts and
 * revenue records. `Initialize` attaches the listeners and creates the attribution manager that
 * the revenue path needs. An earned reward or a shown interstitial takes the longest path: it
 * raises the count in the database, asks for a save, and then sends its events, with extra ones
 * for the first time at a placement. Attempts, requests and suggestions come in through the public
 * methods instead.
 */
#include "services/analytics/ads_analytics.h"

#include "engine/base/enum_names.h"
#include "remote_config/sdk_configuration/config.h"
#include "services/analytics/analytics.h"
#include "services/analytics/analytics_database.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/attribution/attribution_ad_view.h"
#include "services/analytics/attribution/attribution_events.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/events/ad_events.h"
#include "services/analytics/gameplay_clock.h"
#include "services/analytics/player_monetization_profile.h"
#include "services/analytics/stored_numbers.h"
#include "services/sdk_ads/ad_providers.h"
#include "services/sdk_ads/adverts.h"

namespace Dasko::Sdk {
namespace {

using Tracker = AnalyticsEventTracker;

// Sends the same name down two routes: to attribution through the bridge, and to the SDK's own
// design events.
void TrackCountEvent(const std::string& name) {
    DaskoTolva::Bridge().TrackAttributionEvent(name);
    Analytics::DesignEvent(name);
}

// Both kinds of ad pass through here, so the first event counts them together. The second follows
// the stored number for one kind: it goes out when `IncrementStored` returns 4, but not when it
// returns 5.
void CountWatchedAd(std::string_view lifetimeKey, const std::string& everySecondAdEvent) {
    TrackCountEvent("count_rv-is_watched");
    if (IncrementStored(lifetimeKey) % 2 == 0)
        TrackCountEvent(everySecondAdEvent);
}

} // namespace

AdsAnalytics::AdsAnalytics(AnalyticsDatabase& database, const GameplayClock& gameplayClock)
    : Database(database), m_gameplayClock(gameplayClock) {}

// Defined here because the header only declares `AttributionAdViewEventManager`, and destroying a
// `unique_ptr` needs the complete type.
AdsAnalytics::~AdsAnalytics() = default;

// The caller must name `AdEvent`, as it cannot be deduced. The level is read when the provider's
// event arrives, not when the listener is attached.
template <class AdEvent>
void AdsAnalytics::Report(Event<const IAdInfo&>& providerEvent) {
    providerEvent.Add(this, [this](const IAdInfo& ad) { Tracker::Track<AdEvent>(ad.PlacementName, LevelId()); });
}

void AdsAnalytics::Initialize(IAdverts& adverts, Configuration::IConfigService& configService) {
    using namespace AdEvents;
    // Must come before the revenue listeners, since `OnAdRevenuePaid` uses this pointer without a
    // check.
    m_attributionAdViewEventManager =
        std::make_unique<AttributionAdViewEventManager>(configService.GetHandle<AttributionConfig>());
    // The type name is read once, when the listener is attached, and then labels each payment from
    // that provider.
    const auto reportRevenue = [this](Ads::IAdProvider& provider) {
        provider.AdRevenuePaid.Add(this, [this, type = provider.AnalyticsAdTypeName()](const AdRevenueData& data) {
            OnAdRevenuePaid(type, data);
        });
    };

    Ads::IBannerAdProvider& banner = adverts.BannerAdProvider();
    banner.AdClicked.Add(this, [](const IAdInfo& ad) { Tracker::Track<BannerAdClicked>(ad.PlacementName); });
    // Load failures are heard from the banner object, while clicks and revenue are heard from its
    // provider.
    adverts.Banner().Events().AdLoadFailed.Add(
        this, [](const IAdInfo& ad) { Tracker::Track<BannerAdLoadFailed>(ad.PlacementName); });
    reportRevenue(banner);

    Ads::IInterstitialAdProvider& interstitial = adverts.InterstitialAdProvider();
    Report<InterstitialAdReady>(interstitial.AdLoaded);
    Report<InterstitialAdLoadFailed>(interstitial.AdLoadFailed);
    Report<InterstitialAdClosed>(interstitial.AdHidden);
    Report<InterstitialAdClicked>(interstitial.AdClicked);
    Report<InterstitialAdShowFailed>(interstitial.AdShowFailed);
    // Being shown is what counts an interstitial as watched, so this event gets a handler of its
    // own instead of `Report`.
    interstitial.AdShown.Add(this, &AdsAnalytics::OnInterstitialShown);
    reportRevenue(interstitial);

    Ads::IRewardedAdProvider& rewarded = adverts.RewardedAdProvider();
    rewarded.AdRewardEarned.Add(this, [this](const IAdInfo& ad, const IAdReward&) { OnRewardEarned(ad); });
    Report<RewardedAdShowFailed>(rewarded.AdShowFailed);
    Report<RewardedAdOpened>(rewarded.AdShown);
    Report<RewardedAdClosed>(rewarded.AdHidden);
    reportRevenue(rewarded);
}

void AdsAnalytics::OnRewardEarned(const IAdInfo& ad) {
    Database.AdsHistory.RewardedAdsWatched = Incremented(RewardedAdsWatched());
    Database.SaveSoon();
    AttributionEventCounter::IncrementValue(AttributionEventCounter::RvWatched);
    AttributionEvents::TrackRewardedWatched();

    const std::string& placement = ad.PlacementName;
    // An ad without a placement skips both first-time events, but is still counted and reported as
    // taken.
    if (!placement.empty()) {
        const std::int64_t seconds = m_gameplayClock.GetTotalGameplaySeconds();
        // `insert` yields true only for a placement the set did not hold, so a second reward from
        // "shop" does not send this again while this object lives.
        if (m_rewardedAdsTakenThisSession.insert(placement).second)
            Tracker::Track<AdEvents::RewardedAdFirstTakenSession>(placement, LevelId(), seconds);
        // Each placement has its own mark: "shop" gives a key that ends in `ever_shop`.
        if (MarkFirstTime(fmt::format(RewardedADFirstTimeTakenEverKey, placement)))
            Tracker::Track<AdEvents::RewardedAdFirstTakenEver>(placement, LevelId(), seconds);
    }
    Tracker::Track<AdEvents::RewardedAdTaken>(placement, LevelId());
    CountWatchedAd(LifetimeRewardedVideoAdsWatchedKey, "count_2rv_watched");
}

void AdsAnalytics::OnInterstitialShown(const IAdInfo& ad) {
    Database.AdsHistory.InterstitialAdsWatched = Incremented(InterstitialAdsWatched());
    Database.SaveSoon();
    AttributionEventCounter::IncrementValue(AttributionEventCounter::IsWatched);
    AttributionEvents::TrackInterstitialWatched();

    const std::string& placement = ad.PlacementName;
    Tracker::Track<AdEvents::InterstitialAdShowSucceeded>(placement, LevelId());
    // The empty check comes first so that no mark is made under a key without a placement.
    if (!placement.empty() && MarkFirstTime(fmt::format(InterstitialADFirstTimeKey, placement)))
        Tracker::Track<AdEvents::InterstitialAdFirstWatchedEver>(placement, LevelId(),
                                                                 m_gameplayClock.GetTotalGameplaySeconds());
    CountWatchedAd(LifetimeInterstitialAdsWatchedKey, "count_2is_watched");
}

// The parameters are taken by value because the coroutine may be suspended at `co_await`, after
// the caller's data has gone. The type is filled in first, so that all three receivers see it, and
// the last two wait for the profile to finish.
Task<> AdsAnalytics::OnAdRevenuePaid(std::string adTypeName, AdRevenueData data) {
    data.AdType = std::move(adTypeName);
    co_await PlayerMonetizationProfile::TrackAdRevenue(data);
    Tracker::TrackAdRevenue(data);
    m_attributionAdViewEventManager->OnAdRevenue(data);
}

// Remembers the latest placement for the two full-screen types. Another type, such as "banner",
// leaves both memories alone, but its event is still sent.
void AdsAnalytics::UserTriesToShowAnAd(const std::string& placementName, const std::string& adTypeName) {
    if (adTypeName == InterstitialAdTypeName)
        LastInterstitialPlacementNameAttempt = placementName;
    else if (adTypeName == RewardedVideoAdTypeName)
        LastRewardedPlacementNameAttempt = placementName;
    Tracker::Track<AdEvents::UserTriesToShowAnAd>(placementName, adTypeName, LevelId());
}

void AdsAnalytics::AdProviderShowRequest(const std::string& placementName, const std::string& adTypeName) {
    Tracker::Track<AdEvents::AdProviderShowRequest>(placementName, adTypeName, LevelId());
}

void AdsAnalytics::AdShowFailed(const std::string& placementName, AdUnavailableReason reason,
                                const std::string& adTypeName) {
    // The reason travels as the name of its enum constant, so renaming a constant changes what the
    // analytics receive.
    Tracker::Track<AdEvents::AdShowFailed>(placementName, adTypeName, std::string(EnumName(reason)), LevelId());
}

void AdsAnalytics::RewardedAdSuggested(const std::string& placementName, const JsonMap& extraParameters) {
    // Built by hand and sent with `TrackEvent`, because the extra parameters are set on the event
    // after its construction.
    const auto event = std::make_shared<AdEvents::RewardedAdSuggested>(placementName, LevelId());
    event->ExtraParameters = extraParameters;
    Tracker::TrackEvent(event);
}

int AdsAnalytics::RewardedAdsWatched() const {
    return Database.AdsHistory.RewardedAdsWatched;
}

int AdsAnalytics::InterstitialAdsWatched() const {
    return Database.AdsHistory.InterstitialAdsWatched;
}

int AdsAnalytics::LevelId() const {
    return Database.LevelHistory.CurrentLevelId;
}

} // namespace Dasko::Sdk
