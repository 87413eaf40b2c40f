// Buys the first world's rooms in every order that its stations allow. After each, zombies must find the player in
// every open room.

#include "support/process.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

/// The middle of each room, by the number in its id.
constexpr std::string_view kCentres[] = {"", "0 0", "-10 0", "10 0", "-10 -10", "-20 -11"};

constexpr std::string_view kBuy = R"(
set coins 100
walk Station_Z1-{0}
until save.GameSaveData.SectionData.Z1-{0}.Unlocked == true within 3
wait 1
dismiss shooters
)";

// The second level is the first whose barricades give way.
constexpr std::string_view kWaitIn = R"(
set level 1
set coins 0
# A merchant whose circle he crosses may stop him once.
attempt walk {0}
lobby
walk {0}
lobby
set ceasefire on
tap Start
until state == INGAME within 3
until zombies.nearest < 1.5 within 90
set ceasefire off
fight
set coins 0
# The return to the lobby cuts this walk short, perhaps behind a merchant's circle.
attempt walk {0}
lobby
attempt walk {0}
lobby
walk {0}
lobby
)";

class PlayRoomOrder : public testing::TestWithParam<std::string> {};

TEST_P(PlayRoomOrder, LeavesNowhereToHide) {
    std::string script = "set tutorial done\nset immortal on\nset weapon RIFLE 15\nlobby\n";
    std::string open = "1";
    for (const char bought : GetParam()) {
        script += fmt::format(kBuy, bought);
        open += bought;
        for (const char room : open)
            script += fmt::format(kWaitIn, kCentres[room - '0']);
    }
    const ProcessResult result = RunShell("holdfast_playtest -", script);
    EXPECT_EQ(result.status, 0) << result.errors;
}

INSTANTIATE_TEST_SUITE_P(, PlayRoomOrder, testing::Values("3245", "2345", "2435", "2453"),
                         [](const auto& order) { return order.param; });

} // namespace
