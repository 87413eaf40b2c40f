/*
 * Works out module levels, upgrade costs, loot and the drone's unlocking from the save records and
 * the game parameters. New parts go through IncreaseModuleQuantity, which compares the total with
 * the cumulated cost and raises the level, and the level event then lets others react. Loot is
 * drawn in two steps: first a rarity by weight, then one of its lootable modules with equal
 * chances. The authored lists are indexed by enumerator, so OnLoaded checks their sizes before
 * they are used.
 */
#include "world/drones/drone_manager.h"

#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/render/material.h"
#include "services/analytics/analytic_manager.h"
#include "world/drones/drone.h"
#include "world/drones/drone_module_base.h"
#include "world/drones/drone_module_reward.h"

REGISTER_COMPONENT(DroneManager, -100);

namespace {

using Parameters = GameParameterList;
using IntParameter = GameParameter<int> Parameters::*;

// Holds pointers to members rather than values, so each lookup reads what the parameter list
// contains at that moment.
struct RarityParameters {
    GameParameter<std::vector<int>> Parameters::* upgradeCost;
    IntParameter lootMin;
    IntParameter lootMax;
    IntParameter lootWeight;
};

// Pastes the rarity into the member names, so the parameters of a further rarity must follow the
// same naming pattern.
#define RARITY(Name)                                                                                                   \
    RarityParameters {                                                                                                 \
        &Parameters::Drone##Name##ModuleUpgradeCost, &Parameters::Drone##Name##ModuleLootMin,                          \
            &Parameters::Drone##Name##ModuleLootMax, &Parameters::Drone##Name##ModuleLootWeight                        \
    }
// The order must match EDroneModuleRarity, because the enumerator's value is the index: COMMON 0,
// RARE 1, LEGENDARY 2.
constexpr std::array kRarities{RARITY(Common), RARITY(Rare), RARITY(Legendary)};
#undef RARITY

/// By module type. Levels count from 1 here.
constexpr std::array<IntParameter, 6> kFirstLootLevels{
    &Parameters::DroneRifleFirstLootLevel,    &Parameters::DroneGrenadeLauncherFirstLootLevel,
    &Parameters::DroneFreezerFirstLootLevel,  &Parameters::DroneShieldFirstLootLevel,
    &Parameters::DroneLasergunFirstLootLevel, &Parameters::DroneTeslaFirstLootLevel};

// The cost at index i pays for the step from level i to i + 1, so the last index is one below the
// top level.
constexpr int kLastCostIndex = DroneManager::MAX_DRONE_MODULE_LEVEL - 1;
constexpr int kCostWhenNoneIsSet = 1;

/// `name` is what the error calls an enumerator that the list has no entry for.
template <class List, class Enum>
const auto& At(const List& list, Enum value, const char* name) {
    // A negative value becomes a huge index in this cast, so the single comparison below catches
    // both ends.
    const auto index = static_cast<std::size_t>(value);
    if (index >= list.size())
        throw std::out_of_range(name);
    return list[index];
}

template <class T>
const T& ValueOf(GameParameter<T> Parameters::* parameter) {
    return (Shortcuts::GameParameters().*parameter).Value();
}

void TrackAtCurrentLevel(const std::string& eventName) {
    Shortcuts::Get<AnalyticManager>()->TrackDesignEvent(
        eventName, static_cast<float>(Shortcuts::LevelManager().CurrentLevelIndex()));
}

} // namespace

void DroneManager::Describe(Fields& fields) {
    fields.Required("DroneTemplate", DroneTemplate);
    fields.Required("DroneModules", DroneModules);
    fields.Required("DroneModuleRarity", DroneModuleRarity);
    fields.Required("DroneModuleRewards", DroneModuleRewards);
    fields.Required("DroneRarityMaterials", DroneRarityMaterials);
    fields.Required("InventoryDroneModuleOrder", InventoryDroneModuleOrder);
}

void DroneManager::OnLoaded() {
    const std::size_t types = kFirstLootLevels.size();
    // A short list would otherwise fail only when its missing entry is first asked for.
    if (DroneModules.size() != types || DroneModuleRarity.size() != types || DroneModuleRewards.size() != types ||
        DroneRarityMaterials.size() != kRarities.size())
        throw std::invalid_argument("expected one entry for each module type, and one material for each rarity");
}

void DroneManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    for (int index = 0; index < std::ssize(DroneModules); ++index) {
        // Looking a record up creates it.
        if (const auto type = static_cast<EDroneModuleType>(index); CanDroneModuleUpgrade(type))
            IncreaseModuleLevel(type, 1);
    }

    // The drone comes with its rifle.
    DroneModuleData& rifle = ModuleData(EDroneModuleType::RIFLE);
    rifle.Seen = true;
    // Keeps a larger saved quantity and lifts only a lower one to 1.
    rifle.Quantity = std::max(rifle.Quantity, 1);

    if (Shortcuts::SaveData().DroneData.IsUnlocked)
        Instantiate(DroneTemplate);
}

