/*
 * Runs the fight simulator, where a weapon fires at dummies, and checks that they are cleared
 * without adding to the kill count and that a weapon reaches only near targets. One test takes the
 * shipped arrangement; the others write a small one, load a scene that points to it and wait for
 * the near dummy to die.
 */
#include "debug/simulator/fight_simulator.h"

#include "app/start_game.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/save/game_save_data.h"
#include "engine/scene/scene.h"
#include "support/game_test.h"

#include <fmt/format.h>

namespace {

class Simulator : public GameTest {
protected:
    /// Opens the shipped scene with the shipped shooter holding that weapon, in front of the dummies given.
    void Open(std::string_view weapon, std::string_view dummies) {
        // The scene refers to this asset as @simulator/trial, so both are written before the load.
        // Doubled braces come out of fmt as single ones.
        WriteAsset("templates/simulator/trial.json",
                   fmt::format(R"({{"template": "simulator/range", "with": {{"weapon": "{}", "dummies": {}}}}})",
                               weapon, dummies));
        WriteAsset("scenes/Trial.json", R"({"template": "scenes/FightSimulator", "overrides": {
            "FightSimulator": {"FightSimulator": {"m_arrangement": "@simulator/trial"}}}})");
        Scenes::Load("Trial");
        RunFrames(2);
    }

    static std::vector<ZombiePtr>& Dummies() { return Shortcuts::Get<FightSimulator>()->Zombies(); }
};

TEST_F(Simulator, TheShippedRangeIsClearedWithoutCountingAKill) {
    RestartEngine();
    StartScene("FightSimulator");
    RunFrames(2);
    ASSERT_EQ(Dummies().size(), 12u);
    // Holding the object itself allows a look at it after the list has emptied.
    const Ref<Object> dummy = Dummies().front()->ZombieObject;
    EXPECT_EQ(dummy->GetScene().Name(), "Fight Simulator");

    EXPECT_TRUE(RunUntil([] { return Dummies().empty(); }, 60));
    EXPECT_FALSE(dummy->IsActive());
    EXPECT_TRUE(Shortcuts::Get<CrowdController>()->Zombies().empty());
    EXPECT_EQ(Shortcuts::SaveData().KillCount, 0);
    EXPECT_THAT(TakeWarnings(), testing::IsEmpty());
}

class SimulatedWeapon : public Simulator, public testing::WithParamInterface<const char*> {};

TEST_P(SimulatedWeapon, KillsWhatIsInRangeAndNothingElse) {
    Open(GetParam(), "[[0, 0, -2.5], [0, 0, -28]]");
    // A copy, because the dead leave the live list and the indices would shift.
    const std::vector<ZombiePtr> dummies = Dummies();
    EXPECT_TRUE(RunUntil([&] { return dummies[0]->IsDead(); }, 30));
    // One more second gives stray shots time to reach the far dummy.
    RunSeconds(1);
    EXPECT_EQ(dummies[1]->Health, 100);
}

INSTANTIATE_TEST_SUITE_P(Kinds, SimulatedWeapon,
                         testing::Values("KATANA", "SHURIKEN", "LASERGUN", "FLAME_THROWER", "ROCKET_LAUNCHER"));

} // namespace
