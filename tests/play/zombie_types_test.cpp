// Meets each type of zombie in a real level: lets it come and attack, then shoots it and wins.

#include "core/save/game_enums.h"
#include "engine/base/enum_names.h"
#include "support/process.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

using enum EZombieType;

// A living sound must be one that the type causes before it dies, because the script waits for it
// while the player holds fire.
struct Meeting {
    EZombieType type;
    std::string_view livingSound;
    std::string_view deathSound;
};

constexpr Meeting kMeetings[] = {
    {NORMAL, "Barricade_Break", "Zombie_Death"},
    {FAST, "Zombie_Groan_Fast", "Zombie_Death_Fast"},
    {FAT, "Zombie_Groan_Fat", "Zombie_Death_Fat"},
    {BOSS, "Boss_Roar", "Boss_Death"},
    {KAMIKAZE, "Kamikaze_Fuse", "Kamikaze_Explosion"},
    {GOLD, "Zombie_Attack", "Zombie_Death_Treasure"},
    {GEM, "Zombie_Attack", "Gem_Pickup"},
    {SPITTER, "Acid_Splash", "Zombie_Death"},
    {BOSS_SPITTER, "Acid_Splash", "Boss_Death"},
    {FROZEN, "Zombie_Attack", "Frozen_Explosion"},
    {BOSS_FROZEN, "Frozen_Breath", "Boss_Death"},
    {BUTCHER, "Butcher_Smash", "Zombie_Death_Fat"},
    {DIGGER, "Digger_Emerge", "Zombie_Death"},
};
// A new enum value fails to compile until it has a row. This compares counts alone; a type listed
// twice would give two tests of one name, which GoogleTest refuses.
static_assert(std::size(kMeetings) == EnumCount<EZombieType>());

class PlayMeets : public testing::TestWithParam<Meeting> {};

TEST_P(PlayMeets, AndBeats) {
    const Meeting& meeting = GetParam();
    // The ceasefire keeps the zombies alive until they are heard, and immortality carries the
    // player through that wait. For FAST, the script spawns two, waits for Zombie_Groan_Fast, and
    // after the victory wants at least two kills and Zombie_Death_Fast. Spawning takes the type's
    // name, but the save counts kills under its number.
    const std::string script =
        fmt::format(R"(
set tutorial done
set level 1
set immortal on
set ceasefire on
walk StartZone
until state == INGAME
spawn {0} 2
until sounds has {2}
set ceasefire off
fight
expect state == VICTORY
expect save.GameSaveData.ZombieTypeKillCount.{1} >= 2
expect sounds has {3}
)",
                    EnumName(meeting.type), static_cast<int>(meeting.type), meeting.livingSound, meeting.deathSound);
    const ProcessResult result = RunShell("holdfast_playtest -", script);
    EXPECT_EQ(result.status, 0) << result.errors;
}

INSTANTIATE_TEST_SUITE_P(Zombies, PlayMeets, testing::ValuesIn(kMeetings),
                         [](const auto& row) { return std::string(EnumName(row.param.type)); });

} // namespace
