#pragma once

#include <optional>

#include "remote_config/sdk_configuration/config_handle.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk {

class ILogger;

struct AdViewEventSettings {
    bool Enabled = true;
    int Cadence = 1;             ///< Displays to an event.
    double RevenueThreshold = 0; ///< An event for less is left out.

    void Describe(Configuration::ConfigFields& fields);
    void OnBeforeSerialize() { OnAfterDeserialize(); }
    void OnAfterDeserialize();
};

/// A member that is null counts as the defaults.
struct AttributionConfig : Configuration::ConfigRecord {
    static constexpr Configuration::ConfigAttribute kConfig{.Id = "sdk-attribution-ad-view"};

    std::optional<AdViewEventSettings> DefaultSettings = AdViewEventSettings();
    std::optional<AdViewEventSettings> BannerSettings = AdViewEventSettings();
    std::optional<AdViewEventSettings> InterstitialSettings = AdViewEventSettings();
    std::optional<AdViewEventSettings> RewardedVideoSettings = AdViewEventSettings();

    void Describe(Configuration::ConfigFields& fields) override;
};

/// Tells the attribution services what ads have earned: for each display, or summed over several. A change of currency
/// ends a sum early.
class AttributionAdViewEventManager {
public:
    explicit AttributionAdViewEventManager(Configuration::ConfigHandlePtr<AttributionConfig> configHandle);

    void OnAdRevenue(const AdRevenueData& data);

private:
    AdViewEventSettings SettingsFor(const std::string& adType) const;
    void Accumulate(const AdRevenueData& data, const AdViewEventSettings& settings);

    Configuration::ConfigHandlePtr<AttributionConfig> m_configHandle;
    std::shared_ptr<ILogger> m_logger;
};

} // namespace Dasko::Sdk
