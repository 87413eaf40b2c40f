/*
 * Checks which log messages get through, what their lines look like and which thread delivers
 * them. Start writes a catalog with the logger's settings, initializes Config and creates a
 * factory; the tests initialize the factory themselves, because messages logged earlier are held
 * back. The lines that reach the engine's log are collected until TakeLines hands them over.
 * ChangeRemotely alters the settings through the remote variable LOGGER, which the catalog binds
 * to the logger's document.
 */
#include "remote_config/polytrial/vireo_config.h"
#include "remote_config/sdk_configuration/config.h"
#include "remote_config/sdk_configuration/foundation/application_info.h"
#include "remote_config/sdk_configuration/foundation/guid.h"
#include "remote_config/sdk_configuration/logging/async_message_processor.h"
#include "remote_config/sdk_configuration/logging/stream_logger_factory.h"
#include "support/engine_test.h"

#include <future>

namespace Dasko::Sdk {
namespace {

using Configuration::Config;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class SdkLogging : public EngineTest {
protected:
    ~SdkLogging() override {
        // Null when a test did without Start. The editor flag is static and must not leak into the
        // tests that follow.
        if (factory)
            factory->Shutdown();
        ApplicationInfo::IsEditor = false;
    }

    void Start(std::string_view loggerDocument) {
        // Doubled braces are fmt's way of writing a literal one; the single pair is where the
        // logger document goes.
        WriteAsset("streaming/Dasko/Configuration/Catalog.json",
                   fmt::format(R"({{"sdk-logger": {}, "sdk-poly-trial": {{"ConfigBindings":
                                   [{{"PolytrialVariableName": "LOGGER", "ConfigId": "sdk-logger"}}]}}}})",
                               loggerDocument));
        Config::Initialize().Result();
        factory = std::make_shared<StreamLoggerFactory>(*Config::Service());
        Log::OnMessage().Add(this, [this](::LogLevel, const std::string& line) { m_lines.push_back(line); });
    }

    void ChangeRemotely(std::string_view loggerDocument) {
        using Store = DaskoGames::Vireo::Config;
        // The value and a fresh hash are set before the event is raised, so its listeners find
        // both in place, and each call looks like a new configuration.
        Store::DvrDatabase.SetCollectionParameter("LOGGER", JsonToken::Parse(loggerDocument));
        Store::SegmentationIdentifiers.ConfigHash = Guid::New().ToString();
        Store::ConfigUpdated();
    }

    // Neither flushes nor runs a frame, so a test can tell that a line came at once.
    size_t LinesSoFar() const { return m_lines.size(); }
    std::vector<std::string> TakeLines() {
        // The flush pushes out what the factory still holds, and the frame lets it arrive. Errors
        // are then taken and ignored, as these tests log some on purpose.
        factory->Flush();
        RunFrames();
        TakeErrors();
        return std::exchange(m_lines, {});
    }

    std::shared_ptr<StreamLoggerFactory> factory;

private:
    std::vector<std::string> m_lines;
};

TEST_F(SdkLogging, TheMostSpecificCategoryDecides) {
    Start(R"({"LogFilter": {"CategorySpecificFilters": {"A": 14, "A.B": 8}},
              "StackTraceOptions": {"LogLevelsWithStackTrace": 0}})");
    factory->Initialize();
    // 14 lets Info and Warning through and stops Trace; 8 lets Error through and stops Warning.
    // A.B.C follows A.B, the longer match. A.BC.D does not belong to A.B, since names are compared
    // by whole parts, and falls back to A. Without a matching filter everything passes.
    const struct {
        const char* category;
        LogLevel level;
        bool passes;
    } cases[] = {
        {"A.X", LogLevel::Trace, false},  {"A.X", LogLevel::Info, true},       {"A.B.C", LogLevel::Warning, false},
        {"A.B.C", LogLevel::Error, true}, {"A.BC.D", LogLevel::Warning, true}, {"Other", LogLevel::Trace, true},
        {"", LogLevel::Trace, true},
    };
    for (const auto& c : cases) {
        factory->Create(c.category)->Log(c.level, "text", "", nullptr);
        EXPECT_EQ(TakeLines().size(), c.passes ? 1u : 0u) << c.category << " " << static_cast<int>(c.level);
    }
}

TEST_F(SdkLogging, EarlyMessagesAreReplayedInOrderAndTheSdksTracesDropped) {
    Start("{}");
    const auto logger = factory->Create("Dasko.Sdk.Thing");
    logger->LogInfo("one");
    logger->LogTrace("hidden");
    logger->LogWarning("two");
    // Until Initialize the messages are kept, and a single notice is all that is logged.
    EXPECT_THAT(TakeLines(), ElementsAre(StartsWith("Logging before initialization")));
    factory->Initialize();
    // Without settings of its own, a warning carries a stack trace and an info does not.
    EXPECT_THAT(TakeLines(), ElementsAre("one", AllOf(StartsWith("two\n"), HasSubstr("logging_test.cpp:"))));
}

