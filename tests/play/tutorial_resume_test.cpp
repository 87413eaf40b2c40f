/*
 * Breaks off the tutorial at many moments, by a quit or by a crash, and checks that it can be
 * played on from there to a later tag. Each case becomes one script for holdfast_playtest, whose
 * exit status is the verdict and whose errors explain a failure. A second test ends the tutorial
 * by command instead, and checks that the game is free at once and that the intro stays away after
 * a crash.
 */
#include "support/process.h"

#include <gtest/gtest.h>

namespace {

struct Moment {
    const char* name;
    const char* script;
    const char* nextTag; ///< How far the game must go on from there; the tutorial's end when empty.
};

// A name becomes part of a test's name, so it must be unique here and hold nothing but letters,
// digits and underscores.
const Moment kMoments[] = {
    {"Story", "wait 1", "GameStarted"},
    {"Bridge", "tap Continue\nwait 2", "GameStarted"},
    {"Dynamite", "tap Continue\nuntil player.weapon == DYNAMITE", "MoneyFirstSection"},
    {"FirstLevel", "tutorial GameStarted\nwait 2", "UnlockFirstSection"},
    {"FirstVictory", "tutorial GameStarted\nfight", "UnlockFirstSection"},
    {"CloseUp", "tutorial MoneyFirstSection", "UnlockFirstSection"},
    {"HalfPaid", "tutorial MoneyFirstSection\nset coins 6\nwait 2\nwalk Station_Z1-2\nuntil coins == 0",
     "UnlockFirstSection"},
    {"ToTheMerchant", "tutorial UnlockFirstSection", "GameStarted2"},
    {"WeaponScreen",
     "tutorial UnlockFirstSection\nwait 1\nwalk WeaponMerchant\nuntil views has NewWeaponUpgrades\nwait 2",
     "GameStarted2"},
    {"Upgraded", "tutorial BoughtUpgrade", "GameStarted3"},
    {"SecondLevel", "tutorial GameStarted2", "UnlockSecondSection"},
    {"ThirdLevel", "tutorial GameStarted3", "EquipShotgun"},
    {"ToTheShotgun", "tutorial UnlockSecondSection", ""},
    {"LastRoom", "tutorial EquipShotgun", ""},
};

// The bool is true for a crash and false for a quit. Combine pairs each of the 14 moments with
// both, which makes 28 tests.
class TutorialResume : public testing::TestWithParam<std::tuple<Moment, bool>> {};

TEST_P(TutorialResume, GoesOnAfterARestart) {
    const auto& [moment, crashes] = GetParam();
    // The weapon check matters to the moment Dynamite, which restarts with the dynamite in hand:
    // it must not outlast the restart.
    const ProcessResult result = RunShell(
        "holdfast_playtest -", fmt::format("wait 0.6\n{}\nrestart {}\nexpect player.weapon != DYNAMITE\ntutorial {}\n",
                                           moment.script, crashes ? "crash" : "", moment.nextTag));
    EXPECT_EQ(result.status, 0) << result.errors;
}

INSTANTIATE_TEST_SUITE_P(, TutorialResume, testing::Combine(testing::ValuesIn(kMoments), testing::Bool()),
                         [](const auto& test) {
                             return fmt::format("{}_{}", std::get<0>(test.param).name,
                                                std::get<1>(test.param) ? "Crash" : "Quit");
                         });

TEST(TutorialShortcut, EndsTheIntroAtAnyMomentAndForGood) {
    for (const char* before :
         {"", "wait 1\ntap Continue\nuntil player.weapon == DYNAMITE\n", "tutorial MoneyFirstSection\n"}) {
        // Checked before Start is tapped, so that a remnant of the intro cannot go away unnoticed
        // with the next level.
        const std::string free =
            "expect intro == false\nexpect timeScale == 1\nexpect inputBlocked == false\n"
            "expect zombies.alive == 0\nexpect player.weapon == RIFLE\nexpect views has CoinScreen\n";
        const ProcessResult result =
            RunShell("holdfast_playtest -",
                     fmt::format("{0}set tutorial done\n{1}tap Start\nfight\nexpect state == VICTORY\n", before, free));
        EXPECT_EQ(result.status, 0) << before << result.errors;
    }
    const ProcessResult restarted =
        RunShell("holdfast_playtest -", "set tutorial done\nrestart crash\nexpect intro == false\n");
    EXPECT_EQ(restarted.status, 0) << restarted.errors;
}

} // namespace
