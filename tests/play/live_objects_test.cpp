// Replays one level in a built base, and counts the scene's objects in each lobby.

#include "engine/base/strings.h"
#include "support/process.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

namespace {

constexpr int kLobbies = 6;
constexpr std::string_view kBuiltBase = R"(
set tutorial done
set level 10
restart
lobby
set immortal on
set section Z2-2
set section Z2-3
set section Z2-4
set section Z2-5
set coins 500
walk Spot_T2-1/Sign
until buttons has Build within 2
tap Build
walk Spot_P2-1/Sign
until buttons has BuildSpikes within 2
tap BuildSpikes
walk 0 0
lobby
)";
constexpr std::string_view kReplay = R"(
set level 10
tap Start
fight
expect state == VICTORY
lobby
wait 4
print objects
)";

class ReplayWith : public testing::TestWithParam<std::string> {};

// A pool still grows now and then, when a level asks more of it than any before. A leak grows every time.
TEST_P(ReplayWith, DoesNotKeepAddingObjects) {
    std::string script = fmt::format("{}set weapon {} 10\n", kBuiltBase, GetParam());
    for (int replay = 0; replay < kLobbies; ++replay)
        script += kReplay;
    const ProcessResult result = RunShell("holdfast_playtest -", script);
    ASSERT_EQ(result.status, 0) << result.errors;

    std::vector<int> counts;
    for (const std::string& line : Strings::Split(result.output, '\n')) {
        if (!line.empty())
            counts.push_back(nlohmann::json::parse(line).at("objects"));
    }
    ASSERT_EQ(std::ssize(counts), kLobbies);
    EXPECT_NE(std::ranges::adjacent_find(counts, std::greater_equal()), counts.end())
        << fmt::format("{}", fmt::join(counts, " "));
}

INSTANTIATE_TEST_SUITE_P(Weapons, ReplayWith, testing::Values("RIFLE", "ROCKET_LAUNCHER", "KATANA"),
                         [](const auto& row) { return row.param; });

} // namespace
