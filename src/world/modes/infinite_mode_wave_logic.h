#pragma once

#include "core/save/game_enums.h"
#include "engine/math/formula.h"
#include "engine/scene/component.h"
#include "world/modes/infinite_mode.h"

class InfiniteWave;
class InfiniteWaveList;
class InfiniteWorld;
class ZombieInfo;

/// Runs the waves of infinite mode, and counts what the run has earned. Nothing reaches the wallet before the recap.
class InfiniteModeWaveLogic : public Component {
public:
    static constexpr std::string_view kUpgradeView = "InfiniteUpgradeScreen";

    /// A box round the player, on whose edges the zombies appear.
    struct Bounds {
        Vec3 centre{0};
        Vec3 extents{0}; ///< Half its size.

        void Describe(Fields& fields);
    };

    /// With the wave's index.
    Event<int> OnWaveStart;
    // Each with the new total.
    Event<int> OnEarnedWeaponTokensChanged;
    Event<int> OnEarnedGemsChanged;
    Event<int> OnEarnedCoinsChanged;
    Event<int> OnKillCountChanged;

    // Of the running wave.
    int TotalZombies = 0;
    int KilledZombies = 0;
    int SpawnedZombies = 0;
    // Of the run.
    int KillCount = 0;
    int EarnedWeaponTokens = 0;
    int EarnedGems = 0;
    int EarnedCoins = 0;

    const Bounds& SpawnBounds() const { return m_spawnBounds; }
    /// Of the running wave, and so the number of those completed.
    int WaveIndex() const { return m_waveIndex; }
    const Ref<InfiniteWave>& CurrentWave() const { return m_currentWave; }
    bool HasZombiesLeftToSpawn() const { return SpawnedZombies < TotalZombies; }
    bool IsBossWave() const;
    float GetCompletionPercent() const;
    /// What the last zombie of a boss wave drops.
    int GetGemsForWave();
    /// From the end of a wave until the player has chosen.
    bool IsUpgradeDue() const { return m_isUpgradeDue; }

    void Setup(const Ref<InfiniteWorld>& world, bool isDifficultMode);
    void StartCurrentWave();
    void StopSpawn() { m_canSpawnZombies = false; }
    /// Also ends the wait for an upgrade.
    void ResumeSpawn();
    void OnZombieKilled(const ZombieInfo& zombie);
    void CollectRewards() const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;
    void OnPhysicsStep() override;

    int GetWaveIndexToLoad() const;
    void SetDifficulty();
    void DrawZombies();
    void SpawnZombie();
    Vec3 GetZombieSpawnPosition() const;
    void CompleteWave();
    Routine OfferUpgrade();
    void UpdateRewardsEarned();
    void AddGems(int amount);
    void AddCoins(int amount);
    void ScheduleNextPickup();

    Ref<InfiniteWaveList> m_infiniteWaveList;
    Bounds m_spawnBounds;
    float m_zombieSpeedFactorPercentageIncrease = 0; ///< Added to the speed factor at each wave.

    Ref<InfiniteWorld> m_infiniteWorld;
    InfiniteModeConfiguration m_currentModeConfiguration;
    Formula m_levelDifficultyFormula;
    Formula m_zombieLevelFormula;
    Formula m_gemsPerWaveFormula;
    Formula m_coinsPerWaveFormula;

    int m_waveIndex = 0;
    Ref<InfiniteWave> m_currentWave;
    std::vector<EZombieType> m_zombiesToSpawn;
    float m_spawnTimer = 0;
    float m_spawnZombieInterval = 0;
    bool m_canSpawnZombies = false;
    float m_currentSpeedFactor = 1;
    float m_timeUntilNextPickupDrop = 0; ///< A moment of scaled time.
    bool m_isUpgradeDue = false;
    RoutineHandle m_upgradeOffer;
};
