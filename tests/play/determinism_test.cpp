/*
 * Plays one fixed script in separate runs of the playtest driver and compares their printed
 * status: seed 1 must give the same text twice, and seed 2 another, which shows that the seed
 * matters at all.
 */
#include "support/process.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

std::string StatusAfterAFight(int seed) {
    const ProcessResult result = RunShell(fmt::format(
        R"(printf 'set tutorial done\nset level 7\nlobby\ntap Start\nfight 20\nprint\n' |
           holdfast_playtest --seed {} --date 2026-03-02T09:00 -)",
        seed));
    EXPECT_EQ(result.status, 0) << result.errors;
    return result.output;
}

TEST(Determinism, TheSameSeedAndTouchesGiveTheSameGame) {
    const std::string status = StatusAfterAFight(1);
    EXPECT_THAT(status, testing::HasSubstr("\"killed\""));
    EXPECT_EQ(StatusAfterAFight(1), status);
    EXPECT_NE(StatusAfterAFight(2), status);
}

} // namespace
