/*
 * Holds the single state behind the SDK's analytics and gives static access to it. Whichever
 * accessor is called first creates the state, which loads the database and then begins to listen
 * to ads, at once or when the SDK reports that it is initialized.
 */
#include "services/analytics/analytics.h"

#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/config.h"
#include "services/analytics/analytics_database.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/dasko_tolva.h"
#include "services/analytics/events/game_events.h"
#include "services/analytics/gameplay_clock.h"

namespace Dasko::Sdk {
namespace {

struct AnalyticsState final : EngineSystem {
    AnalyticsDatabase database;
    GameplayClock clock;
    // Declared last because it keeps references to the two members above: they are built before it
    // and destroyed after it.
    AdsAnalytics ads{database, clock};

    AnalyticsState() {
        database.Load();
        // With the SDK already running there is no need to wait for its event, so the ads are
        // attached directly.
        if (DaskoBridge& bridge = DaskoTolva::Bridge(); bridge.IsInitialized())
            ListenToAds();
        else
            bridge.Initialized().Add(this, &AnalyticsState::ListenToAds);
    }

    // Dereferences the ads and the configuration service, hence the wait for initialization.
    void ListenToAds() { ads.Initialize(*DaskoTolva::Ads(), *Configuration::Config::Service()); }
};

AnalyticsState& State() {
    return Engine::System<AnalyticsState>();
}

} // namespace

void Analytics::Start() {
    State();
}

AnalyticsDatabase& Analytics::Database() {
    return State().database;
}

GameplayClock& Analytics::GameplayClock() {
    return State().clock;
}

AdsAnalytics& Analytics::Ads() {
    return State().ads;
}

void Analytics::OnApplicationPause(bool paused) {
    State().clock.OnApplicationPause(paused);
}

void Analytics::DesignEvent(const std::string& eventName, const DesignDimensions* designDimensions) {
    // A null pointer becomes an empty set of dimensions.
    AnalyticsEventTracker::Track<Sdk::DesignEvent>(eventName,
                                                   designDimensions ? *designDimensions : DesignDimensions());
}

std::optional<int> Analytics::CurrentLevelId() {
    return Database().LevelHistory.CurrentLevelId;
}

// Returns a copy, so changing the map does not touch the database.
std::map<std::string, std::string> Analytics::GetUserProperties() {
    return Database().UserProperties;
}

} // namespace Dasko::Sdk
