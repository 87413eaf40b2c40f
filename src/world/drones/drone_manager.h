#pragma once

#include "core/save/game_enums.h"
#include "core/save/save_records.h"
#include "core/util/weighted_pool.h"
#include "engine/scene/component.h"

class Drone;
class DroneModuleBase;
class DroneModuleReward;
class Material;

enum class EDroneModuleRarity { COMMON, RARE, LEGENDARY };

/// Keeps the player's companion drone and its modules. Parts of a module are collected and never spent: its level is
/// how many of the cumulated costs they have passed. One to a game scene.
class DroneManager : public Component {
public:
    static constexpr int MAX_DRONE_MODULE_LEVEL = DroneModuleData::MAX_DRONE_MODULE_LEVEL;

    Ref<Drone> DroneTemplate;
    // These three are indexed by `EDroneModuleType`.
    std::vector<Ref<DroneModuleBase>> DroneModules;
    std::vector<EDroneModuleRarity> DroneModuleRarity;
    std::vector<Ref<DroneModuleReward>> DroneModuleRewards;
    std::vector<Ref<Material>> DroneRarityMaterials; ///< By `EDroneModuleRarity`.
    std::vector<EDroneModuleType> InventoryDroneModuleOrder;

    /// With the old module and the new one, which may be the same.
    Event<EDroneModuleType, EDroneModuleType> OnEquippedModuleChanged;
    // These two are raised with the new value.
    Event<EDroneModuleType, int> OnModuleQuantityChange;
    Event<EDroneModuleType, int> OnModuleLevelChange;
    Event<> OnDroneUnlocked;

    /// The module's record in the save.
    static DroneModuleData& ModuleData(EDroneModuleType moduleType);
    /// Whether the player owns a module that he has not looked at in the inventory.
    static bool HasUnseenModule();

    void UnlockDrone();
    /// These two do nothing while the drone is locked.
    void SpawnDrone();
    void UnspawnDrone();
    void EquipModule(EDroneModuleType moduleType);
    /// Gains one level at most. A further one that is paid for waits for the next call, or the next start.
    void IncreaseModuleQuantity(EDroneModuleType moduleType, int quantity);
    /// A module and a number of its parts, or nothing and 0 when no module can be looted.
    std::pair<Ref<DroneModuleReward>, int> PickDroneModuleLoot();

    Ref<DroneModuleBase> GetDroneModuleTemplate(EDroneModuleType moduleType) const;
    Ref<DroneModuleReward> GetDroneModuleReward(EDroneModuleType moduleType) const;
    EDroneModuleRarity GetDroneModuleRarity(EDroneModuleType moduleType) const;

    /// The parts that lead from that level, or the saved one, to the next.
    int GetDroneModuleUpgradeCost(EDroneModuleType moduleType, int level) const;
    int GetDroneModuleUpgradeCost(EDroneModuleType moduleType) const;
    /// The quantity at which the level after that one, or after the saved one, is reached.
    int GetDroneModuleUpgradeCumulatedCost(EDroneModuleType moduleType, int level) const;
    int GetDroneModuleUpgradeCumulatedCost(EDroneModuleType moduleType) const;
    /// The parts collected toward the next level.
    int GetDroneModuleQuantityRelativeToLevel(EDroneModuleType moduleType) const;
    /// Those as a share of what it costs; 1 at the top.
    float GetDroneModuleProgress(EDroneModuleType moduleType) const;
    bool IsDroneModuleMaxLevel(EDroneModuleType moduleType) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;

    bool CanDroneModuleUpgrade(EDroneModuleType moduleType) const;
    void IncreaseModuleLevel(EDroneModuleType moduleType, int levels);
    std::vector<EDroneModuleType> GetLootableModulePerRarity(EDroneModuleRarity rarity) const;
    static int GetRarityLootWeight(EDroneModuleRarity rarity);
    static bool CanDroneModuleBeLooted(EDroneModuleType moduleType);
    int GetDroneModuleLootNumber(EDroneModuleType moduleType) const;

    WeightedPool<EDroneModuleRarity> m_rarityWeightedPool;
};
