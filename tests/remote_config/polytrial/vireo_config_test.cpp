/*
 * Drives the remote variable store through a scripted live-ops server and checks what lands in the
 * typed tables, who is notified and which requests go out. A test hands its replies to Start,
 * which initializes the store and waits until it is ready; after that it changes the configuration
 * through Refresh or tracks analytics events and lets frames or seconds pass. Start throws away
 * the requests made until then, so a later TakeRequests sees just what the test itself caused.
 */
#include "remote_config/live_ops_server.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/polytrial/vireo_config.h"
#include "services/analytics/analytics_event.h"
#include "services/analytics/analytics_event_tracker.h"
#include "services/analytics/dasko_tolva.h"
#include "support/engine_test.h"

namespace DaskoGames::Vireo {
namespace {

using Dasko::Sdk::AnalyticsEvent;
using Dasko::Sdk::AnalyticsEventTracker;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;
using Texts = DynamicVariable<std::string>;

// Trigger names in the configuration have the form category:event. The category is chosen per
// instance, so "ad:level_end" matches this type with "ad" but not with "other".
struct LevelEnd : AnalyticsEvent {
    explicit LevelEnd(std::string category) : AnalyticsEvent(std::move(category)) {}
};

class RemoteVariables : public EngineTest {
protected:
    // The server is a member and therefore already constructed here; replacing the service now
    // means that Config::Initialize in Start talks to it.
    RemoteVariables() { PolytrialService::ReplaceInstance(server.ClientConfig()); }

    void Start(std::vector<LiveOpsServer::Reply> replies) {
        server.Serve(std::move(replies));
        Config::Initialize();
        ASSERT_TRUE(RunUntil(&Config::Initialized));
        server.TakeRequests();
    }

    void Refresh(std::string_view hash, std::string_view variables) {
        // The reply is queued before the update is requested, so it is there whenever the request
        // arrives.
        server.Serve({LiveOpsServer::Configuration(hash, variables)});
        Config::UpdateConfiguration();
        RunFrames(2);
    }

    LiveOpsServer server;
};

TEST_F(RemoteVariables, TheJsonKindPicksTheTableAndKeysIgnorePrefixAndCase) {
    // The kind of the value decides, not the prefix: "12" is text, 3 an int, and 0.5 a double
    // although its key starts with s_.
    Start({LiveOpsServer::Configuration("h", R"({"S_HEALTH": "12", "Big": 3000000000, "Nothing": null, "B_FLAG": true,
                                                 "Bonus": 3, "s_Rate": 0.5, "Cfg": {"b": 1, "a": [2]}, "S_S_X": "x"})")});
    // 3000000000 is above 2147483647, the largest 32-bit int, so Big is an error and stays unset,
    // while the null gives just a warning.
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("There was an error trying to update DVR database")));
    EXPECT_THAT(TakeWarnings(), ElementsAre(StartsWith("Cannot recognize standard type Null")));

    EXPECT_EQ(Texts::TryGet("health"), "12");
    EXPECT_EQ(DynamicVariable<int>::TryGet("BIG"), std::nullopt);
    EXPECT_EQ(DynamicVariable<bool>::TryGet("FLAG"), true) << "The variables after a bad one are stored";
    EXPECT_EQ(DynamicVariable<int>::TryGet("i_BONUS"), 3);
    EXPECT_EQ(Texts::TryGet("S_BONUS"), std::nullopt);
    EXPECT_EQ(DynamicVariable<double>::TryGet("RATE"), 0.5);
    // An object is kept as JSON text among the strings. Parsing and dumping it removes the
    // formatting and shows that b still comes before a.
    EXPECT_EQ(JsonToken::Parse(Texts::Get("S_CFG", "")).Dump(), R"({"b":1,"a":[2]})");
    // One prefix is taken off, not two: S_S_X is stored and looked up as S_X, whereas a lookup of
    // S_X searches for X.
    EXPECT_EQ(Texts::TryGet("S_S_X"), "x");
    EXPECT_EQ(Texts::TryGet("S_X"), std::nullopt);
}

TEST_F(RemoteVariables, ObserversHearOnlyOfRealChanges) {
    std::vector<std::string> seen;
    Config::DvrDatabase.Strings.GetOrCreate("Cfg", "default")
        ->Subscribe([&](const std::string& text) { seen.push_back(text); }, true);
    Start({LiveOpsServer::Configuration("1", R"({"Cfg": {"a": 1, "b": 2}, "Gone": "stays"})")});
    // The same members in another order are no change, so observers stay silent. Gone is missing
    // here and still keeps its value.
    Refresh("2", R"({"Cfg": {"b": 2, "a": 1}})");
    EXPECT_THAT(seen, ElementsAre("default", HasSubstr("\"a\": 1")));
    EXPECT_EQ(Texts::TryGet("Gone"), "stays");

    int updates = 0;
    Config::ConfigUpdated.Add([&] { ++updates; });
    // With automatic applying off, a new configuration is announced but ConfigHash stays "2" until
    // ApplyPendingConfigUpdates.
    Config::AutomaticallyApplyConfigUpdates = false;
    Refresh("3", R"({"Cfg": "later"})");
    EXPECT_EQ(updates, 1);
    EXPECT_EQ(Config::SegmentationIdentifiers.ConfigHash, "2");
    Config::ApplyPendingConfigUpdates();
    EXPECT_THAT(seen, ElementsAre("default", testing::_, "later"));
}

TEST_F(RemoteVariables, ReadinessComesAfterTheRequestAndReachesLateListenersToo) {
    std::vector<std::string> calls;
    const Delegate<> removed = [&] { calls.push_back("removed"); };
    // Registered first, so the next listener is called only if this exception is caught and
    // logged.
    Config::OnInitialized.Add([] { throw std::runtime_error("careless listener"); });
    Config::OnInitialized.Add([&] { calls.push_back(Texts::Get("A", "none")); });
    Config::OnInitialized.Add(removed);
    Config::OnInitialized.Remove(removed);
    // A value set before initialization is not handed out: Get returns the fallback it was given
    // and warns.
    Texts::Set("A", "early");
    EXPECT_EQ(Texts::Get("A", "default"), "default");
    EXPECT_THAT(TakeWarnings(), ElementsAre(StartsWith("You're trying to access A Poly-Trial value")));

    Start({LiveOpsServer::Configuration("h", R"({"A": "served"})")});
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("careless listener")));
    // A listener added after readiness is not called from within Add but during the following
    // frames.
    Config::OnInitialized.Add([&] { calls.push_back("late"); });
    EXPECT_THAT(calls, ElementsAre("served"));
    RunFrames(3);
    EXPECT_THAT(calls, ElementsAre("served", "late"));
}

