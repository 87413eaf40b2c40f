#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "engine/base/date_time.h"
#include "services/analytics/analytics_types.h"

namespace Dasko::Sdk::MediationMax {

/// Stopwatches by name, on the game clock.
class AnalyticsTimer {
public:
    void Start(const std::string& key);
    /// Forgets it too. Zero for one that was not started.
    TimeSpan Stop(const std::string& key);

private:
    std::map<std::string, TimeSpan> m_adStartTimes;
};

/// The marker of a full-screen ad that is on the screen.
struct AnalyticsData {
    Sdk::AdType AdType = Sdk::AdType::Undefined;
    std::string PlacementId; ///< The ad unit.
    bool WasClicked = false;
    DateTime Timestamp; ///< UTC.
};

/// Marks that last for this run, and records that are on the disk at once and so outlive a kill.
class AnalyticsDataStore {
public:
    void SetSessionMark(const std::string& key) { m_sessionStore.insert(key); }
    /// Whether it was set.
    bool TakeSessionMark(const std::string& key) { return m_sessionStore.erase(key) > 0; }

    void Write(std::string_view key, const AnalyticsData& data) const;
    /// A damaged record is logged, and counts as none.
    std::optional<AnalyticsData> Read(std::string_view key) const;
    void Delete(std::string_view key) const;

private:
    std::set<std::string> m_sessionStore;
};

/// What one format's analytics remember between two reports.
class AnalyticsHelper {
public:
    void StartLoadTimer(const std::string& adUnitId) { m_timer.Start(kLoadKey + adUnitId); }
    TimeSpan StopLoadTimer(const std::string& adUnitId) { return m_timer.Stop(kLoadKey + adUnitId); }
    void StartDisplayTimer(const std::string& adUnitId) { m_timer.Start(kDurationKey + adUnitId); }
    TimeSpan StopDisplayTimer(const std::string& adUnitId) { return m_timer.Stop(kDurationKey + adUnitId); }
    void MarkClicked(const std::string& adUnitId) { m_dataStore.SetSessionMark(kClickedKey + adUnitId); }
    bool TakeClicked(const std::string& adUnitId) { return m_dataStore.TakeSessionMark(kClickedKey + adUnitId); }

    /// There is one open ad for all formats.
    void RememberOpenAd(AdType adType, const std::string& adUnitId) const;
    /// Only when it is of this unit.
    void ForgetOpenAd(const std::string& adUnitId) const;
    std::optional<AnalyticsData> TakeOpenAd() const;

private:
    static constexpr const char* kLoadKey = "ad_load_";
    static constexpr const char* kDurationKey = "ad_duration_";
    static constexpr const char* kClickedKey = "ad_clicked_";
    static constexpr const char* kAppKilledKey = "com.daskogames.analytics.app_killed_key";

    AnalyticsDataStore m_dataStore;
    AnalyticsTimer m_timer;
};

} // namespace Dasko::Sdk::MediationMax
