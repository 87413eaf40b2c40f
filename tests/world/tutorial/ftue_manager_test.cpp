#include "world/tutorial/ftue_manager.h"

#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "engine/canvas/canvas_walk.h"
#include "screens/screen_test.h"
#include "screens/upgrades/section_build_view.h"
#include "ui_framework/views/ui_view.h"
#include "world/base/barricade.h"
#include "world/base/barricade_manager.h"
#include "world/base/section.h"
#include "world/drones/repair_drone.h"
#include "world/tutorial/ftue_arrow.h"
#include "world/tutorial/ftue_guide.h"

namespace {

class Tutorial : public ScreenTest {
protected:
    void ResumeAt(int levelIndex, std::vector<std::string> tags) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Shortcuts::SaveData().FTUETags = std::move(tags);
        BootGameAsNewPlayer();
    }
    static Object& Arrow(const char* id) { return FTUEArrow::FTUEArrows.at(id)->Owner(); }
};

TEST_F(Tutorial, PastTheFourthLevelItOnlyResumes) {
    ResumeAt(4, {});
    EXPECT_FALSE(IsVisible("MoveFTUE"));
    EXPECT_TRUE(IsVisible("StartButton"));

    ResumeAt(4, {"MoneyFirstSection"});
    EXPECT_TRUE(Arrow("first_section").IsActive());
    EXPECT_FALSE(Section::Find("Z1-2")->Hidden);
    EXPECT_FALSE(IsVisible("StartButton"));
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), Coins());
    RunFrames(2);
    EXPECT_TRUE(IsVisible("StartButton")) << "Without coins, the way on is another level";
}

TEST_F(Tutorial, CoinsOnTheirWayToThePadAreNotMissing) {
    ResumeAt(4, {"MoneyFirstSection"});
    Shortcuts::Inventory().RemoveMoney(Shortcuts::MainCurrency(), Coins());
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 15);
    EXPECT_TRUE(RunUntil([] { return Arrow("first_section").GetComponent<FTUEGuide>()->IsLeading(); }, 3));
    Player().Teleport(Arrow("first_section").Position());
    EXPECT_TRUE(RunUntil([] { return Coins() == 0; }, 3));
    EXPECT_FALSE(Section::Find("Z1-2")->Unlocked);
    EXPECT_TRUE(Arrow("first_section").GetComponent<FTUEGuide>()->IsLeading());
}

TEST_F(Tutorial, TheTrailFromTheGateGetsThereAndOpensNoPanelOnItsWay) {
    ResumeAt(4, {"MoneyFirstSection", "UnlockFirstSection", "BoughtUpgrade", "GameStarted2", "RepairBarricade",
                 "GameStarted3"});
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 100);
    // The pad of the first takes the coins that bring out the second.
    for (const auto& [id, reach] : {std::pair{"second_section", 1.0f}, {"shotgun", 1.5f}}) {
        const Object& arrow = Arrow(id);
        ASSERT_TRUE(RunUntil([&] { return arrow.GetComponent<FTUEGuide>()->IsLeading(); }, 5)) << id;
        Player().Teleport({0, 0, 4.6f});
        RunFrames(2);
        const Ref<Object> mark = arrow.Find("Trail")->Child(0);
        for (int step = 0; step < 90 && glm::distance(Player().Position(), arrow.Position()) > reach; ++step) {
            Player().Teleport(Player().Position() + mark->Forward() * 0.2f);
            RunFrames(2);
            ASSERT_FALSE(Shortcuts::Get<SectionBuildView>()->GetUIView()->IsVisible()) << id << " at step " << step;
        }
        EXPECT_LE(glm::distance(Player().Position(), arrow.Position()), reach) << id;
    }
}

TEST_F(Tutorial, LeadsToTheBrokenBarricadeWhenNothingMendsIt) {
    ResumeAt(1, {"MoneyFirstSection", "UnlockFirstSection", "BoughtUpgrade"});
    Set(Parameters().BarricadeRepairAuto, false);
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), 50);
    Enter(INGAME);
    RunFrames(2);
    const Ref<Barricade> gate = Shortcuts::Get<BarricadeManager>()->Barricades.back();
    gate->TakeDamage(1e6f);
    Enter(LOBBY);
    RunSeconds(1);
    for (const Ref<RepairDrone>& drone : Scenes::FindAll<RepairDrone>())
        drone->Owner().SetActive(false);
    EXPECT_FALSE(Arrow("repair").IsActive());
    RunSeconds(5);
    EXPECT_TRUE(Arrow("repair").GetComponent<FTUEGuide>()->IsLeading());
    EXPECT_FALSE(IsVisible("StartButton"));

    Player().Teleport(Arrow("repair").Position() - gate->Owner().Forward() * 0.4f);
    EXPECT_TRUE(RunUntil([] { return FTUEManager::HasTag("RepairBarricade"); }, 1));
    EXPECT_TRUE(Arrow("start_button").IsActive());
    EXPECT_TRUE(IsVisible("StartButton"));
}

TEST_F(Tutorial, TheHandGoesAndComesBackWithItsButton) {
    ResumeAt(1, {"MoneyFirstSection", "UnlockFirstSection", "BoughtUpgrade"});
    Section::Find("Z1-2")->UnlockSection();
    RunSeconds(1);
    const auto handAlpha = [] { return CanvasWalk::StateOf(Arrow("start_button"), CanvasWalk::For::Picture).alpha; };
    EXPECT_EQ(handAlpha(), 1);
    Player().Teleport(Math::Flat(Scenes::Find("Shooter_S1-1")->Find("Circle")->Position()));
    ASSERT_TRUE(RunUntil([] { return IsVisible("UpgradeScreenNPCShooter"); }, 2));
    RunSeconds(0.5);
    EXPECT_EQ(handAlpha(), 0);
    Player().Teleport(Vec3(0));
    RunSeconds(1);
    EXPECT_EQ(handAlpha(), 1);
}

} // namespace