TEST_F(RemoteVariables, ABurstOfTriggerEventsGivesOneRefreshFiveSecondsLater) {
    Start({{200, R"({"config": {"config_hash": "h", "variant_ids": ["a", "b"], "segmentation":
                     {"segment_bit_array": "10", "segmentation_event_names": ["ad:level_end"]}}})"}});
    EXPECT_EQ(Config::POLYTRIAL_ID.Value(), R"(["a","b"])");
    EXPECT_EQ(Config::SegmentationIdentifiers.PlayerSegmentsId, "10");

    // Matching events come at 0, 1 and 2 seconds, and the one at 3 does not match. The checks fall
    // at 4 + 2.8 = 6.8 and 7.2 seconds, so the request is due at 7: five seconds after the last
    // matching event, not the first.
    for (const char* category : {"ad", "ad", "ad", "other"}) {
        AnalyticsEventTracker::TrackEvent(std::make_shared<LevelEnd>(category));
        RunSeconds(1);
    }
    RunSeconds(2.8);
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
    RunSeconds(0.4);
    EXPECT_EQ(server.TakeRequests().size(), 1u);
    RunSeconds(10);
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
}

TEST_F(RemoteVariables, ATriggerForEveryEventDoesNotFeedOnItsOwnRequests) {
    // Requests are themselves tracked as analytics events, which "*" would match; if they counted,
    // each refresh would set off another.
    Start({{200, R"({"config": {"config_hash": "h", "segmentation": {"segmentation_event_names": ["*"]}}})"}});
    // Longer than the five-second delay, so a refresh caused by the initial request would show up
    // here.
    RunSeconds(8);
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
    AnalyticsEventTracker::TrackEvent(std::make_shared<LevelEnd>("ad"));
    RunSeconds(20);
    EXPECT_EQ(server.TakeRequests().size(), 1u);
}

TEST_F(RemoteVariables, EachRequestIsReportedOnTheMainThreadWithItsWholeDuration) {
    std::vector<JsonToken> reports;
    AnalyticsEventTracker::EventTracked.Add([&](const AnalyticsEvent& event) {
        EXPECT_TRUE(MainThread::IsCurrent());
        EXPECT_EQ(event.EventCategory() + ":" + event.EventName(),
                  "remote_configuration_fetch_event:engine_request_event");
        reports.emplace_back(event.GetData());
    });
    Start({{404}});
    TakeErrors();
    // Completes a request by hand. 7.75 seconds must be reported as 7750, the whole duration and
    // not just its millisecond part of 750.
    PolytrialService::Instance().RequestCompleted()({"/path", "user", std::nullopt, TimeSpan::FromSeconds(7.75)});

    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[0]["success"], false);
    EXPECT_THAT(reports[0]["error"].ToText(), StartsWith("Error code 404: "));
    EXPECT_EQ(reports[1].Dump(), R"({"request_path":"/path","success":true,"error":null,)"
                                 R"("request_time_milliseconds":7750,"liveops_user_id":"user"})");
}

TEST_F(RemoteVariables, AFramesAttributesGoInOneRequest) {
    Start({{}});
    DaskoTolva::Bridge().SetUserAttribute("level", 3);
    // Sets level again in the same frame; the later 4 replaces the 3 in the one request that is
    // sent.
    DaskoTolva::Bridge().SetUserAttributes({{"level", 4}, {"skin", "ninja"}});
    RunFrames(3);
    const auto requests = server.TakeRequests();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0]["attrs"].Dump(), R"({"level":4,"skin":"ninja"})");
}

} // namespace
} // namespace DaskoGames::Vireo
