/*
 * Checks that foreign output to stderr is caught while the object lives, and that log lines still
 * get through in order.
 */
#include "engine/platform/muted_error_stream.h"

#include "engine/base/log.h"

#include <cstdio>
#include <gtest/gtest.h>

TEST(MutedErrorStream, OnlyWhatIsNotOfTheLogIsKeptBack) {
    // Capturing comes first, so that it stands for the real stream.
    testing::internal::CaptureStderr();
    {
        const MutedErrorStream quiet;
        std::fputs("no such sound card\n", stderr);
        Log::Warning("a broken asset");
        EXPECT_EQ(quiet.Text(), "no such sound card");
    }
    Log::Warning("another");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning: a broken asset\nwarning: another\n");
}
