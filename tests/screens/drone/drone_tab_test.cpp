#include "core/save/game_save_data.h"
#include "screens/screen_test.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

namespace {

using enum EDroneModuleType;

class DroneTabTest : public ScreenTest {
protected:
    DroneTabTest() {
        Set(Parameters().DroneLegendaryModuleUpgradeCost, {2, 3, 1});
        for (auto& [type, skin] : Shortcuts::SaveData().PlayerSkinData)
            skin.Seen = true;
    }

    static DroneManager& Drones() { return *Shortcuts::Get<DroneManager>(); }
    static bool IsOn(std::string_view object, std::string_view part) {
        return Part("Inventory", object)->Find(part)->IsActive();
    }

    void TapAndWait(std::string_view name) {
        Tap(name);
        RunSeconds(0.5);
    }

    void OpenTab() {
        Drones().UnlockDrone();
        TapAndWait("OpenInventory");
        TapAndWait("Drone");
    }
};

TEST_F(DroneTabTest, PartsThatComeBeforeTheDroneShowNeitherTabNorMark) {
    Drones().IncreaseModuleQuantity(TESLA, 1);
    TapAndWait("OpenInventory");
    EXPECT_FALSE(PressablePoint("Drone"));
    TapAndWait("Close");
    const Ref<Object> mark = Part("InventoryButton", "Unseen");
    EXPECT_FALSE(mark->IsActiveSelf());

    Drones().UnlockDrone();
    RunFrames(2);
    EXPECT_TRUE(mark->IsActiveSelf());
    OpenTab();
    EXPECT_TRUE(IsOn("Tabs", "Drone/Unseen"));
    EXPECT_TRUE(IsOn("Module_TESLA", "Unseen"));
    TapAndWait("Module_TESLA");
    EXPECT_FALSE(IsOn("Tabs", "Drone/Unseen"));
    EXPECT_FALSE(IsOn("Module_TESLA", "Unseen"));
    EXPECT_FALSE(mark->IsActiveSelf());
}

TEST_F(DroneTabTest, ASlotFollowsItsPartsFromLockedToFull) {
    OpenTab();
    EXPECT_TRUE(IsOn("Module_TESLA", "Lock"));
    TapAndWait("Module_TESLA");
    EXPECT_FALSE(PressablePoint("EquipModule"));

    Drones().IncreaseModuleQuantity(TESLA, 2);
    EXPECT_FALSE(IsOn("Module_TESLA", "Lock"));
    EXPECT_TRUE(IsOn("Module_TESLA", "#Star1"));
    EXPECT_FALSE(IsOn("Module_TESLA", "#Star2"));
    RunFrames();
    EXPECT_TRUE(Shows("0 / 3"));

    Drones().IncreaseModuleQuantity(TESLA, 3);
    Drones().IncreaseModuleQuantity(TESLA, 1);
    RunFrames();
    EXPECT_TRUE(Shows("MAX"));
}

TEST_F(DroneTabTest, EquippingMovesTheMarkAndTheDroneOnTheStageTakesWhatIsTapped) {
    Drones().IncreaseModuleQuantity(SHIELD, 1);
    DroneManager::ModuleData(RIFLE).KillCount = 47;
    DroneManager::ModuleData(SHIELD).KillCount = 48;
    OpenTab();
    EXPECT_TRUE(Shows("47"));

    TapAndWait("Module_SHIELD");
    EXPECT_TRUE(Shows("SHIELD"));
    EXPECT_FALSE(Shows("48"));
    const auto shown = Part("Inventory", "DroneCopy")->GetComponentsInChildren<DroneModuleBase>();
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0]->DroneModuleType(), SHIELD);
    TapAndWait("EquipModule");
    EXPECT_FALSE(PressablePoint("EquipModule"));
    EXPECT_TRUE(IsOn("Module_SHIELD", "Equipped"));
    EXPECT_FALSE(IsOn("Module_RIFLE", "Equipped"));

    TapAndWait("Weapons");
    TapAndWait("Drone");
    EXPECT_FALSE(Part("Inventory", "ModulePopup")->GetComponent<UIView>()->IsVisible());
}

} // namespace