DroneModuleData& DroneManager::ModuleData(EDroneModuleType moduleType) {
    return Shortcuts::SaveData().DroneModulesData[moduleType];
}

bool DroneManager::HasUnseenModule() {
    // Lookups leave records for modules without parts, so being unseen is not enough; the player
    // must own some.
    return std::ranges::any_of(Shortcuts::SaveData().DroneModulesData,
                               [](const auto& entry) { return entry.second.Quantity > 0 && !entry.second.Seen; });
}

void DroneManager::UnlockDrone() {
    if (std::exchange(Shortcuts::SaveData().DroneData.IsUnlocked, true))
        return;
    // Listeners run with the unlocked flag already set but before this call has created the drone.
    OnDroneUnlocked();
    Instantiate(DroneTemplate);
}

void DroneManager::SpawnDrone() {
    if (!Shortcuts::SaveData().DroneData.IsUnlocked)
        return;
    if (const Ref<Drone> drone = Shortcuts::Get<Drone>())
        drone->Spawn();
    else
        Instantiate(DroneTemplate);
}

void DroneManager::UnspawnDrone() {
    if (const Ref<Drone> drone = Shortcuts::Get<Drone>(); drone && Shortcuts::SaveData().DroneData.IsUnlocked)
        drone->Despawn();
}

void DroneManager::EquipModule(EDroneModuleType moduleType) {
    // The exchange runs before the event is raised, so listeners already find the new module in
    // the save.
    OnEquippedModuleChanged(std::exchange(Shortcuts::SaveData().DroneData.EquippedModule, moduleType), moduleType);
}

void DroneManager::IncreaseModuleQuantity(EDroneModuleType moduleType, int quantity) {
    DroneModuleData& record = ModuleData(moduleType);
    // This has to look at the quantity before it is increased, so that only the first part counts
    // as an unlock.
    if (quantity > 0 && record.Quantity == 0)
        TrackAtCurrentLevel(fmt::format("DroneModule:Unlock:{0}", EnumName(moduleType)));
    record.Quantity += quantity;
    // Listeners are told before the level is checked, so they may see a quantity that covers the
    // next level beside the old level.
    OnModuleQuantityChange(moduleType, record.Quantity);
    if (CanDroneModuleUpgrade(moduleType))
        IncreaseModuleLevel(moduleType, 1);
}

bool DroneManager::CanDroneModuleUpgrade(EDroneModuleType moduleType) const {
    // The top level is tested first. There the cumulated cost stops growing, so the quantity would
    // still suffice and the level would climb past the maximum.
    return !IsDroneModuleMaxLevel(moduleType) &&
           ModuleData(moduleType).Quantity >= GetDroneModuleUpgradeCumulatedCost(moduleType);
}

void DroneManager::IncreaseModuleLevel(EDroneModuleType moduleType, int levels) {
    const int level = ModuleData(moduleType).Level += levels;
    OnModuleLevelChange(moduleType, level);
    TrackAtCurrentLevel(fmt::format("DroneModule:Upgrade:{0}:{1}", EnumName(moduleType), level));
}

Ref<DroneModuleBase> DroneManager::GetDroneModuleTemplate(EDroneModuleType moduleType) const {
    return At(DroneModules, moduleType, "moduleType");
}

Ref<DroneModuleReward> DroneManager::GetDroneModuleReward(EDroneModuleType moduleType) const {
    return At(DroneModuleRewards, moduleType, "moduleType");
}

EDroneModuleRarity DroneManager::GetDroneModuleRarity(EDroneModuleType moduleType) const {
    return At(DroneModuleRarity, moduleType, "moduleType");
}

int DroneManager::GetDroneModuleUpgradeCost(EDroneModuleType moduleType, int level) const {
    const std::vector<int>& costs = ValueOf(At(kRarities, GetDroneModuleRarity(moduleType), "").upgradeCost);
    // The list can be set remotely. A short one repeats its last cost.
    if (costs.empty())
        return kCostWhenNoneIsSet;
    // With costs 2, 4, 8 and a higher maximum level, level 7 is clamped to index 2 and costs 8. A
    // negative level takes the first cost.
    return costs[std::clamp(level, 0, std::min(kLastCostIndex, static_cast<int>(costs.size()) - 1))];
}

int DroneManager::GetDroneModuleUpgradeCost(EDroneModuleType moduleType) const {
    return GetDroneModuleUpgradeCost(moduleType, ModuleData(moduleType).Level);
}

int DroneManager::GetDroneModuleUpgradeCumulatedCost(EDroneModuleType moduleType, int level) const {
    // The sum is a double because large costs could overflow an int while they are added.
    double total = 0;
    // The given level's own step is included: costs 2, 4, 8 give 2 for level 0, 6 for level 1 and
    // 14 for level 2. Level -1 gives 0.
    for (int step = 0; step <= std::min(level, kLastCostIndex); ++step)
        total += GetDroneModuleUpgradeCost(moduleType, step);
    return Math::TruncateToInt(total);
}

