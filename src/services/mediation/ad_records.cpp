/*
 * Builds the text that accompanies an ad and the revenue record made from one. Both custom data
 * types get their common members from SharedMembers; AdCustomData adds its own and then the user
 * properties it copied when constructed, so later property changes do not reach it.
 * CreateAdRevenueData works apart from them on a MediatedAd.
 */
#include "services/mediation/ad_records.h"

#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "services/analytics/analytics.h"
#include "services/mediation/platform/mediation_sdk.h"

namespace Dasko::Sdk::MediationMax {
namespace {

constexpr double kRevenueTolerance = 1e-4;

template <class CustomData>
JsonMap SharedMembers(const CustomData& data) {
    return {{"placement", data.PlacementName},
            {"impression_id", data.ImpressionId},
            {"polytrialid", data.PolytrialId},
            {"segment_bit_array", data.SegmentBitArray}};
}

} // namespace

std::string BannerCustomData::ToJsonString() const {
    return JsonToken(SharedMembers(*this)).Dump();
}

AdCustomData::AdCustomData(std::string placementName, std::optional<std::string> impressionId,
                           std::optional<std::string> polytrialId, std::optional<std::string> segmentBitArray,
                           double totalPlayTime, int level, std::string appVersion)
    : PlacementName(std::move(placementName)), ImpressionId(std::move(impressionId)),
      PolytrialId(std::move(polytrialId)), SegmentBitArray(std::move(segmentBitArray)), TotalPlayTime(totalPlayTime),
      Level(level), AppVersion(std::move(appVersion)), m_analyticsProperties(Analytics::GetUserProperties()) {}

std::string AdCustomData::ToJsonString() const {
    JsonMap members = SharedMembers(*this);
    members.SetAll({{"total_playtime", TotalPlayTime}, {"level", Level}, {"app_version", AppVersion}});
    // A user property whose key is already taken is left out: one called level cannot replace the
    // Level member.
    for (const auto& [key, value] : m_analyticsProperties) {
        if (!members.Find(key))
            members.Set(key, value);
    }
    return JsonToken(members).Dump();
}

AdRevenueData ApplovinMaxAdRevenue::CreateAdRevenueData(const MediatedAd& adInfo) {
    // A figure within 0.0001 of kNoRevenueFigure counts as none, since doubles are compared with a
    // tolerance. Such an ad reports 0 with precision "error", so the placeholder is not counted as
    // income.
    const bool isMissing = std::abs(adInfo.Revenue - MediatedAd::kNoRevenueFigure) <= kRevenueTolerance;
    return {.AdPlatform = "AppLovin",
            .Currency = "USD",
            .Revenue = isMissing ? 0 : adInfo.Revenue,
            .NetworkName = adInfo.NetworkName,
            .AdPlacamentName = adInfo.Placement,
            .AdUnitId = adInfo.AdUnitId,
            .Precision = isMissing ? "error" : adInfo.RevenuePrecision};
}

} // namespace Dasko::Sdk::MediationMax
