#pragma once

#include "core/save/game_enums.h"
#include "core/settings_asset.h"
#include "core/util/weighted_pool.h"
#include "world/level/zombie_game_level.h"

/// One wave of infinite mode, as a file in `assets/waves/`.
class InfiniteWave : public Asset {
public:
    static constexpr std::string_view kFolder = "waves";

    float LevelDifficultyFactor = 1;
    float ZombieSpeedFactor = 1;
    std::vector<ZombieSpawnInfo> ZombieSpawnInfos; ///< Indexed by `EZombieType`.
    float ZombieSpawnTime = 0;                     ///< Seconds over which the whole wave is released.

    const std::string& LevelTag() const { return m_levelTag; }
    /// Of the wave that is running.
    float GetCompletionPercent() const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;

    std::string m_levelTag;
};

/// The waves of infinite mode, and the upgrades that are offered between them.
class InfiniteWaveList : public SettingsAssetSingleton<InfiniteWaveList> {
public:
    int LoopLevelIndex = 0; ///< After the last wave the list repeats from here.
    std::vector<Ref<InfiniteWave>> Waves;
    std::vector<int> MaxUpgradeLevel; ///< Indexed by `EUpgradeType`. What no run offers needs no entry.
    WeightedPool<EUpgradeType> BasicUpgrades;
    WeightedPool<EUpgradeType> RVUpgrades;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};