int DroneManager::GetDroneModuleUpgradeCumulatedCost(EDroneModuleType moduleType) const {
    return GetDroneModuleUpgradeCumulatedCost(moduleType, ModuleData(moduleType).Level);
}

int DroneManager::GetDroneModuleQuantityRelativeToLevel(EDroneModuleType moduleType) const {
    const DroneModuleData& record = ModuleData(moduleType);
    // Takes off what the levels reached so far have cost. With costs 2, 4, 8, level 1 and 5 parts,
    // this is 5 - 2 = 3. At level 0 nothing is taken off.
    return record.Quantity - GetDroneModuleUpgradeCumulatedCost(moduleType, record.Level - 1);
}

float DroneManager::GetDroneModuleProgress(EDroneModuleType moduleType) const {
    const int cost = GetDroneModuleUpgradeCost(moduleType);
    // A cost can be set to 0, which would otherwise be a division by zero below.
    if (IsDroneModuleMaxLevel(moduleType) || cost <= 0)
        return 1;
    // In the example above, 3 parts of 4 give 0.75. The clamp is needed when a paid level still
    // waits, which gives more than 1, or when costs were raised after levelling, which can give
    // less than 0.
    return Math::Clamp01(static_cast<float>(GetDroneModuleQuantityRelativeToLevel(moduleType)) /
                         static_cast<float>(cost));
}

bool DroneManager::IsDroneModuleMaxLevel(EDroneModuleType moduleType) const {
    return ModuleData(moduleType).Level >= MAX_DRONE_MODULE_LEVEL;
}

std::pair<Ref<DroneModuleReward>, int> DroneManager::PickDroneModuleLoot() {
    m_rarityWeightedPool.Clear();
    for (int index = 0; index < std::ssize(kRarities); ++index) {
        // A rarity with nothing to loot stays out of the pool, so its weight cannot win the draw
        // and leave the player empty-handed.
        if (const auto rarity = static_cast<EDroneModuleRarity>(index); !GetLootableModulePerRarity(rarity).empty())
            m_rarityWeightedPool.Add(rarity, GetRarityLootWeight(rarity));
    }
    if (m_rarityWeightedPool.Count() == 0)
        return {};

    const std::vector<EDroneModuleType> lootable = GetLootableModulePerRarity(m_rarityWeightedPool.PickRandom());
    // A pool without any weight answers COMMON, whether or not that is in it.
    if (lootable.empty())
        return {};
    // Range excludes its upper end, so the size itself is never drawn as an index.
    const EDroneModuleType type = lootable[Random::Range(0, static_cast<int>(lootable.size()))];
    return {GetDroneModuleReward(type), GetDroneModuleLootNumber(type)};
}

std::vector<EDroneModuleType> DroneManager::GetLootableModulePerRarity(EDroneModuleRarity rarity) const {
    std::vector<EDroneModuleType> lootable;
    for (int index = 0; index < std::ssize(DroneModuleRarity); ++index) {
        const auto type = static_cast<EDroneModuleType>(index);
        if (GetDroneModuleRarity(type) == rarity && !IsDroneModuleMaxLevel(type) && CanDroneModuleBeLooted(type))
            lootable.push_back(type);
    }
    return lootable;
}

int DroneManager::GetRarityLootWeight(EDroneModuleRarity rarity) {
    return ValueOf(At(kRarities, rarity, "rarity").lootWeight);
}

bool DroneManager::CanDroneModuleBeLooted(EDroneModuleType moduleType) {
    // The level index counts from 0 and the parameter from 1: index 4 is level 5, where a module
    // with first loot level 5 becomes available.
    return Shortcuts::LevelManager().CurrentLevelIndex() + 1 >= ValueOf(At(kFirstLootLevels, moduleType, "moduleType"));
}

int DroneManager::GetDroneModuleLootNumber(EDroneModuleType moduleType) const {
    const RarityParameters& rarity = At(kRarities, GetDroneModuleRarity(moduleType), "rarity");
    // Adding 1 lets the maximum itself be drawn: 2 to 4 calls Range(2, 5). The cap at INT_MAX - 1
    // keeps that addition from overflowing.
    const int drawn = Random::Range(ValueOf(rarity.lootMin), std::min(ValueOf(rarity.lootMax), INT_MAX - 1) + 1);
    // The cumulated cost at the top level is the sum of all steps. If that is 14 and the player
    // has 12, a draw of 4 is cut to 2.
    const int missing =
        GetDroneModuleUpgradeCumulatedCost(moduleType, MAX_DRONE_MODULE_LEVEL) - ModuleData(moduleType).Quantity;
    // A module whose paid levels still wait can hold more parts than the total, which makes the
    // missing number negative.
    return std::max(std::min(missing, drawn), 0);
}
