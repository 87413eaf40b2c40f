/*
 * Checks that the performance overlay returns after a restart and reports one complete window of
 * frames at a time.
 */
#include "debug/debug_gui_test.h"

using testing::Contains;
using PerformanceOverlay = DebugGuiTest;

TEST_F(PerformanceOverlay, ComesBackAfterARestartAndShowsTheLastWholeWindow) {
    OpenPage("Performance");
    Tap("Display FPS");
    Tap("Display Memory");
    RestartGame();

    // The average is taken over the rates, (20 + 40) / 2 = 30; 60 frames over 2.25 seconds would
    // give 26.67.
    for (int frame = 0; frame < 60; ++frame)
        Engine::Get().Frame(frame % 2 == 0 ? 1.0 / 20 : 1.0 / 40);
    EXPECT_THAT(Texts(), Contains("Avg: 0.00"));
    RunFrames();
    EXPECT_THAT(Texts(), testing::IsSupersetOf({"Avg: 30.00", "Min: 20.00", "Max: 40.00"}));
    EXPECT_THAT(Texts(), Contains(testing::MatchesRegex("Allocated: [1-9][0-9]*Mb")));
}
