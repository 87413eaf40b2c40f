#include "engine/platform/files.h"
#include "engine/platform/network.h"
#include "engine/platform/preferences.h"
#include "remote_config/live_ops_server.h"
#include "services/ads/ads_test.h"
#include "services/analytics/analytics.h"
#include "services/analytics/pipeline/event_storage.h"
#include "services/analytics/pipeline/http_event_dispatcher.h"
#include "services/analytics/pipeline/pipeline_tools.h"

namespace Dasko::Sdk {
namespace {

using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::IsSupersetOf,
    testing::Not;
using Texts = std::vector<std::string>;

std::filesystem::path Folder() {
    return ToPath(TargetDirectory::Persistent, "DaskoAnalytics/FailedEvents");
}

/// The lines of each stored file.
std::vector<Texts> StoredFiles() {
    std::vector<Texts> files;
    for (const auto& path : IFileSystem::Default().EnumerateFiles(Folder(), TargetDirectory::None, {}))
        files.push_back(IFileSystem::Default().ReadTextFileLines(path));
    return files;
}

std::vector<JsonToken> StoredRecords() {
    std::vector<JsonToken> records;
    for (const Texts& lines : StoredFiles())
        std::ranges::transform(lines, std::back_inserter(records), &JsonToken::Parse);
    return records;
}

Texts Column(const std::vector<JsonToken>& records, std::string_view key) {
    Texts values;
    for (const JsonToken& record : records)
        values.push_back(record[key].ToText());
    return values;
}

class EventPipeline : public AdsTest {
protected:
    EventPipeline() {
        unsetenv("HOLDFAST_ANALYTICS_HOST");
        HttpEventDispatcher::RetryDelay = {0, 0};
        Network::Simulate(Reachability::LocalNetwork);
        SetCollector(server.Address() + "/");
        Preferences::RemoveAll();
    }
    ~EventPipeline() override {
        HttpEventDispatcher::RetryDelay = {};
        HttpEventDispatcher::AttemptSeconds = 10;
        Network::Simulate(std::nullopt);
        Network::SetServerInUse(false);
    }

    void SetCollector(const std::string& host) {
        WriteAsset(
            "resources/dasko_data.json",
            fmt::format(R"({{"analytics.host": "{}", "adjust.s_android_app_token": "", "facebook.s_app_id": ""}})",
                        host));
    }
    /// What the collector gets until the queue and the files have had the time to empty.
    std::vector<JsonToken> Collect() {
        RunSeconds(3);
        return server.TakeRequests();
    }
    static JsonToken Find(const std::vector<JsonToken>& records, std::string_view key, std::string_view value) {
        const auto found =
            std::ranges::find_if(records, [&](const JsonToken& record) { return record[key] == JsonToken(value); });
        if (found == records.end())
            throw std::runtime_error("No record has " + std::string(value));
        return *found;
    }

