/*
 * Tests how the remote configuration is fetched, accepted, cached and loaded again, with a real
 * client talking to a server on loopback. A test starts the service, lets it fetch prepared
 * replies, and then looks at the requests sent, the configuration in use, the cache file and the
 * log. Calling Start again stands for the next run of the game: the service is new, but the files
 * stay.
 */
#include "engine/platform/files.h"
#include "remote_config/live_ops_server.h"
#include "remote_config/polytrial/polytrial_service.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "support/engine_test.h"

namespace DaskoGames::Vireo {
namespace {

using Reply = LiveOpsServer::Reply;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

constexpr const char* kDefaultFile = "streaming/Poly-Trial/default-response-data.json";

class LiveOpsRequest : public EngineTest {
protected:
    // The shipped default has a hash and a variable of its own, so a test can tell it from a
    // cached or fetched configuration.
    LiveOpsRequest() { WriteAsset(kDefaultFile, R"({"ConfigHash": "shipped", "Config": {"A": "0"}})"); }

    /// As at the start of a run.
    void Start(std::optional<LiveOpsClientConfig> config = std::nullopt) {
        service = std::make_unique<PolytrialService>(config.value_or(server.ClientConfig()));
        // Added before Initialize, so that an update during it counts too. The count runs on over
        // later calls of Start.
        service->ConfigUpdated.Add([this] { ++updates; });
        Finish(service->Initialize("token"));
    }

    void Finish(const Task<>& task) {
        // A time-out leaves only this function: the test itself goes on, with the failure
        // recorded.
        ASSERT_TRUE(RunUntil([&task] { return task.IsDone(); }));
        task.Result();
    }

    void Fetch(std::vector<Reply> replies) {
        // Replaces whatever replies an earlier fetch left over.
        server.Serve(std::move(replies));
        Finish(service->FetchConfig("user"));
    }

    // As text, so comparisons also cover the order of the members and tell the number 1 from the
    // string "1".
    std::string Variables() const { return JsonToken(service->Config().Parameters).Dump(); }
    static std::filesystem::path CacheFile() {
        return Files::DataFolder() / "Dasko/poly-trial/remote-config-cache.json";
    }

