/*
 * Declares the link between the ad providers and the analytics. It keeps references to the
 * database and the clock, so both must outlive it. It hears no provider until `Initialize` is
 * called; from then on the private handlers do the counting, while the public report methods
 * remain for callers to use.
 */
#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/async/task.h"
#include "engine/base/event.h"
#include "remote_config/tuning/player_measures.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk {

namespace Configuration {
class IConfigService;
}
class AnalyticsDatabase;
class AttributionAdViewEventManager;
class GameplayClock;
class IAdverts;
class JsonMap;
enum class AdUnavailableReason;
struct IAdInfo;

/// The SDK's own analytics of ads: it turns the providers' events into analytics events, counts the ads watched, and
/// passes their revenue on.
class AdsAnalytics : public Referable {
public:
    static constexpr const char* BannerAdTypeName = "banner";
    // `UserTriesToShowAnAd` compares its argument with this name and the next one as text, so a
    // different spelling is not remembered as an attempt.
    static constexpr const char* InterstitialAdTypeName = "interstitial";
    static constexpr const char* RewardedVideoAdTypeName = "rewarded_video";
    // Changing this key or one of those below cuts the tie to what was stored under the old one:
    // counts and first-time marks would begin afresh.
    static constexpr const char* LifetimeRewardedVideoAdsWatchedKey = kLifetimeRewardedVideosKey;
    static constexpr const char* LifetimeInterstitialAdsWatchedKey = "com.daskogames.daskotolva.lifetime_is_watched";
    // `{0}` is replaced by the placement's name.
    static constexpr const char* RewardedADFirstTimeTakenEverKey =
        "com.daskogames.daskotolva.rewarded_ad_first_time_taken_ever_{0}";
    static constexpr const char* InterstitialADFirstTimeKey =
        "com.daskogames.daskotolva.interstitial_ad_first_time_{0}";

    // Empty until the first attempt. It holds the placement that was asked for, whether or not an
    // ad was then shown.
    std::optional<std::string> LastInterstitialPlacementNameAttempt;
    std::optional<std::string> LastRewardedPlacementNameAttempt;
    AnalyticsDatabase& Database;

    AdsAnalytics(AnalyticsDatabase& database, const GameplayClock& gameplayClock);
    ~AdsAnalytics() override;

    void Initialize(IAdverts& adverts, Configuration::IConfigService& configService);

    void UserTriesToShowAnAd(const std::string& placementName, const std::string& adTypeName);
    void AdProviderShowRequest(const std::string& placementName, const std::string& adTypeName);
    void AdShowFailed(const std::string& placementName, AdUnavailableReason reason, const std::string& adTypeName);
    void RewardedAdSuggested(const std::string& placementName, const JsonMap& extraParameters);

    /// Impressions are given no identifiers.
    static std::optional<std::string> GetCurrentImpressionIdFor(const std::string& /*placementId*/) {
        return std::nullopt;
    }
    int RewardedAdsWatched() const;
    int InterstitialAdsWatched() const;

private:
    // Its body is in the .cpp, so it can be used only there.
    template <class AdEvent>
    void Report(Event<const IAdInfo&>& providerEvent);
    void OnRewardEarned(const IAdInfo& ad);
    void OnInterstitialShown(const IAdInfo& ad);
    Task<> OnAdRevenuePaid(std::string adTypeName, AdRevenueData data);
    int LevelId() const;

    // Kept in memory only, unlike the marks for the first time ever.
    std::set<std::string> m_rewardedAdsTakenThisSession;
    const GameplayClock& m_gameplayClock;
    // Null until `Initialize`.
    std::unique_ptr<AttributionAdViewEventManager> m_attributionAdViewEventManager;
};

} // namespace Dasko::Sdk
