/*
 * Covers how an SDK event gets its name and JSON, and how the tracker and the bridge pass events
 * on to the registered services. A small event type supplies the properties, and a recording
 * service puts whatever it hears into one list, so that order shows across kinds of call. Events
 * from another thread are held until the main thread runs a frame.
 */
#include "remote_config/polytrial/polytrial_service.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/analytics_services.h"
#include "services/analytics/dasko_tolva.h"
#include "support/engine_test.h"

#include <thread>

namespace Dasko::Sdk {
namespace {

using testing::ElementsAre;

// The type's own name yields the event name: in ABTestLoaded the last capital of a run starts the
// next word, which gives ab_test_loaded. The "test" handed to the base does not appear in it.
struct ABTestLoaded : AnalyticsEvent {
    int loadTimeMs;
    explicit ABTestLoaded(int milliseconds) : AnalyticsEvent("test"), loadTimeMs(milliseconds) {}
    // A digit does not split a word, so IsV2Ready becomes is_v2ready, and UserID becomes user_id.
    JsonMap Properties() const override { return {{"LoadTimeMs", loadTimeMs}, {"IsV2Ready", true}, {"UserID", "u"}}; }
};

struct Recorder : AnalyticsBase {
    std::vector<std::string> heard;
    void TrackEvent(const AnalyticsEvent& event) override {
        // Notes the load time as text, so an event can be told by its number. It needs an event
        // that has this property, because the result of Find is used unchecked.
        heard.push_back(event.GetData().Find("load_time_ms")->Dump());
    }
    void TrackErrorEvent(ErrorSeverity, const std::string& message) override { heard.push_back(message); }
    void TrackAdRevenue(const AdRevenueData& revenue) override { heard.push_back(revenue.ToString()); }
};

using SdkAnalytics = EngineTest;

TEST_F(SdkAnalytics, AnEventIsNamedAndKeyedInUnderscoreCase) {
    ABTestLoaded event(12);
    EXPECT_EQ(event.EventName(), "ab_test_loaded");
    EXPECT_EQ(event.ToJson(), R"({"load_time_ms":12,"is_v2ready":true,"user_id":"u"})");

    WriteAsset("resources/Dasko/liveops_active_environment.json", R"({"name": "staging"})");
    DaskoGames::Vireo::PolytrialService::Instance().Initialize(std::nullopt);
    // Extra parameters keep their spelling, so MyKey is not converted. One that matches a finished
    // key replaces its value in place: user_id goes from "u" to "other".
    event.ExtraParameters = {{"MyKey", 1}, {"user_id", "other"}};
    EXPECT_EQ(event.ToJson(),
              R"({"load_time_ms":12,"is_v2ready":true,"user_id":"other","MyKey":1,"liveops_env":"staging"})");
}

TEST_F(SdkAnalytics, ServicesHearFirstAndAWorkersEventsWaitForTheMainThread) {
    const auto service = std::make_shared<Recorder>();
    SdkServices::Analytics.push_back(service);
    AnalyticsEventTracker::EventTracked.Add([&] { service->heard.push_back("announced"); });

    std::thread([] {
        AnalyticsEventTracker::TrackEvent(std::make_shared<ABTestLoaded>(1));
        AnalyticsEventTracker::TrackEvent(std::make_shared<ABTestLoaded>(2));
    }).join();
    // The worker has finished by now, but its events 1 and 2 are still waiting. This one comes
    // from the main thread and goes out at once, so 3 is heard first, and the frames then release
    // the others in order.
    AnalyticsEventTracker::TrackEvent(std::make_shared<ABTestLoaded>(3));
    RunFrames();
    EXPECT_THAT(service->heard, ElementsAre("3", "announced", "1", "announced", "2", "announced"));
}

TEST_F(SdkAnalytics, TheBridgePassesOnErrorsAndRevenueButNotTheGamesOwnEvents) {
    const auto service = std::make_shared<Recorder>();
    SdkServices::Analytics.push_back(service);
    // This event leaves no trace in the list below, which starts with the error.
    DaskoTolva::Bridge().TrackDesignEvent("Levels:Started:1", 1);
    DaskoTolva::Bridge().TrackErrorEvent(ErrorSeverity::Warning, "careful");
    DaskoTolva::Bridge().TrackAdRevenue({});
    EXPECT_THAT(service->heard, ElementsAre("careful", "AdRevenueData:  - 0 "));
}

} // namespace
} // namespace Dasko::Sdk
