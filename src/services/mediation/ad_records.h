#pragma once

#include <map>
#include <optional>
#include <string>

#include "services/analytics/analytics_types.h"
#include "services/sdk_ads/ad_types.h"

namespace Dasko::Sdk::MediationMax {

struct MediatedAd;

// The ad layer's views of an ad and of its reward are plain records already.
using AdInfo = IAdInfo;
using AdReward = IAdReward;

/// One banner that has been created and not destroyed.
struct BannerInfo {
    IReadOnlyBannerStyle BannerStyle;
    bool IsShown = false;
    std::string PlacementName;
};

/// Goes with each banner, so that the mediation's reports can be matched with the player's variant and segments.
struct BannerCustomData {
    std::string PlacementName;
    std::optional<std::string> ImpressionId;
    std::optional<std::string> PolytrialId;
    std::optional<std::string> SegmentBitArray;

    std::string ToJsonString() const;
};

/// The same for each full-screen show, with how far the player has come and the user properties of that moment.
class AdCustomData {
public:
    AdCustomData(std::string placementName, std::optional<std::string> impressionId,
                 std::optional<std::string> polytrialId, std::optional<std::string> segmentBitArray,
                 double totalPlayTime, int level, std::string appVersion);

    std::string PlacementName;
    std::optional<std::string> ImpressionId;
    std::optional<std::string> PolytrialId;
    std::optional<std::string> SegmentBitArray;
    double TotalPlayTime; ///< Seconds in the foreground.
    int Level;
    std::string AppVersion;

    std::string ToJsonString() const;

private:
    std::map<std::string, std::string> m_analyticsProperties;
};

struct ApplovinMaxAdRevenue {
    static AdRevenueData CreateAdRevenueData(const MediatedAd& adInfo);
};

} // namespace Dasko::Sdk::MediationMax
