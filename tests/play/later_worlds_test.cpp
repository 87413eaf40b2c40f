// Plays each world that the campaign test does not come to, by touch alone. The player has the coins for all that he
// finds there, so he goes to every room, turret, trap and merchant.

#include "support/process.h"
#include "support/sanitizers.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

class PlayWorld : public testing::TestWithParam<int> {};

TEST_P(PlayWorld, ToItsEnd) {
    if (kIsSanitized)
        GTEST_SKIP() << "too slow under the sanitizers";
    const int firstLevel = 10 * (GetParam() - 1);
    const std::string script = fmt::format(R"(
set tutorial done
set level {}
restart
set coins 60000
set gems 3000
campaign {}
expect levelsPlayed.0.bought.room == 4
expect levelsPlayed.0.bought.turret == 4
)",
                                           firstLevel, firstLevel + 10);
    const ProcessResult result = RunShell("holdfast_playtest --tuning shipped -", script);
    EXPECT_EQ(result.status, 0) << result.errors;
}

INSTANTIATE_TEST_SUITE_P(, PlayWorld, testing::Range(4, 8));

} // namespace
