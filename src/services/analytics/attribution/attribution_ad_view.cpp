/*
 * Reports ad revenue to the attribution bridge as "af_ad_view" events, one for each display or one
 * for a batch. OnAdRevenue updates the configuration, picks the settings for the ad's type, and
 * then either sends directly or adds to a running sum. Count, sum and currency live in preferences
 * under keys for each type, so a batch can carry over into the next run. A batch ends when its
 * count reaches the cadence or another currency arrives.
 */
#include "services/analytics/attribution/attribution_ad_view.h"

#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/logging/logger.h"
#include "remote_config/sdk_configuration/serialization/config_serializer.h"
#include "services/analytics/ads_analytics.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/stored_numbers.h"

namespace Dasko::Sdk {
namespace {

/// The preferences in which one format's displays add up.
struct AccumulationKeys {
    // Type "banner" gives "dasko_banner_accumulated_display" and so on. The type's text is part of
    // the key, so another spelling starts a separate batch.
    std::string display, revenue, currency;

    explicit AccumulationKeys(const std::string& adType)
        : display("dasko_" + adType + "_accumulated_display"), revenue("dasko_" + adType + "_accumulated_revenue"),
          currency("dasko_" + adType + "_accumulated_currency") {}

    // Missing or unreadable text counts as 0, so the first display of a type needs no setup.
    double Revenue() const { return Strings::ParseDouble(Preferences::GetString(revenue)).value_or(0); }
};

void SendIfEnough(const std::string& adType, const AdViewEventSettings& settings, double revenue,
                  const std::string& currency) {
    // Revenue equal to the threshold is sent. With the default threshold of 0, even a display that
    // earned nothing makes an event.
    if (revenue >= settings.RevenueThreshold)
        DaskoTolva::Bridge().TrackAttributionEventWithPartnerParameters(
            "af_ad_view", {{"ad_type", adType}, {"revenue", DecimalText(revenue)}, {"currency", currency}}, {});
}

void SendAccumulated(const std::string& adType, const AdViewEventSettings& settings) {
    const AccumulationKeys keys(adType);
    const std::string currency = Preferences::GetString(keys.currency);
    // The stored currency is empty when the ad data named none, and USD then stands in.
    SendIfEnough(adType, settings, keys.Revenue(), currency.empty() ? "USD" : currency);
    // The reset comes even when the threshold held the event back, so a batch that earned too
    // little is dropped, not carried on. The currency stays, but Accumulate disregards it while
    // the count is 0.
    Preferences::SetInt(keys.display, 0);
    Preferences::SetString(keys.revenue, "0");
}

} // namespace

void AdViewEventSettings::Describe(Configuration::ConfigFields& fields) {
    fields.Add("Enabled", Enabled);
    fields.Add("Cadence", Cadence);
    fields.Add("RevenueThreshold", RevenueThreshold);
}

void AdViewEventSettings::OnAfterDeserialize() {
    // A negative cadence becomes 0, which OnAdRevenue treats like 1.
    Cadence = std::max(Cadence, 0);
    RevenueThreshold = std::max(RevenueThreshold, 0.0);
}

void AttributionConfig::Describe(Configuration::ConfigFields& fields) {
    fields.Add("DefaultSettings", DefaultSettings);
    fields.Add("BannerSettings", BannerSettings);
    fields.Add("InterstitialSettings", InterstitialSettings);
    fields.Add("RewardedVideoSettings", RewardedVideoSettings);
}

AttributionAdViewEventManager::AttributionAdViewEventManager(
    Configuration::ConfigHandlePtr<AttributionConfig> configHandle)
    : m_configHandle(std::move(configHandle)), m_logger(LoggerFactory::Create(typeid(AttributionAdViewEventManager))) {}

void AttributionAdViewEventManager::OnAdRevenue(const AdRevenueData& data) {
    m_configHandle->UpdateConfig();
    const AdViewEventSettings settings = SettingsFor(data.AdType);
    if (!settings.Enabled)
        return;
    // One event for each display needs no stored sum.
    if (settings.Cadence <= 1)
        return SendIfEnough(data.AdType, settings, data.Revenue, data.Currency);
    // With a cadence of 3, displays earning 0.01, 0.02 and 0.03 bring the count to 3, and the
    // third sends one event for 0.06.
    Accumulate(data, settings);
    // The count is past the cadence when that has been lowered.
    if (Preferences::GetInt(AccumulationKeys(data.AdType).display) >= settings.Cadence)
        SendAccumulated(data.AdType, settings);
}

AdViewEventSettings AttributionAdViewEventManager::SettingsFor(const std::string& adType) const {
    const AttributionConfig& config = *m_configHandle->Config();
    // Types are told apart by their names, so one that matches none of the three gets
    // DefaultSettings.
    const auto& settings = adType == AdsAnalytics::BannerAdTypeName          ? config.BannerSettings
                           : adType == AdsAnalytics::InterstitialAdTypeName  ? config.InterstitialSettings
                           : adType == AdsAnalytics::RewardedVideoAdTypeName ? config.RewardedVideoSettings
                                                                             : config.DefaultSettings;
    // A null member falls back on the built-in values (enabled, cadence 1, threshold 0), not on
    // DefaultSettings.
    return settings.value_or(AdViewEventSettings());
}

void AttributionAdViewEventManager::Accumulate(const AdRevenueData& data, const AdViewEventSettings& settings) {
    const AccumulationKeys keys(data.AdType);
    const std::string currency = Preferences::GetString(keys.currency);
    // Amounts in two currencies cannot be added, so the old batch is closed first. This must come
    // before the new currency is stored, because SendAccumulated reads that key. After two USD
    // displays, a EUR one closes the USD batch and starts its own with a count of 1.
    if (!currency.empty() && currency != data.Currency && Preferences::GetInt(keys.display) > 0) {
        m_logger->LogWarning("Currency mismatch for ad type " + data.AdType + ". Expected " + currency +
                             " but received " + data.Currency + ".");
        SendAccumulated(data.AdType, settings);
    }
    Preferences::SetString(keys.currency, data.Currency);
    IncrementStored(keys.display);
    Preferences::SetString(keys.revenue, DecimalText(keys.Revenue() + data.Revenue));
}

} // namespace Dasko::Sdk
