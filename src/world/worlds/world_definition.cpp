#include "world/worlds/world_definition.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "world/worlds/world_theme.h"

REGISTER_ASSET(WorldDefinition);
REGISTER_SETTINGS(WorldList, "worlds");

void WorldDefinition::Describe(Fields& fields) {
    fields.Required("WorldTemplate", WorldTemplate);
    fields.Required("WorldTheme", WorldTheme);
    fields.Optional("MaxBarricadeLevel", MaxBarricadeLevel);
    fields.Optional("MaxDamageLevel", MaxDamageLevel);
    fields.Optional("MaxFireRateLevel", MaxFireRateLevel);
    fields.Optional("MaxHealthLevel", MaxHealthLevel);
    fields.Optional("MaxSpeedLevel", MaxSpeedLevel);
    fields.Optional("MaxTrapLevel", MaxTrapLevel);
    fields.Optional("MaxNPCShooterLevel", MaxNPCShooterLevel);
    fields.Optional("CoinMultiplier", CoinMultiplier);
    fields.Optional("UpgradePriceMultiplier", UpgradePriceMultiplier);
    fields.Optional("ZombieHealthFormula", ZombieHealthFormula);
    fields.Optional("MaxZombieSpeed", MaxZombieSpeed);
    fields.Optional("ZombieDamageFactor", ZombieDamageFactor);
    fields.Optional("Icon", Icon);
    fields.Optional("DroneModuleSellables", DroneModuleSellables);
}

void WorldDefinition::CacheWorldIndex() {
    const WorldDefinitionDictionary& worlds = Shortcuts::Get<WorldList>()->WorldDefinitions;
    const auto own = std::ranges::find_if(worlds, [this](const auto& entry) { return entry.second.Get() == this; });
    WorldIndex = own == worlds.end() ? -1 : static_cast<int>(std::distance(worlds.begin(), own));
}

void WorldList::Describe(Fields& fields) {
    fields.Required("WorldDefinitions", WorldDefinitions);
}

void WorldList::OnLoaded() {
    if (!WorldDefinitions.contains(0))
        throw std::invalid_argument("the first world begins at level index 0");
    SettingsAssetSingleton::OnLoaded();
}

Ref<WorldDefinition> WorldList::WorldOfLevel(int levelIndex) const {
    return std::prev(WorldDefinitions.upper_bound(std::max(levelIndex, 0)))->second;
}
