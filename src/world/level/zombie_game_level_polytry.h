#pragma once

#include "world/level/zombie_game_level.h"

/// One wave of a wave string.
struct ZombieWave {
    std::vector<ZombieSpawnInfo> ZombieSpawnInfos; ///< Indexed by `EZombieType`.
    std::vector<EZombieType> SpawnPriority;        ///< In the order in which the string first names them.
};

/// A level whose zombies come in waves, written as a wave string such as "10:fst_30:nor_B_6_20:nor_1:fat_A": counts
/// of zombies, the gates that close a wave, the pause after it. The remote string for the level's index wins over the
/// asset's own. See `docs/world.md`.
class ZombieGameLevelPolytry : public ZombieLevel {
public:
    std::string zombieWaveDefaultValue;

    // Rebuilt at each load. Entry k of each list belongs to wave k; gates, pauses and windows may run short.
    std::vector<ZombieWave> m_zombieWaves;
    std::vector<std::string> m_waveGates;  ///< One letter for each gate.
    std::vector<int> m_waveDelay;          ///< Seconds after the wave's last release.
    std::vector<int> m_waveSpawningWindow; ///< Seconds over which the wave is released.
    int totalWavesInLevel = 0;
    std::vector<int> zombiesInWaves;

    void ParseZombieWaves() override;
    /// Appends to the lists. Throws `std::invalid_argument` for a string that cannot be played.
    void ParseWaveString(std::string_view waveString);
    void InitializeWave();
    /// Each wave fills an equal share, whatever its size.
    float GetCompletionPercentBasedOnWave() const;

private:
    void Describe(Fields& fields) override;
    float CompletionAfter(int killed, int total) const override;
    float CompletionByWave(int killed) const;
    void ClearWaves();
    void AddZombies(std::string_view token);
};
