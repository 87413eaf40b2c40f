#pragma once

#include <array>
#include <string_view>
#include <vector>

namespace Dasko::Sdk {

/// One attribution event for each thing that campaigns are judged by.
class AttributionEvents {
public:
    static void TrackRewardedWatched();
    static void TrackInterstitialWatched();
    static void TrackLevelCompleted(int levelId);
};

/// Counts that outlive a run. Each milestone sends its attribution event once in an installation.
class AttributionEventCounter {
public:
    struct EventType {
        bool CanBeIncremented;
        std::string_view AnalyticsEventName;
        std::string_view FormatString;
        std::vector<int> PossibleValues; ///< The milestones, ascending.
    };

    static constexpr const char* DATA_STORAGE_KEY = "com.daskogames.daskotolva.attribution_event_counter_data";
    static constexpr char DATA_STORAGE_SEPARATOR = '|';
    static constexpr const char* INSTALL_DATE_STORAGE_KEY =
        "com.daskogames.daskotolva.attribution_event_counter_install_date";

    static const EventType Retention, RvWatched, IsWatched, SessionTime, LevelAchieved;
    /// In the order of the stored counts.
    static constexpr std::array AllEventTypes{&Retention, &RvWatched, &IsWatched, &SessionTime, &LevelAchieved};

    /// Counts the days since the installation, and from now on this run's minutes.
    static void Initialize();
    /// Throws std::invalid_argument for a type that can only be set.
    static void IncrementValue(const EventType& type);
    /// A count never goes down.
    static void SetValue(const EventType& type, int count);
};

} // namespace Dasko::Sdk