    LiveOpsServer server;
};

TEST_F(EventPipeline, TheSessionAndAVideoArriveWithItsRevenue) {
    CrashAndRestartGame();
    const auto first = Collect();
    const Texts names = Column(first, "evn");
    EXPECT_THAT(names,
                IsSupersetOf({"session_opened", "first_scene_loaded", "new_install", "legacy_storage_size_tracked",
                              "game_launched", "session_started", "attribution_change_event"}));
    EXPECT_EQ(Find(first, "evn", "new_install")["evv"].Members().size(), 5u);

    BootWithAdsLoaded();
    Ads().ShowRewardedAd([](Rewarded) {}, "gift");
    EndAd("grant-reward-button");
    const auto records = Collect();
    EXPECT_THAT(Column(records, "evn"), IsSupersetOf({"load_succeeded", "rewarded_ad_opened", "ad_duration"}));
    const JsonToken taken = Find(records, "evn", "rewarded_ad_taken");
    EXPECT_EQ(
        taken["evv"].Dump(),
        R"({"placement_name":"No_Placement","ad_type":"rewarded_video","impression_id":null,"rewarded_ad_name":"No_Placement","level_id":1})");
    EXPECT_EQ(taken["user_props"]["dasko_rv_watched_count"].ToInt(), 1);
    EXPECT_EQ(taken.Members().size(), 29u);
    EXPECT_EQ(Find(records, "evc", "revenue_event")["evv"]["revenue"], JsonToken("0"));
    EXPECT_THAT(StoredFiles(), IsEmpty());
    EXPECT_THAT(TakeWarnings(), IsEmpty());
}

TEST_F(EventPipeline, PlayTimeIsCountedOnlyForACollector) {
    for (const std::string& host : {std::string(), server.Address()}) {
        SetCollector(host);
        CrashAndRestartGame();
        RunSeconds(11);
        EXPECT_EQ(Preferences::Has("DaskoAnalyticsSessionTime"), !host.empty());
    }
}

TEST_F(EventPipeline, WhatWasMadeWhileTheCollectorWasDownArrivesAfterACrashAsItWasMade) {
    server.Serve({{.status = 503}});
    CrashAndRestartGame();
    Collect();
    const auto stored = StoredRecords();
    ASSERT_THAT(Column(stored, "EventName"), Contains("session_started").Times(1));

    Files::Write(Folder() / "events_0.json", "{\"$type\": \"Config\"}\n[[[\xff\n" + stored[0].Dump().substr(0, 40));
    server.Serve({{}});
    Calendar::Advance(TimeSpan::FromMinutes(5));
    CrashAndRestartGame();
    Collect();
    EXPECT_EQ(TakeErrors().size(), 3u) << "One for each damaged line";
    server.Serve({{.status = 503}});
    Analytics::DesignEvent("late");
    Collect();
    const JsonToken late = StoredRecords().at(0);

    server.Serve({{}});
    CrashAndRestartGame();
    const auto records = Collect();
    const JsonToken sent = Find(records, "evn", "late");
    EXPECT_EQ(sent["eid"], late["EventId"]);
    EXPECT_EQ(sent["ect"], late["CreatedTimeStamp"]);
    EXPECT_EQ(sent["sid"], Find(records, "evn", "session_opened")["sid"]);
    EXPECT_TRUE(sent["from_disk"].ToBool());
    EXPECT_EQ(late["EventName"], JsonToken("late")) << "The earlier ones have gone past the damaged file";
    EXPECT_THAT(StoredFiles(), IsEmpty());
}

TEST_F(EventPipeline, ARefusedOrOversizedRecordIsDropped) {
    CrashAndRestartGame();
    Collect();
    server.Serve({{.status = 400}});
    Analytics::DesignEvent("refused");
    Analytics::DesignEvent(std::string(HttpEventDispatcher::kMaxPayloadCharacters, 'x'));
    EXPECT_THAT(Column(Collect(), "evn"), ElementsAre("refused"));
    EXPECT_THAT(TakeErrors(),
                testing::UnorderedElementsAre(HasSubstr("Code: BadRequest"), HasSubstr("Event size too large")));
    EXPECT_THAT(StoredFiles(), IsEmpty());
}

TEST_F(EventPipeline, ASilentCollectorHoldsUpNeitherFramesNorTheQuitAndEachRecordIsStoredOnce) {
    server.Serve({{.manner = LiveOpsServer::Reply::Manner::Never}});
    // Whatever waits for an attempt now outlasts the time that a test is given.
    HttpEventDispatcher::AttemptSeconds = 3600;
    Options().waitForWorkers = false;
    CrashAndRestartGame();
    while (!DaskoTolva::Bridge().IsInitialized())
        RunFrames();
    for (int i = 0; i < 300; ++i)
        Analytics::DesignEvent("queued");
    RunFrames(30);
    server.WaitForRequest();
    Engine::Get().Quit();
    const auto stored = StoredRecords();
    RestartEngine();

    EXPECT_LE(server.TakeRequests().size(), 5u);
    EXPECT_EQ(StoredFiles().at(0).size(), 200u);
    EXPECT_EQ(StoredRecords().size(), stored.size());
    EXPECT_THAT(Column(stored, "EventName"), Contains("queued").Times(300));
    EXPECT_THAT(Column(stored, "EventName"), Contains("session_opened").Times(1));
}

TEST_F(EventPipeline, ASendThatAPauseHasStoredIsNotStoredAgainWhenItFails) {
    CrashAndRestartGame();
    Collect();
    server.Serve({{.status = 503}});
    Analytics::DesignEvent("in_flight");
    RunFrames();
    Engine::Get().NotifyPause(true);
    Engine::Get().NotifyPause(true);
    EXPECT_THAT(Column(Collect(), "evn"), Contains("in_flight"));
    EXPECT_THAT(Column(StoredRecords(), "EventName"), ElementsAre("in_flight", "application_paused"));
}

class StoredEvents : public EngineTest {
protected:
    static EventStorage::Records Make(size_t count) { return EventStorage::Records(count); }
    static std::vector<size_t> Sizes() {
        std::vector<size_t> sizes;
        for (const Texts& lines : StoredFiles())
            sizes.push_back(lines.size());
        return sizes;
    }

