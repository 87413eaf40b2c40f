#include "support/process.h"

#include <gtest/gtest.h>

TEST(Runner, EndsAProgramWithTheTestThatWaitedTooLongForIt) {
    // The pipe closes once nobody holds it any more, the program included.
    const ProcessResult result =
        RunShell("holdfast_tests --timeout=2 --gtest_filter=Play.campaign 3>&1 >/dev/null | timeout 20 cat");
    EXPECT_EQ(result.status, 0);
}
