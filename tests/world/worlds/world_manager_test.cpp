/*
 * Checks how a list of worlds, each keyed by its first level, assigns levels to worlds, and what
 * changes when the game switches from one to another. The fixture writes small assets derived from
 * the first world, and the tests place them in the shared WorldList that the manager's answers
 * depend on. Later tests cover the earnings and defeats counted for a world and the fog's position
 * and color around a level.
 */
#include "world/worlds/world_manager.h"

#include "core/items/inventory.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "support/level_test.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/level/level_logic.h"
#include "world/worlds/game_color_manager.h"
#include "world/worlds/inplace_fog.h"
#include "world/worlds/world_theme.h"

using enum EGameState;

namespace {

class Worlds : public LevelTest {
protected:
    static WorldManager& Manager() { return *Shortcuts::Get<WorldManager>(); }

    /// Another world on the first one's floor plan.
    Ref<WorldDefinition> Define(const std::string& name) {
        WriteAsset("themes/" + name + ".json",
                   R"({"template": "themes/one", "OutsideGroundColor": "gold", "FogColor": "sky"})");
        // Doubled braces are literal ones to fmt; only the last pair takes the name.
        WriteAsset("worlds/" + name + ".json",
                   fmt::format(R"({{"WorldTemplate": "@worlds/one", "WorldTheme": "{}"}})", name));
        return Assets::Load<WorldDefinition>(name);
    }
};

TEST_F(Worlds, SpanTheLevelsUpToTheNextOne) {
    WorldList& list = *Shortcuts::Get<WorldList>();
    const Ref<WorldDefinition> first = Manager().CurrentWorldDefinition(), middle = Define("middle"),
                               last = Define("last");
    // Each key is a world's first level, so these cover 0 to 19, 20 to 39, and 40 upward.
    list.WorldDefinitions = {{0, first}, {20, middle}, {40, last}};

    EXPECT_EQ(list.WorldOfLevel(19), first);
    EXPECT_EQ(list.WorldOfLevel(20), middle);
    EXPECT_EQ(list.WorldOfLevel(900), last);
    EXPECT_EQ(Manager().GetWorldEndLevel(middle), 39);
    // With no next world to end it, the last one runs to one below the largest int.
    EXPECT_EQ(Manager().GetWorldEndLevel(last), 2147483646);
    EXPECT_EQ(Manager().GetWorldStartLevel(Define("lost")), -1);
    EXPECT_EQ(Manager().NextWorldDefinition(), middle);
}

TEST_F(Worlds, ASwitchLeavesNothingOfTheOldOne) {
    const Ref<WorldDefinition> next = Define("next");
    Shortcuts::Get<WorldList>()->WorldDefinitions = {{0, Manager().CurrentWorldDefinition()}, {10, next}};
    // The list is filled first. The index expected below, 1, is the world's place in it, not its
    // first level, 10.
    next->CacheWorldIndex();
    // Both worlds share a floor plan, so the name is found before and after; only this reference
    // going empty shows that the room was replaced.
    const Ref<Section> oldRoom = Section::Find("Z1-1");

    Manager().SwitchToNewWorld(next);
    RunFrames(2);
    EXPECT_FALSE(oldRoom);
    EXPECT_TRUE(Section::Find("Z1-1"));
    EXPECT_EQ(Manager().GetCurrentWorldIndex(), 1);
    EXPECT_EQ(Logic().ActiveSpawners().size(), Shortcuts::Get<BarricadeManager>()->Barricades.size());
    EXPECT_EQ(Shortcuts::Get<GameColorManager>()->GroundColor(), next->WorldTheme->OutsideGroundColor);
    EXPECT_EQ(Environment::Current().fogColor, next->WorldTheme->FogColor);

    StartWaves("2:nor_Z");
    KillUpTo(2);
    EXPECT_TRUE(RunUntil([] { return State() == VICTORY; }, 1));
}

TEST_F(Worlds, CountEarningsAndDefeatsButNotSpending) {
    // A copy, since the differences below need the figures from before the earnings.
    const WorldData before = Manager().CurrentWorldData();
    GInventory& inventory = Shortcuts::Inventory();
    inventory.AddMoney(Shortcuts::MainCurrency(), 2.5f);
    inventory.RemoveMoney(Shortcuts::MainCurrency(), 2);
    inventory.AddMoney(Shortcuts::HardCurrency(), 3.5f);
    StartLevel(1);
    Enter(GAMEOVER);

    const WorldData& after = Manager().CurrentWorldData();
    // Halves go to the even neighbor: 2.5 counts as 2 and 3.5 as 4. The 2 spent are not
    // subtracted.
    EXPECT_EQ(after.MoneyEarned - before.MoneyEarned, 2);
    EXPECT_EQ(after.GemEarned - before.GemEarned, 4);
    EXPECT_EQ(after.GameOverCount, 1);
}

TEST_F(Worlds, FogStaysInPlaceButClosesInForABoss) {
    const Environment& air = Environment::Current();
    const auto expectFogInPlace = [&] {
        // The fog's start is a distance from the camera, so adding the camera's z gives a place in
        // the world.
        EXPECT_NEAR(air.fogStart + Camera::Main()->Position().z, Scenes::FindFirst<InplaceFog>()->FogStart(), 0.5);
        EXPECT_LT(
            glm::distance(air.fogColor.ToVec4(), Manager().CurrentWorldDefinition()->WorldTheme->FogColor.ToVec4()),
            1e-4);
    };
    RunSeconds(1);
    expectFogInPlace();
    const Color usual = air.fogColor;

    for (const EGameState result : {VICTORY, GAMEOVER}) {
        StartLevel(9);
        RunSeconds(1.1);
        EXPECT_NE(air.fogColor, usual);
        Enter(result);
        Enter(LOBBY);
        // After a victory the fog has 1.2 seconds to return, but after a defeat only 0.1.
        RunSeconds(result == VICTORY ? 1.2 : 0.1);
        expectFogInPlace();
    }
}

} // namespace
