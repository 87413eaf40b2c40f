#include "world/base/section.h"

#include "core/save/game_save_data.h"
#include "support/level_test.h"
#include "world/game_logic.h"
#include "world/worlds/world_manager.h"

namespace {

class Sections : public LevelTest {
protected:
    Ref<Section> Make(std::string_view id, int cost) {
        return Spawn(fmt::format(R"({{"children": [{{"name": "Door"}}, {{"name": "Section", "Section":
                                     {{"m_uniqueId": "{}", "m_cost": {}, "m_objectsToDisableOnUnlock": ["../Door"]}}}}]}})",
                                 id, cost))
            ->GetComponentInChildren<Section>(Inactive::Include);
    }
    static bool HasDoor(const Section& section) { return section.Owner().Find("../Door")->IsActive(); }
};

TEST_F(Sections, KeepPartPaymentsAcrossARestartAndOpenWhenPaid) {
    Make("Shed", 10)->Pay(6);
    Boot();
    Ref<Section> shed = Make("Shed", 10);
    EXPECT_EQ(shed->CoinSpent, 6);
    EXPECT_FALSE(shed->Owner().IsActive());

    int unlocks = 0;
    shed->OnUnlocked.Add(this, [&unlocks] { ++unlocks; });
    shed->Pay(7);
    shed->UnlockSection();
    RunSeconds(0.5);
    EXPECT_EQ(unlocks, 1);
    EXPECT_EQ(shed->CoinSpent, 10);
    EXPECT_EQ(shed->Owner().LocalScale(), Vec3(1));
    EXPECT_FALSE(HasDoor(*shed));

    Boot();
    shed = Make("Shed", 99);
    EXPECT_TRUE(shed->Owner().IsActive());
    EXPECT_FALSE(HasDoor(*shed));
}

TEST_F(Sections, OpenByThemselvesWhenThePriceHasDroppedToWhatWasPaid) {
    Shortcuts::SaveData().SectionData["Shed"] = {.Unlocked = false, .CoinSpent = 10};
    EXPECT_TRUE(Make("Shed", 10)->Unlocked);
    EXPECT_TRUE(Shortcuts::SaveData().SectionData["Shed"].Unlocked);
}

TEST_F(Sections, CostMoreInRichWorldsAndLargeBasesUnlessTheTableSetsThePrice) {
    Set(Parameters().DynamicRoomUnlockConfiguration, R"({"dynamicRoomCostEnable": true, "rooms": [
        {"roomID": "Z9-1", "roomCost": 33}, {"roomID": "Z9-2", "roomCost": 0}, {"roomID": "Shed", "roomCost": 33}]})");
    Spawn(R"({"DynamicRoomUnlock": {}})");
    Shortcuts::Get<GameLogic>()->SectionUnlocked = 4;
    EXPECT_EQ(Make("Z9-1", 5)->Cost(), 33);
    EXPECT_EQ(Make("Z9-2", 5)->Cost(), 12);
    EXPECT_EQ(Make("Shed", 7)->Cost(), 18);
    Shortcuts::Get<WorldManager>()->CurrentWorldDefinition()->CoinMultiplier = 1.5f;
    EXPECT_EQ(Make("Barn", 100)->Cost(), 375);
}

TEST_F(Sections, ASecondOfOneIdIsReportedAndNotFound) {
    const Ref<Section> first = Make("Shed", 1);
    Make("Shed", 2)->Owner().Destroy();
    RunFrames();
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Multiple sections with the same name Shed"));
    EXPECT_EQ(Section::Find("Shed"), first);
}

} // namespace