TEST_F(SdkLogging, AnAuthorSeesEachLineAtOnceAndWhereItCameFrom) {
    ApplicationInfo::IsEditor = true;
    Start("{}");
    factory->Initialize();
    const auto logger = factory->Create("Dasko.Sdk.Thing");
    const auto workingDirectory = std::filesystem::current_path();
    // Places are written relative to the working directory. From the root, an absolute path loses
    // just its leading slash, which is what relative_path below gives as well.
    std::filesystem::current_path("/");
    logger->LogTrace("hidden");
    logger->LogInfo("shown");
    std::filesystem::current_path(workingDirectory);
    // No flush or frame has run yet, so in the editor the line was written directly.
    EXPECT_EQ(LinesSoFar(), 1u);
    const std::string place = "(at " + std::filesystem::path(__FILE__).relative_path().string() + ":";
    EXPECT_THAT(TakeLines(), ElementsAre(AllOf(StartsWith("shown\n"), HasSubstr(place))));

    // A message that the filter rejects now goes to the listed output instead of being lost.
    ChangeRemotely(R"({"OutputsForDiscardedLogs": ["Dasko.Sdk.ConsoleLogOutput"]})");
    logger->LogTrace("discarded");
    EXPECT_THAT(TakeLines(), ElementsAre(StartsWith("discarded\n")));
}

TEST_F(SdkLogging, TheInnermostExceptionComesFirst) {
    // No stack traces, so that the lines can be compared as a whole.
    Start(R"({"StackTraceOptions": {"LogLevelsWithStackTrace": 0}})");
    factory->Initialize();
    try {
        try {
            // Looks like a format placeholder and must come out unchanged: the text of an
            // exception is not to be formatted again.
            throw std::out_of_range("{0}");
        } catch (...) {
            std::throw_with_nested(std::runtime_error("outer"));
        }
    } catch (...) {
        factory->Create("X")->LogError(std::current_exception());
        EXPECT_THAT(TakeLines(), ElementsAre("out_of_range: {0}\nRethrow as runtime_error: outer"));
        LoggerFactory::Create("Fallback")->LogError("Failed", std::current_exception());
        LoggerFactory::Create("Fallback")->LogError("");
        EXPECT_THAT(TakeLines(), ElementsAre("Failed\nout_of_range: {0}\nRethrow as runtime_error: outer"));
    }
}

TEST_F(SdkLogging, ARemoteChangeAppliesWhileOtherThreadsLog) {
    Start("{}");
    factory->Initialize();
    const auto logger = factory->Create("Dasko.Sdk.Thing");
    constexpr size_t kMessages = 300;
    {
        // The jthread joins at the end of the block, so all 300 messages have been logged before
        // they are counted. A message lost or doubled during the 20 changes of settings would
        // alter the number.
        const std::jthread writer([&logger] {
            for (size_t i = 0; i < kMessages; ++i)
                logger->LogInfo("busy");
        });
        for (int i = 0; i < 20; ++i)
            ChangeRemotely(fmt::format(R"({{"PrefixLogMessageWithItsCategory": {}}})", i % 2 == 1));
    }
    EXPECT_EQ(TakeLines().size(), kMessages);

    // Says nothing about the prefix, which is still on from the last round (19 % 2 == 1): a remote
    // document is merged into the settings and does not replace them.
    ChangeRemotely(R"({"OutputsForDiscardedLogs": ["Dasko.Sdk.ConsoleLogOutput"]})");
    logger->LogTrace("discarded");
    EXPECT_THAT(TakeLines(), ElementsAre("[Dasko.Sdk.Thing] discarded"));
}

// Runs the given action on each push, which lets a test note the thread or throw.
struct Output : ILogOutput {
    std::function<void()> onPush;
    explicit Output(std::function<void()> action) : onPush(std::move(action)) {}
    void Initialize() override {}
    void Push(const std::vector<LogMessage>&) override { onPush(); }
};

TEST_F(SdkLogging, TheWorkerDeliversByItselfAndDropsOnlyAnUnusableOutput) {
    // Setting a promise twice throws, so the good output must be pushed to just once.
    std::promise<std::thread::id> delivered;
    const auto good = std::make_shared<Output>([&] { delivered.set_value(std::this_thread::get_id()); });
    const auto flaky = std::make_shared<Output>([] { throw LogMessageProcessingException("hiccup"); });
    const auto dead = std::make_shared<Output>([] { throw LogOutputUnusableException("gone"); });
    // Declared before the processor, which receives a reference to it and is therefore destroyed
    // first.
    const auto logger = LoggerFactory::Create("Processor");
    AsyncMessageProcessor processor({good, flaky, dead}, *logger);
    processor.StartProcessing();
    processor.Add({});
    // Blocks until the message arrives. There is no flush, so the worker has to deliver on its
    // own.
    EXPECT_NE(delivered.get_future().get(), std::this_thread::get_id());
    // Stopped before the list of outputs is read, since the worker takes the unusable one out of
    // it.
    processor.StopProcessing();

    // LogOutputUnusableException costs an output its place; after LogMessageProcessingException it
    // stays and the failure is reported.
    EXPECT_THAT(processor.LogOutputs(), ElementsAre(good, flaky));
    RunFrames();
    EXPECT_THAT(TakeErrors(),
                ElementsAre(StartsWith("Log output of type Dasko.Sdk.Output threw"), HasSubstr("hiccup")));
}

} // namespace
} // namespace Dasko::Sdk