    LiveOpsServer server;
    std::unique_ptr<PolytrialService> service;
    int updates = 0;
};

TEST_F(LiveOpsRequest, AGoodAnswerIsPublishedAndCachedForTheNextStart) {
    WriteAsset("resources/Dasko/liveops_active_environment.json", R"({"name": "staging"})");
    Start();
    EXPECT_EQ(Variables(), R"({"A":"0"})");
    // The shipped default is used without being written to the cache; only the fetch below creates
    // the file.
    EXPECT_FALSE(std::filesystem::exists(CacheFile()));

    // The event names show the three cases: "ad:level_end" splits into category and event, "buy"
    // gets the category "*", and "a:b:c" with its two colons is left out.
    Fetch(
        {{200, R"({"warnings": ["w"], "config": {"variant_ids": ["v1"], "config_hash": "h1", "conf": {"Z": 1, "A": "2"},
                     "segmentation": {"segment_names": ["new"], "segment_bit_array": "01",
                                      "segmentation_event_names": ["ad:level_end", "a:b:c", "buy"]}}})"}});
    EXPECT_EQ(server.TakeRequests().at(0).Dump(),
              R"({"ua":"LINUX","av":"1.0.0","sv":"1.0.0","ti":"token","dbg":)"
              R"("eyJmb3JjZV9jb25maWdfcmVmcmVzaCI6ZmFsc2UsInNob3dfdmFsaWRhdGlvbl9kZXRhaWxzIjpmYWxzZX0=",)"
              R"("ch":"shipped","di":"user","attrs":{},"env":"staging"})");
    EXPECT_TRUE(service->IsSynchronized());
    EXPECT_EQ(Files::Read(CacheFile()),
              R"({"VariantIds":["v1"],"SegmentNames":["new"],"SegmentBitArray":"01","SegmentationEventPredicates":)"
              R"([{"eventName":"level_end","categoryName":"ad"},{"eventName":"buy","categoryName":"*"}],)"
              R"("ConfigHash":"h1","Config":{"Z":1,"A":"2"}})");

    // A copy, because the next Start replaces the service.
    const SegmentationInfo published = service->SegmentationInfo();
    // A broken environment file costs an error and the environment, but must not keep the cached
    // configuration from loading.
    WriteAsset("resources/Dasko/liveops_active_environment.json", "{");
    Start();
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Failed to deserialize environment from resources.")));
    EXPECT_FALSE(service->Environment());
    EXPECT_EQ(Variables(), R"({"Z":1,"A":"2"})");
    EXPECT_EQ(service->SegmentationInfo(), published);
    EXPECT_THAT(published.SegmentNames, ElementsAre("new"));
}

TEST_F(LiveOpsRequest, OnlyAnAuthorHearsTheServersWarnings) {
    Start();
    for (const bool isEditor : {true, false}) {
        Dasko::Sdk::ApplicationInfo::IsEditor = isEditor;
        Fetch({{200, R"({"warnings": ["one", "two"]})"}});
        RunFrames(2);
        // Both warnings arrive as one log entry, one to a line. The loop ends with the flag false.
        EXPECT_THAT(TakeWarnings(), testing::Contains(HasSubstr("Dasko Lab:\none\ntwo")).Times(isEditor ? 1 : 0));
    }
}

TEST_F(LiveOpsRequest, OnlyANewHashIsANewConfiguration) {
    WriteAsset(kDefaultFile, "null");
    Start();
    Fetch({LiveOpsServer::Configuration("", R"({"A": "1"})")});
    EXPECT_TRUE(server.TakeRequests().at(0)["ch"].IsNull());
    EXPECT_EQ(updates, 0) << "The empty hash is the initial one";
    // This answer has variables but no hash, and still counts as an update.
    Fetch({{200, R"({"config": {"conf": {"A": "2"}}})"}});
    EXPECT_EQ(updates, 1) << "No hash is not the empty hash";

    Fetch({LiveOpsServer::Configuration("h", "{}")});
    EXPECT_EQ(service->Config().Hash, "h");
    // Neither of these is an update: the first has no configuration, the second repeats the hash
    // h. A is still 2 because the empty set of variables under h did not clear it, and the 3 is
    // ignored.
    Fetch({{200, "{}"}});
    Fetch({LiveOpsServer::Configuration("h", R"({"A": "3"})")});
    EXPECT_EQ(updates, 2);
    EXPECT_EQ(Variables(), R"({"A":"2"})");
}

TEST_F(LiveOpsRequest, AFailureIsLoggedAndChangesNothing) {
    const std::string network = "Failed to fetch config due to network error: Server returned code: 0.";
    const std::string unusable = "Failed to fetch config. Server returned code: OK.";
    // These answers carry the hash h, so one taken by mistake would show as a change from
    // "shipped".
    const auto withConf = [](const std::string& conf) { return LiveOpsServer::Configuration("h", conf); };
    std::string manyMembers = "{";
    for (int i = 0; i < 50'000; ++i)
        manyMembers += fmt::format(R"("k{}":0,)", i);

    // The server repeats its one reply, so attempts tells how often the client asked. A status of
    // 500 and a broken connection are tried three times; the other answers, which a repeat would
    // not mend, once.
    const struct {
        const char* name;
        Reply reply;
        size_t attempts;
        std::string message;
    } cases[] = {
        {"500", {500, "oops"}, 3, "Failed to fetch config. Server returned code: InternalServerError."},
        {"404",
         {404, R"({"status": "gone", "message": "No such app"})"},
         1,
         "Failed to fetch config. Server returned code: NotFound, Status gone Message: No such app."},
        {"odd error body",
         {499, R"({"status": "s", "extra": 1})"},
         1,
         "Failed to fetch config. Server returned code: 499."},
        {"cut", {200, withConf(R"({"A": "1"})").body, Reply::Manner::Cut}, 3, network},
        {"garbage", {200, "<html>\xff\xfe"}, 1, unusable},
        {"empty", {200, ""}, 1, unusable},
        {"null", {200, "null"}, 1, unusable},
        {"wrong shape", withConf("[1]"), 1, unusable},
        {"deep", withConf(R"({"A":)" + std::string(200'000, '[') + std::string(200'000, ']') + "}"), 1, unusable},
        {"wide", withConf(manyMembers + R"("last":0})"), 1, unusable},
        {"huge", withConf(R"({"A":")" + std::string(5 << 20, 'x') + R"("})"), 1, "Failed to fetch config. "},
        {"no event names", {200, R"({"config": {"config_hash": "h", "segmentation": {}}})"}, 1, "Config error: "},
    };
    Start();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Fetch({c.reply});
        EXPECT_EQ(server.TakeRequests().size(), c.attempts);
        // Network trouble is a warning and the rest are errors. ElementsAre allows one entry per
        // fetch, so the retries must not log on their own.
        EXPECT_THAT(c.message == network ? TakeWarnings() : TakeErrors(), ElementsAre(StartsWith(c.message)));
        EXPECT_FALSE(service->IsSynchronized());
        EXPECT_EQ(service->Config().Hash, "shipped");
        EXPECT_FALSE(std::filesystem::exists(CacheFile()));
    }
}

TEST_F(LiveOpsRequest, ServerErrorsAreRetriedAfterGrowingWaitsAndTheWholeTimeIsReported) {
    LiveOpsClientConfig config = server.ClientConfig();
    config.RetryDelay = {0.1, 0.3};
    Start(config);
    std::vector<CompletedRequestInfo> completed;
    service->RequestCompleted().Add([&](const CompletedRequestInfo& request) { completed.push_back(request); });
    // The third attempt succeeds. The waits before the second and third are 0.1 + 0.3 = 0.4 and
    // 0.1 + 2 × 0.3 = 0.7 seconds, so the single report must cover at least 1.1 seconds.
    Fetch({{503}, {503}, LiveOpsServer::Configuration("h", R"({"A": "1"})")});
    EXPECT_EQ(Variables(), R"({"A":"1"})");
    ASSERT_EQ(completed.size(), 1u);
    EXPECT_EQ(completed[0].Error, std::nullopt);
    EXPECT_GE(completed[0].Duration.TotalSeconds(), 0.4 + 0.7);
}

TEST_F(LiveOpsRequest, ASilentServerIsOnlyAWarning) {
    LiveOpsClientConfig config = server.ClientConfig();
    // The server holds this request until it is stopped, so only the client's own time limit can
    // end the fetch.
    config.SingleRequestTimeout = 0.05;
    Start(config);
    Fetch({{.manner = Reply::Manner::Never}});
    EXPECT_THAT(TakeWarnings(), ElementsAre(StartsWith("Failed to fetch config due to network error: ")));
    EXPECT_EQ(service->Config().Hash, "shipped");
}

TEST_F(LiveOpsRequest, QuittingEndsARequestOrItsWaitAtOnce) {
    for (const Reply& reply : {Reply{.manner = Reply::Manner::Never}, Reply{503}}) {
        LiveOpsClientConfig config = server.ClientConfig();
        // Whoever waits for either outlasts the time that a test is given.
        config.SingleRequestTimeout = 3600;
        config.RetryDelay = {3600, 0};
        Start(config);
        server.Serve({reply});
        // Not through Fetch, which would wait for the task to end. Once the server has the
        // request, the engine restarts with the task unfinished.
        service->FetchConfig("user");
        server.WaitForRequest();
        RestartEngine();
        // Quitting must not set off another attempt. Taking the request also empties the record,
        // so that the next round waits for its own.
        EXPECT_EQ(server.TakeRequests().size(), 1u);
    }
}

TEST_F(LiveOpsRequest, AttributesWaitForTheFirstSuccessAndNoneIsLost) {
    // Empties the record with each call and looks at the newest request, so there must have been
    // one since the last call.
    const auto lastAttributes = [this] { return server.TakeRequests().back()["attrs"].Dump(); };
    Start();
    Finish(service->PushAttributes("user", {{"level", 1}, {"payer", false}, {"coins", 5}}));
    EXPECT_THAT(server.TakeRequests(), IsEmpty());
    // A failed fetch must not use up the attributes: the next one still has to send them.
    Fetch({{400}});
    TakeErrors();

    server.Serve({{}});
    const Task<> underWay = service->FetchConfig("user");
    // Pushed while a request is under way, these must not change what it sends, nor be dropped
    // when it succeeds.
    service->PushAttributes("user", {{"level", 2}, {"coins", 6}});
    Finish(underWay);
    EXPECT_EQ(lastAttributes(), R"({"level":1,"payer":false,"coins":5})");

    // After the first success a push sends its own request. This coins value of 7 replaces the
    // waiting 6, so the next fetch has only level 2 left to send, and the one after it nothing.
    Finish(service->PushAttributes("user", {{"coins", 7}}));
    EXPECT_EQ(lastAttributes(), R"({"coins":7})");
    Fetch({{}});
    EXPECT_EQ(lastAttributes(), R"({"level":2})");
    Fetch({{}});
    EXPECT_EQ(lastAttributes(), "{}");
}

TEST_F(LiveOpsRequest, OverlappingRequestsLeaveAWholeCache) {
    Start();
    std::vector<Reply> replies;
    // Reply i has i both as its hash and as its variable, so a cache mixed from two answers would
    // not match itself.
    for (int i = 0; i < 6; ++i)
        replies.push_back(LiveOpsServer::Configuration(std::to_string(i), fmt::format(R"({{"A": "{}"}})", i)));
    server.Serve(replies);
    std::vector<Task<>> fetches;
    for (size_t i = 0; i < replies.size(); ++i)
        fetches.push_back(service->FetchConfig("user"));
    for (const Task<>& fetch : fetches)
        Finish(fetch);
    server.TakeRequests();
    // The answers may be taken in any order. This request tells which one won, as it sends the
    // hash in use, and its own answer brings no configuration. If 3 won, the next start must load
    // hash 3 with A as 3.
    Fetch({{}});
    const std::string lastTaken = server.TakeRequests().at(0)["ch"].ToText();

    Start();
    EXPECT_EQ(service->Config().Hash, lastTaken);
    EXPECT_EQ(Variables(), fmt::format(R"({{"A":"{}"}})", lastTaken));
}

TEST_F(LiveOpsRequest, AnUnusableCacheGivesWayToTheShippedDefault) {
    // An unknown member does not spoil a cache. The text null and broken text both do, but the
    // single error expected at the end is for the broken one.
    Files::Write(CacheFile(), R"({"ConfigHash": "cached", "Unknown": 1})");
    Start();
    EXPECT_EQ(service->Config().Hash, "cached");

    Files::Write(CacheFile(), "null");
    Start();
    EXPECT_EQ(service->Config().Hash, "shipped");

    Files::Write(CacheFile(), R"({"ConfigHash": "cac)");
    Start();
    EXPECT_EQ(service->Config().Hash, "shipped");
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("Failed to deserialize PolytrialConfig cache. ")));
}

TEST_F(LiveOpsRequest, TheEnvironmentOverridesTheManifestAndPlainHttpStaysOnThisMachine) {
    WriteAsset("resources/dasko_data.json", R"({"liveops.host": "https://config.example/ignored?x"})");
    // A variable set outside the test would otherwise hide the manifest, whose path and query are
    // dropped from the host.
    unsetenv("HOLDFAST_LIVEOPS_HOST");
    EXPECT_EQ(LiveOpsClientConfig::FromSettings().LiveOpsHost, "https://config.example");
    for (const char* accepted : {"http://localhost:8080", ""}) {
        setenv("HOLDFAST_LIVEOPS_HOST", accepted, 1);
        EXPECT_EQ(LiveOpsClientConfig::FromSettings().LiveOpsHost, accepted);
    }
    // Plain http to another machine is refused with an error, and the manifest's host does not
    // step in.
    setenv("HOLDFAST_LIVEOPS_HOST", "http://config.example", 1);
    EXPECT_EQ(LiveOpsClientConfig::FromSettings().LiveOpsHost, "");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("must be https")));
}

} // namespace
} // namespace DaskoGames::Vireo
