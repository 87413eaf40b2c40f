#pragma once

#include "core/save/save_records.h"
#include "core/settings_asset.h"
#include "engine/assets/lazy_template.h"
#include "engine/canvas/sprite.h"

class WorldLevel;
class WorldTheme;

/// One world of the campaign, as a file in `assets/worlds/`: its base, its colours, its caps and its economy.
class WorldDefinition : public Asset {
public:
    static constexpr std::string_view kFolder = "worlds";

    LazyTemplate<WorldLevel> WorldTemplate;
    Ref<::WorldTheme> WorldTheme;
    // The highest level of each upgrade that can be bought here.
    int MaxBarricadeLevel = 0;
    int MaxDamageLevel = 0;
    int MaxFireRateLevel = 0;
    int MaxHealthLevel = 0;
    int MaxSpeedLevel = 0;
    int MaxTrapLevel = 0;
    int MaxNPCShooterLevel = 0;
    float CoinMultiplier = 1;
    float UpgradePriceMultiplier = 1;
    std::string ZombieHealthFormula = "[zombie_level] * 3 + 1"; ///< Unless a remote one is set for this world.
    float MaxZombieSpeed = 4.5f;
    float ZombieDamageFactor = 1;
    Sprite Icon;
    std::vector<DroneModuleSellableInfo> DroneModuleSellables;

    int WorldIndex = 0; ///< Its place in the `WorldList`.
    void CacheWorldIndex();

private:
    void Describe(Fields& fields) override;
};

/// By the level index at which each begins.
using WorldDefinitionDictionary = std::map<int, Ref<WorldDefinition>>;

/// The worlds of the campaign.
class WorldList : public SettingsAssetSingleton<WorldList> {
public:
    WorldDefinitionDictionary WorldDefinitions;

    Ref<WorldDefinition> WorldOfLevel(int levelIndex) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};
