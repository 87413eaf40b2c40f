#include "world/worlds/world_manager.h"

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/weapons/weapon_holder.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "ui_framework/themes/theme_manager.h"
#include "world/drones/drone_manager.h"
#include "world/worlds/world_theme.h"

REGISTER_COMPONENT(WorldManager, -101);

namespace {

constexpr int kFirstWorldWithDrone = 2;

WorldList& Worlds() {
    return *Shortcuts::Get<WorldList>();
}

Ref<WorldDefinition> WorldOfCurrentLevel() {
    return Worlds().WorldOfLevel(Shortcuts::LevelManager().CurrentLevelIndex());
}

std::vector<WeaponType> PedestalWeapons(const WorldLevel& world) {
    std::vector<WeaponType> weapons;
    for (const Ref<WeaponHolder>& pedestal : world.GetComponentsInChildren<WeaponHolder>(Inactive::Include))
        weapons.push_back(pedestal->GetWeaponType());
    return weapons;
}

void DiscoverWeaponsOf(const WorldLevel& world) {
    for (const WeaponType weapon : PedestalWeapons(world))
        Shortcuts::Get<WeaponManager>()->DiscoverWeapon(weapon);
}

/// Spending does not count.
int Gain(float newValue, float oldValue) {
    return std::max(Math::RoundToInt(newValue - oldValue), 0);
}

} // namespace

void WorldManager::Describe(Fields& fields) {
    fields.Optional("m_base2WorldDefControl", m_base2WorldDefControl);
}

void WorldManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    WorldDefinitionDictionary& worlds = Worlds().WorldDefinitions;
    if (m_base2WorldDefControl && worlds.size() > 1)
        std::next(worlds.begin())->second = m_base2WorldDefControl;
    for (const auto& [start, world] : worlds)
        world->CacheWorldIndex();
    m_currentWorldDefinition = WorldOfCurrentLevel();

    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::GAMEOVER, {this, &WorldManager::OnGameOver});
    AddMissingWorldData();
}

void WorldManager::OnStart() {
    // Only now that `GameLogic` has handed a new player the starting money, which was not earned.
    GInventory& inventory = Shortcuts::Inventory();
    inventory.RegisterOnMoneyChange(Shortcuts::MainCurrency(), {this, &WorldManager::OnMoneyChanged});
    inventory.RegisterOnMoneyChange(Shortcuts::HardCurrency(), {this, &WorldManager::OnHCChanged});

    SwitchToNewWorld(WorldOfCurrentLevel());
    RefreshWeaponDiscovery();
}

void WorldManager::AddMissingWorldData() {
    std::vector<WorldData>& records = Shortcuts::SaveData().WorldsData;
    records.resize(std::max(records.size(), Worlds().WorldDefinitions.size()));
}

WorldData& WorldManager::CurrentWorldData() const {
    // Another save slot may have been loaded since.
    AddMissingWorldData();
    return Shortcuts::SaveData().WorldsData.at(GetCurrentWorldIndex());
}

void WorldManager::OnMoneyChanged(const Ref<GCurrency>& /*currency*/, float newValue, float oldValue) {
    CurrentWorldData().MoneyEarned += Gain(newValue, oldValue);
}

void WorldManager::OnHCChanged(const Ref<GCurrency>& /*currency*/, float newValue, float oldValue) {
    CurrentWorldData().GemEarned += Gain(newValue, oldValue);
}

void WorldManager::OnGameOver() {
    ++CurrentWorldData().GameOverCount;
}

int WorldManager::GetWorldStartLevel(const Ref<WorldDefinition>& worldDefinition) const {
    for (const auto& [start, world] : Worlds().WorldDefinitions) {
        if (world == worldDefinition)
            return start;
    }
    return -1;
}

int WorldManager::GetWorldEndLevel(const Ref<WorldDefinition>& worldDefinition) const {
    const WorldDefinitionDictionary& worlds = Worlds().WorldDefinitions;
    const auto next = worlds.upper_bound(GetWorldStartLevel(worldDefinition));
    return (next == worlds.end() ? std::numeric_limits<int>::max() : next->first) - 1;
}

Ref<WorldDefinition> WorldManager::NextWorldDefinition() const {
    const WorldDefinitionDictionary& worlds = Worlds().WorldDefinitions;
    const int next = GetCurrentWorldIndex() + 1;
    return next < std::ssize(worlds) ? std::next(worlds.begin(), next)->second : nullptr;
}

Ref<WorldDefinition> WorldManager::WorldToJoin() const {
    const WorldDefinitionDictionary& worlds = Worlds().WorldDefinitions;
    const auto entry = worlds.find(Shortcuts::LevelManager().CurrentLevelIndex());
    return entry != worlds.end() && entry->second != m_currentWorldDefinition ? entry->second : nullptr;
}

bool WorldManager::IsFlightDue() {
    const auto worlds = Shortcuts::Get<WorldManager>();
    return worlds && worlds->WorldToJoin();
}

void WorldManager::SwitchToNewWorld(Ref<WorldDefinition> newWorld) {
    if (m_currentWorldInstance) {
        DiscoverWeaponsOf(*m_currentWorldInstance);
        m_currentWorldInstance->Owner().Destroy();
    }
    m_currentWorldDefinition = newWorld;
    m_currentWorldInstance = Instantiate(newWorld->WorldTemplate.Load());

    ThemeManager& themes = *Shortcuts::Get<ThemeManager>();
    // The new ground needs painting even when the theme stays.
    if (themes.CurrentTheme() == Ref<BaseTheme>(newWorld->WorldTheme))
        themes.NotifyThemeChange(newWorld->WorldTheme);
    themes.SetNewTheme(newWorld->WorldTheme, false);

    if (newWorld->WorldIndex >= kFirstWorldWithDrone && !Shortcuts::SaveData().DroneData.IsUnlocked)
        Shortcuts::Get<DroneManager>()->UnlockDrone();
    OnLoadNewWorld.Invoke(*m_currentWorldInstance);
}

void WorldManager::RefreshWeaponDiscovery() const {
    for (const auto& [start, world] : Worlds().WorldDefinitions) {
        if (world == m_currentWorldDefinition)
            break;
        DiscoverWeaponsOf(*world->WorldTemplate);
    }
    // What this world's pedestals hold is for the player to find. The last world hides nothing.
    if (!NextWorldDefinition() || Shortcuts::GameParameters().NewWeaponUnlock)
        return;
    for (const WeaponType weapon : PedestalWeapons(*m_currentWorldDefinition->WorldTemplate)) {
        if (weapon != WeaponType::RIFLE && !Shortcuts::SaveData().AllWeaponData[weapon].Unlocked)
            Shortcuts::Get<WeaponManager>()->UnDiscoverWeapon(weapon);
    }
}
