/*
 * Checks the in-game log both directly through its static state and through the console page that
 * lists, counts, filters and clears it.
 */
#include "debug/console/ingame_log.h"
#include "debug/debug_gui_test.h"
#include "engine/async/task.h"

using testing::Contains;
using testing::Not;
using DebugConsole = DebugGuiTest;

TEST_F(DebugConsole, KeepsTheLatestThirtyUnlessToldToKeepAll) {
    const auto logMany = [](int count) {
        for (int i = 1; i <= count; ++i)
            Log::Info("{}", i);
    };
    IngameLog::Init();
    // One message too many pushes out the oldest, while the count still includes it.
    logMany(31);
    EXPECT_EQ(IngameLog::InfoCount, 31);
    EXPECT_EQ(IngameLog::s_collectedLogs.front().logString, "2");

    IngameLog::UpdateKeepLog(true);
    logMany(70);
    IngameLog::UpdateKeepLog(false);
    // The 30 kept and 70 new ones make 100. Switching back does not trim them; each later message
    // just replaces the oldest.
    logMany(5);
    EXPECT_EQ(IngameLog::s_collectedLogs.size(), 100u);
}

TEST_F(DebugConsole, AWorkersErrorIsListedCountedFilteredAndCleared) {
    OpenPage("Console Logs");
    Tap("Overlay");
    Tap("Clear");
    RunOnWorker([] { Log::Error("From a worker"); });
    RunFrames(5);
    TakeErrors();
    EXPECT_THAT(Texts(), testing::IsSupersetOf({"From a worker", "1", "0", "0"}));

    Tap("Message0");
    EXPECT_TRUE(IngameLog::s_collectedLogs.front().isOpen);
    Tap("Errors");
    EXPECT_THAT(Texts(), Not(Contains("From a worker")));
    Tap("Clear");
    EXPECT_THAT(Texts(), Not(Contains("1")));

    IngameLog::ShowOverlay = false;
    RestartGame();
    RunFrames(3);
    EXPECT_EQ(Texts().size(), 3u);
}
