/*
 * These tests let a game hang while it ends and expect the watch to stop the process with a
 * failure code and a message. EXPECT_EXIT runs each hang in a child process, so the test runner
 * itself lives on.
 */
#include "engine/platform/exit_watch.h"

#include <csignal>
#include <cstdio>
#include <gtest/gtest.h>
#include <unistd.h>

TEST(ExitWatch, AGameThatIsToldToEndDoesSoThoughTheDisplayNeverAnswers) {
    const auto hang = [] {
        // The runner may have been started so that it outlives its terminal.
        std::signal(SIGHUP, SIG_DFL);
        ExitWatch watch;
        watch.Begin(nullptr, [] { std::fputs("It has saved. ", stderr); });
        std::raise(SIGHUP);
        // The lent function never returns, so the save and the exit have to come from elsewhere.
        watch.Lend([] {
            while (true)
                pause();
        });
    };
    EXPECT_EXIT(hang(), testing::ExitedWithCode(EXIT_FAILURE), "It has saved. holdfast: The display no longer answers");
}

TEST(ExitWatch, AGameThatHasSavedDoesNotHangAsItCloses) {
    const auto hang = [] {
        ExitWatch watch;
        watch.Begin(nullptr, [] { std::fputs("It saves again. ", stderr); });
        watch.BeginClosing();
        while (true)
            pause();
    };
    // The ^ ties the message to the start of the output, so a second save, which would print
    // first, fails the test.
    EXPECT_EXIT(hang(), testing::ExitedWithCode(EXIT_FAILURE), "^holdfast: The game does not close");
}
