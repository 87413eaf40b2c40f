#pragma once

#include <optional>

#include "engine/async/task.h"
#include "remote_config/sdk_configuration/config_handle.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk::Ads {

/// One ad unit.
struct AdPlacementConfig {
    std::string AdUnitId;
    bool IsHighValue = false;

    void Describe(Configuration::ConfigFields& fields);
};

struct GrowthCurve {
    float InitialValue = 0;
    float GrowthRate = 0;

    float GetExponentialGrowth(int step) const;
    void Describe(Configuration::ConfigFields& fields);
};

struct AdWaterfallConfig : Configuration::ConfigRecord {
    /// Runs for each request, and also the failed runs in a row after which the waterfall rests.
    int MaxWaterfallAttempts = 3;
    int ExtraLoadAttempts = 2;             ///< Further tries of the last unit, at the end of a run.
    GrowthCurve ExtraLoadDelay{500, 0.5f}; ///< Milliseconds before each of them.
    std::vector<AdPlacementConfig> Ads;

    void Describe(Configuration::ConfigFields& fields) override;
};

struct RewardedWaterfallConfig : AdWaterfallConfig {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-ads-rewarded-waterfall"};
};

struct InterstitialWaterfallConfig : AdWaterfallConfig {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-ads-interstitial-waterfall"};
};

struct BannerWaterfallConfig : AdWaterfallConfig {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-ads-banner-waterfall"};

    /// Always has a value: a document's null gives the plain style back.
    std::optional<IReadOnlyBannerStyle> DefaultBannerStyle = IReadOnlyBannerStyle();

    void Describe(Configuration::ConfigFields& fields) override;
    void OnAfterDeserialize() override;
};

/// A handle of any one of the three records, seen as their base.
class WaterfallConfigHandle {
public:
    template <class Record>
    WaterfallConfigHandle(Configuration::ConfigHandlePtr<Record> handle)
        : Config([handle] { return handle->Config(); }), UpdateConfig([handle] { handle->UpdateConfig(); }) {}

    std::function<std::shared_ptr<const AdWaterfallConfig>()> Config;
    std::function<void()> UpdateConfig;
};

/// Tries ad units in order until one loads, and then the last one again after growing pauses.
class AdWaterfall : public Referable {
public:
    using AdLoader = std::function<Task<bool>(const std::string& adUnitId)>;
    using Result = std::optional<AdPlacementConfig>;

    /// Real time for which a waterfall that has failed too often loads nothing.
    static constexpr double kRestSeconds = 120;

    /// Failed runs in a row, across requests.
    int FailedWaterfallAttempts = 0;

    AdWaterfall(AdLoader adLoader, WaterfallConfigHandle configHandle);

    bool IsInProgress() const { return m_adLoadInProgress > 0; }
    std::vector<AdPlacementConfig> AdPlacements() const { return m_configHandle.Config()->Ads; }
    /// The unit that loaded, if any did. The token must be cancelled before the waterfall goes.
    Task<Result> LoadAd(CancellationToken token);

private:
    class Request;

    Task<Result> LoadFirstAvailable(std::shared_ptr<const AdWaterfallConfig> config, CancellationToken token);

    AdLoader m_adLoader;
    WaterfallConfigHandle m_configHandle;
    int m_adLoadInProgress = 0;
    double m_lastFailure = 0; ///< In real time.
};

} // namespace Dasko::Sdk::Ads
