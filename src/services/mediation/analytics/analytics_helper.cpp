/*
 * Keeps what ad analytics must remember between two reports. Start times live in a map and are
 * measured in play time, while the record of the open ad goes as JSON into the preferences, under
 * one key. RememberOpenAd writes that record, ForgetOpenAd drops it for a matching unit, and
 * TakeOpenAd reads and removes what is still there.
 */
#include "services/mediation/analytics/analytics_helper.h"

#include "engine/base/log.h"
#include "engine/platform/preferences.h"
#include "remote_config/sdk_configuration/foundation/json_token.h"
#include "services/mediation/application_events.h"

namespace Dasko::Sdk::MediationMax {
namespace {

TimeSpan PlayTime() {
    return TimeSpan::FromSeconds(GameClock::UnpausedUnscaledTime());
}

AnalyticsData ParseRecord(const std::string& text) {
    const JsonToken record = JsonToken::Parse(text);
    const std::optional<DateTime> timestamp = DateTime::Parse(record["Timestamp"].ToText());
    // Thrown before Read assigns its result, so a record without a valid date comes back as none.
    if (!timestamp)
        throw JsonException("\"Timestamp\" is not a date");
    return {static_cast<AdType>(record["AdType"].ToInt()), record["PlacementId"].ToText(),
            record["WasClicked"].ToBool(), *timestamp};
}

} // namespace

void AnalyticsTimer::Start(const std::string& key) {
    m_adStartTimes[key] = PlayTime();
}

TimeSpan AnalyticsTimer::Stop(const std::string& key) {
    // Extracting removes the entry, so a second Stop for the same key gives zero. Start at 10 s
    // and Stop at 25 s of play time give 15 s.
    const auto start = m_adStartTimes.extract(key);
    return start ? PlayTime() - start.mapped() : TimeSpan();
}

void AnalyticsDataStore::Write(std::string_view key, const AnalyticsData& data) const {
    Log::Guard(key, [&] {
        // The type is stored as its number, so renumbering AdType would change the meaning of
        // records already on the disk.
        const JsonMap record{{"AdType", static_cast<int>(data.AdType)},
                             {"PlacementId", data.PlacementId},
                             {"WasClicked", data.WasClicked},
                             {"Timestamp", data.Timestamp.ToString() + "Z"}};
        Preferences::SetString(key, JsonToken(record).Dump());
        Preferences::Save();
    });
}

std::optional<AnalyticsData> AnalyticsDataStore::Read(std::string_view key) const {
    std::optional<AnalyticsData> data;
    if (Preferences::Has(key))
        Log::Guard(key, [&] { data = ParseRecord(Preferences::GetString(key)); });
    return data;
}

void AnalyticsDataStore::Delete(std::string_view key) const {
    if (!Preferences::Has(key))
        return;
    Preferences::Remove(key);
    Preferences::Save();
}

void AnalyticsHelper::RememberOpenAd(AdType adType, const std::string& adUnitId) const {
    m_dataStore.Write(kAppKilledKey, {.AdType = adType, .PlacementId = adUnitId, .Timestamp = DateTime::UtcNow()});
}

void AnalyticsHelper::ForgetOpenAd(const std::string& adUnitId) const {
    // The key is shared, so closing unit A must not erase a record that unit B has written since.
    if (const auto openAd = m_dataStore.Read(kAppKilledKey); openAd && openAd->PlacementId == adUnitId)
        m_dataStore.Delete(kAppKilledKey);
}

std::optional<AnalyticsData> AnalyticsHelper::TakeOpenAd() const {
    std::optional<AnalyticsData> openAd = m_dataStore.Read(kAppKilledKey);
    // Runs also when the read gave nothing, so a damaged record is not met again.
    m_dataStore.Delete(kAppKilledKey);
    return openAd;
}

} // namespace Dasko::Sdk::MediationMax
