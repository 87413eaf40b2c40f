/*
 * Sends attribution events, some on each occurrence and others only when a counter passes a
 * milestone. MilestoneCounts holds the highest value reached for each type, read from one
 * preference and written back after a rise. Increments, session minutes and days since install all
 * end in SetValue, which compares old and new values with the milestones.
 */
#include "services/analytics/attribution/attribution_events.h"

#include <fmt/format.h>
#include <map>

#include "engine/async/task.h"
#include "engine/base/strings.h"
#include "engine/platform/preferences.h"
#include "engine/scene/engine.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/stored_numbers.h"

namespace Dasko::Sdk {
namespace {

using Counter = AttributionEventCounter;

struct MilestoneCounts final : EngineSystem {
    // The key is the address of a type's constant, so a copy of an EventType would not be found
    // and at() would throw.
    std::map<const Counter::EventType*, int> CountPerEvent;

    MilestoneCounts() {
        auto stored =
            Strings::Split(Preferences::GetString(Counter::DATA_STORAGE_KEY), Counter::DATA_STORAGE_SEPARATOR);
        // Counts are stored by position, so reordering AllEventTypes would mix them up. Resizing
        // fills a short list with empty texts, which count as 0: with three stored counts and five
        // types, the last two start at 0.
        stored.resize(Counter::AllEventTypes.size());
        for (size_t i = 0; i < stored.size(); ++i)
            CountPerEvent[Counter::AllEventTypes[i]] = Strings::ParseInt(stored[i]).value_or(0);
    }

    void Save() const {
        std::vector<std::string> counts;
        counts.reserve(std::size(Counter::AllEventTypes));
        for (const Counter::EventType* type : Counter::AllEventTypes)
            counts.push_back(std::to_string(CountPerEvent.at(type)));
        // The separator is a single character with no terminator, hence the explicit length of 1.
        Preferences::SetString(Counter::DATA_STORAGE_KEY, Strings::Join(counts, {&Counter::DATA_STORAGE_SEPARATOR, 1}));
    }
};

Task<> CountMinutes() {
    for (int minutes = 1;; ++minutes) {
        co_await Delay(60);
        // Minutes start again at 1 in each run, while the stored value is the longest session so
        // far. After one of 12 minutes, the next changes nothing until minute 13.
        Counter::SetValue(Counter::SessionTime, minutes);
    }
}

int DaysSinceInstall() {
    // Only dates are compared, so an install late one evening counts as day 1 the next morning.
    const DateTime today = DateTime::Now().Date();
    const auto installed = DateTime::Parse(Preferences::GetString(Counter::INSTALL_DATE_STORAGE_KEY));
    // A day still to come is from before the clock went back.
    if (installed && *installed <= today)
        return (today - *installed).Days();
    // Without a usable date, today becomes the install date and the count starts from 0.
    Preferences::SetString(Counter::INSTALL_DATE_STORAGE_KEY,
                           fmt::format("{:04}-{:02}-{:02}", today.Year(), today.Month(), today.Day()));
    return 0;
}

} // namespace

void AttributionEvents::TrackRewardedWatched() {
    DaskoTolva::Bridge().TrackAttributionEvent("rv_watched");
}

void AttributionEvents::TrackInterstitialWatched() {
    DaskoTolva::Bridge().TrackAttributionEvent("is_watched");
}

void AttributionEvents::TrackLevelCompleted(int levelId) {
    // Goes out on each call, independently of the LevelAchieved milestones.
    DaskoTolva::Bridge().TrackAttributionEvent("level_completed", {{"level_id", levelId}});
}

// The leading false means that the value is measured and may only be set, not incremented. The
// milestone replaces {0}, so day 3 sends "Retention_D3".
const Counter::EventType Counter::Retention{false, "retention", "Retention_D{0}", {1, 3, 7, 14}};
const Counter::EventType Counter::RvWatched{true, "rv_watched", "RV_watched_{0}", {2, 5, 10, 20, 30, 40, 50, 60, 70}};
const Counter::EventType Counter::IsWatched{
    true, "is_watched", "IS_watched_{0}", {1, 2, 3, 5, 10, 15, 20, 25, 30, 40, 50, 60, 70, 80}};
const Counter::EventType Counter::SessionTime{false, "session_time", "Session_time_{0}", {5, 10, 20, 30}};
const Counter::EventType Counter::LevelAchieved{
    true, "level_achieved", "Level_achieved_{0}", {5,   10,  20,  30,  40,  50,  60,  70,  80,  90,
                                                   100, 130, 160, 190, 250, 300, 400, 500, 600, 700}};

void AttributionEventCounter::Initialize() {
    CountMinutes();
    SetValue(Retention, DaysSinceInstall());
}

void AttributionEventCounter::IncrementValue(const EventType& type) {
    // Checked first, so a wrong call throws before a count has changed.
    if (!type.CanBeIncremented)
        throw std::invalid_argument("Event type cannot be incremented.");
    SetValue(type, Incremented(Engine::System<MilestoneCounts>().CountPerEvent.at(&type)));
}

void AttributionEventCounter::SetValue(const EventType& type, int count) {
    MilestoneCounts& counts = Engine::System<MilestoneCounts>();
    int& stored = counts.CountPerEvent.at(&type);
    // Counts only rise; an equal or lower value sends and saves nothing.
    if (count <= stored)
        return;
    const int before = std::exchange(stored, count);
    // Each milestone above the old value and up to the new one is sent, so a jump skips none. For
    // Retention, going from 1 to 5 sends only day 3, and going from 1 to 7 sends days 3 and 7.
    for (const int milestone : type.PossibleValues) {
        if (milestone > before && milestone <= count)
            DaskoTolva::Bridge().TrackAttributionEvent(fmt::format(fmt::runtime(type.FormatString), milestone));
    }
    // Saved after sending, so a run that stops in between repeats the events later instead of
    // losing them.
    counts.Save();
}

} // namespace Dasko::Sdk