    std::shared_ptr<EventStorage> storage = std::make_shared<EventStorage>(IFileSystem::Default(), Folder(), 200);
};

TEST_F(StoredEvents, FilesFillInTurnAndOneHandedOutForReadingTakesNoMore) {
    storage->WriteManySync(Make(100));
    EXPECT_EQ(storage->GetStorageFilePathForReading(), Folder() / "events_1.json");
    const Task<> written = storage->Write({});
    ASSERT_TRUE(RunUntil([written] { return written.IsDone(); }));
    EXPECT_THAT(Sizes(), ElementsAre(100, 1));
    storage->WriteManySync(Make(404));
    EXPECT_THAT(Sizes(), ElementsAre(100, 200, 200, 5));
}

TEST_F(StoredEvents, AFileStaysUntilItsRecordsAreSentOrWrittenBack) {
    storage->WriteManySync(Make(200));
    int offered = 0;
    const auto reader = std::make_shared<EventStorageFileReader>(IFileSystem::Default(), storage);
    const Task<> pass = reader->ConsumeEvents([&offered](const RuntimeAnalyticsEvent&) {
        EXPECT_THAT(Sizes(), ElementsAre(200)) << "A kill now would lose records";
        const TaskSource<bool> taken;
        taken.SetResult(++offered <= 3);
        return taken.GetTask();
    });
    ASSERT_TRUE(RunUntil([pass] { return pass.IsDone(); }));
    EXPECT_THAT(Sizes(), ElementsAre(197));
}

using PipelineTools = EngineTest;

TEST_F(PipelineTools, TheFrameRateIsReportedAfterTheWarmUpAndASessionEndsAfterTenMinutes) {
    Texts tracked;
    const auto track = [&tracked](const RuntimeAnalyticsEvent& record) {
        tracked.push_back(record.EventName + " " + record.EventValues.begin()->second.ToText());
    };
    DaskoAnalyticsFpsTool fps(track, 15, 30, 15);
    const auto play = [&fps](int seconds, int rate) {
        for (int frame = 0; frame < seconds * rate; ++frame)
            fps.Tick(1.f / static_cast<float>(rate));
    };
    play(41, 64);
    play(3, 8);
    EXPECT_THAT(tracked, IsEmpty());
    play(1, 64);
    EXPECT_THAT(std::exchange(tracked, {}), ElementsAre("AverageFPS 58", "CriticalFPS 3"));

    AppLifeCycleTool life(track);
    life.NotifyPause(false, 600);
    EXPECT_THAT(tracked, Not(Contains(HasSubstr("session_opened"))));
    life.NotifyPause(false, 601);
    EXPECT_THAT(tracked.back(), HasSubstr("session_opened"));
}

} // namespace

} // namespace Dasko::Sdk
