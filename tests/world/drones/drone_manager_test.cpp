#include "world/drones/drone_manager.h"

#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "support/level_test.h"
#include "support/tuning.h"
#include "world/drones/drone.h"
#include "world/drones/drone_module_base.h"
#include "world/drones/drone_module_reward.h"
#include "world/worlds/world_definition.h"

#include <set>

namespace {

using enum EDroneModuleType;

constexpr EDroneModuleType kTypes[] = {RIFLE, GRENADE_LAUNCHER, FREEZER, SHIELD, LASERGUN, TESLA};

class DroneManagerTest : public LevelTest {
protected:
    static DroneManager& Drones() { return *Shortcuts::Get<DroneManager>(); }
    static DroneModuleData& Record(EDroneModuleType type) { return DroneManager::ModuleData(type); }

    static std::set<EDroneModuleType> LootedTypes() {
        std::set<EDroneModuleType> types;
        for (int draw = 0; draw < 400; ++draw) {
            if (const auto reward = Drones().PickDroneModuleLoot().first)
                types.insert(reward->ModuleType());
        }
        return types;
    }
};

TEST_F(DroneManagerTest, AModuleRisesOneLevelAtATimeAndCatchesUpAtTheNextStart) {
    EXPECT_EQ(Shortcuts::SaveData().DroneModulesData.size(), std::size(kTypes));
    EXPECT_EQ(Record(RIFLE).Quantity, 1);
    EXPECT_FALSE(DroneManager::HasUnseenModule());

    Set(Parameters().DroneRareModuleUpgradeCost, {2, 3, 4});
    Drones().IncreaseModuleQuantity(FREEZER, 1);
    EXPECT_EQ(Record(FREEZER).Level, 0);
    Drones().IncreaseModuleQuantity(FREEZER, 2);
    EXPECT_EQ(Record(FREEZER).Level, 1);
    EXPECT_EQ(Drones().GetDroneModuleQuantityRelativeToLevel(FREEZER), 1);
    EXPECT_EQ(Drones().GetDroneModuleUpgradeCost(FREEZER), 3);

    Drones().IncreaseModuleQuantity(FREEZER, 1000);
    EXPECT_EQ(Record(FREEZER).Level, 2);
    RestartGame();
    Boot();
    EXPECT_EQ(Record(FREEZER).Level, 3);
    Drones().IncreaseModuleQuantity(FREEZER, 1000);
    EXPECT_EQ(Record(FREEZER).Level, 3);
}

TEST_F(DroneManagerTest, AShortListOfCostsRepeatsItsLast) {
    for (const auto& [costs, full] : {std::pair<std::vector<int>, int>{{2, 5}, 12}, {{4}, 12}, {{}, 3}}) {
        Set(Parameters().DroneRareModuleUpgradeCost, costs);
        EXPECT_EQ(Drones().GetDroneModuleUpgradeCumulatedCost(SHIELD, 3), full);
    }
}

TEST_F(DroneManagerTest, LootComesFromItsFirstLevelAndNeverOverfillsAModule) {
    Set(Parameters().DroneCommonModuleUpgradeCost, {1, 1, 1});
    Set(Parameters().DroneGrenadeLauncherFirstLootLevel, 3);
    Set(Parameters().DroneTeslaFirstLootLevel, 4);
    Shortcuts::LevelManager().SetCurrentLevelIndex(1);
    EXPECT_THAT(LootedTypes(), testing::IsEmpty());

    Shortcuts::LevelManager().SetCurrentLevelIndex(2);
    for (const auto [held, looted] : {std::pair{1, 2}, {3, 0}, {7, 0}}) {
        Record(GRENADE_LAUNCHER).Quantity = held;
        EXPECT_EQ(Drones().PickDroneModuleLoot(), std::pair(Drones().GetDroneModuleReward(GRENADE_LAUNCHER), looted));
    }

    Shortcuts::LevelManager().SetCurrentLevelIndex(3);
    EXPECT_THAT(LootedTypes(), testing::ElementsAre(GRENADE_LAUNCHER, TESLA));
    Record(GRENADE_LAUNCHER).Level = 3;
    EXPECT_THAT(LootedTypes(), testing::ElementsAre(TESLA));
}

TEST_F(DroneManagerTest, ThereIsOneDroneOnceItIsUnlockedAndItComesBackAtFullSize) {
    Drones().SpawnDrone();
    EXPECT_FALSE(Shortcuts::Get<Drone>());
    Drones().UnlockDrone();
    Drones().UnlockDrone();
    Drones().SpawnDrone();
    RunFrames(2);
    ASSERT_EQ(Scenes::FindAll<Drone>().size(), 1u);
    const Object& drone = Shortcuts::Get<Drone>()->Owner();
    const Vec3 size = drone.LocalScale();

    Drones().UnspawnDrone();
    RunSeconds(0.2);
    Drones().SpawnDrone();
    RunSeconds(0.5);
    EXPECT_TRUE(drone.IsActive());
    EXPECT_EQ(drone.LocalScale(), size);

    Drones().UnspawnDrone();
    RunSeconds(0.5);
    EXPECT_FALSE(drone.IsActive());
}

TEST_F(DroneManagerTest, TheShippedModulesAreInOrderOnSaleAndLootedFromWorldThree) {
    UseShippedTuning(Options());
    RestartGame();
    Boot();
    std::set<EDroneModuleType> onSale;
    for (const char* world : {"two", "three"}) {
        std::set<EDroneModuleRarity> rarities;
        std::set<std::string> currencies;
        for (const DroneModuleSellableInfo& offer : Assets::Load<WorldDefinition>(world)->DroneModuleSellables) {
            EXPECT_GT(offer.Price, 0);
            EXPECT_GT(offer.Quantity, 0);
            onSale.insert(offer.ModuleType);
            rarities.insert(Drones().GetDroneModuleRarity(offer.ModuleType));
            currencies.insert(offer.Currency == Shortcuts::MainCurrency() ? "coins" : "gems");
        }
        EXPECT_EQ(rarities.size(), 3u) << world;
        EXPECT_EQ(currencies.size(), 2u) << world;
    }
    EXPECT_THAT(onSale, testing::ElementsAreArray(kTypes));

    for (const EDroneModuleType type : kTypes) {
        EXPECT_EQ(Drones().GetDroneModuleTemplate(type)->DroneModuleType(), type);
        EXPECT_EQ(Drones().GetDroneModuleReward(type)->ModuleType(), type);
        EXPECT_LT(Drones().GetDroneModuleUpgradeCost(type, 0), Drones().GetDroneModuleUpgradeCost(type, 1));
        EXPECT_LT(Drones().GetDroneModuleUpgradeCost(type, 1), Drones().GetDroneModuleUpgradeCost(type, 2));
    }

    Shortcuts::LevelManager().SetCurrentLevelIndex(19);
    EXPECT_THAT(LootedTypes(), testing::IsEmpty());
    Shortcuts::LevelManager().SetCurrentLevelIndex(20);
    EXPECT_THAT(LootedTypes(), testing::Not(testing::IsEmpty()));
}

} // namespace
