/*
 * Loads one ad by going through the configured units in order, and limits how often that is
 * repeated. LoadAd makes whole runs through LoadFirstAvailable until a unit loads or the failure
 * count reaches the configured maximum. That count is shared by the requests on one waterfall, so
 * a request made soon after too many failures ends without loading.
 */
#include "services/sdk_ads/ad_waterfall.h"

#include "engine/base/time.h"
#include "engine/math/math.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"

namespace Dasko::Sdk::Ads {

using Configuration::ConfigFields;

void AdPlacementConfig::Describe(ConfigFields& fields) {
    fields.Add("AdUnitId", AdUnitId);
    fields.Add("IsHighValue", IsHighValue);
}

// Step 0 gives InitialValue itself, and each further step multiplies by 1 + GrowthRate: 500 and
// 0.5 give 500, 750, 1125.
float GrowthCurve::GetExponentialGrowth(int step) const {
    return InitialValue * std::pow(1 + GrowthRate, static_cast<float>(step));
}

void GrowthCurve::Describe(ConfigFields& fields) {
    fields.Add("InitialValue", InitialValue);
    fields.Add("GrowthRate", GrowthRate);
}

void AdWaterfallConfig::Describe(ConfigFields& fields) {
    fields.Add("MaxWaterfallAttempts", MaxWaterfallAttempts);
    fields.Add("ExtraLoadAttempts", ExtraLoadAttempts);
    fields.Add("ExtraLoadDelay", ExtraLoadDelay);
    fields.Add("Ads", Ads);
}

void BannerWaterfallConfig::Describe(ConfigFields& fields) {
    AdWaterfallConfig::Describe(fields);
    fields.Add("DefaultBannerStyle", DefaultBannerStyle);
}

void BannerWaterfallConfig::OnAfterDeserialize() {
    DefaultBannerStyle = DefaultBannerStyle.value_or(IReadOnlyBannerStyle());
}

/// Counts a request as under way, however it ends.
class AdWaterfall::Request {
public:
    explicit Request(AdWaterfall& waterfall) : m_waterfall(waterfall) { ++waterfall.m_adLoadInProgress; }
    Request(const Request&) = delete;
    ~Request() {
        // The reference is empty when the waterfall went before the request ended.
        if (m_waterfall)
            --m_waterfall->m_adLoadInProgress;
    }

private:
    Ref<AdWaterfall> m_waterfall;
};

AdWaterfall::AdWaterfall(AdLoader adLoader, WaterfallConfigHandle configHandle)
    : m_adLoader(std::move(adLoader)), m_configHandle(std::move(configHandle)) {
    if (!m_adLoader)
        throw std::invalid_argument("adLoader");
}

Task<AdWaterfall::Result> AdWaterfall::LoadAd(CancellationToken token) {
    m_configHandle.UpdateConfig();
    const Request request(*this);
    if (Time::RealNow() >= m_lastFailure + kRestSeconds)
        FailedWaterfallAttempts = 0;
    for (int run = 0;; ++run) {
        const auto config = m_configHandle.Config();
        // Runs without a unit fail at once, and a server may ask for billions of them.
        if (config->Ads.empty())
            FailedWaterfallAttempts = std::max(FailedWaterfallAttempts, config->MaxWaterfallAttempts);
        // The run number limits this request even if another one's success has set the shared
        // count back to 0 meanwhile.
        if (std::max(run, FailedWaterfallAttempts) >= config->MaxWaterfallAttempts)
            co_return std::nullopt;

        const Result loaded = co_await LoadFirstAvailable(config, token);
        FailedWaterfallAttempts = loaded ? 0 : FailedWaterfallAttempts + 1;
        if (loaded)
            co_return loaded;
        m_lastFailure = Time::RealNow();
    }
}

Task<AdWaterfall::Result> AdWaterfall::LoadFirstAvailable(std::shared_ptr<const AdWaterfallConfig> config,
                                                          CancellationToken token) {
    const std::int64_t unitCount = std::ssize(config->Ads);
    // With 3 units and 2 extra attempts, attempts 0 to 2 take units 0 to 2, and attempts 3 and 4
    // repeat unit 2. The sum is 64-bit, so a huge ExtraLoadAttempts cannot overflow it. The list
    // must not be empty, or the index below would be -1; LoadAd returns before that.
    for (std::int64_t attempt = 0; attempt < unitCount + std::max(config->ExtraLoadAttempts, 0); ++attempt) {
        if (attempt >= unitCount) {
            const float pause = config->ExtraLoadDelay.GetExponentialGrowth(static_cast<int>(attempt - unitCount));
            co_await Delay(Math::TruncateToInt(pause) / 1000.0, token);
        }
        const AdPlacementConfig& unit = config->Ads[std::min(attempt, unitCount - 1)];
        const bool loaded = co_await m_adLoader(unit.AdUnitId);
        // The loader gets no token, so a cancellation during a load takes effect here, even if the
        // ad loaded.
        token.ThrowIfCancelled();
        if (loaded)
            co_return unit;
    }
    co_return std::nullopt;
}

} // namespace Dasko::Sdk::Ads
