#pragma once

#include "core/fwd.h"
#include "core/parameters/level_economy_data.h"
#include "economy/rewards/owed_prizes.h"
#include "engine/base/date_time.h"
#include "engine/scene/component.h"
#include "ui_framework/views/ui_view_name.h"
#include "world/level/zombie_configuration.h"

class SpawnSchedule;
class ZombieGameLevel;
class ZombieGameLevelPolytry;
class ZombieInfo;
class ZombieLevel;
class ZombieSpawner;

/// Runs a level from its start to victory or defeat: plans its zombies, has them released, counts the kills, and pays
/// when the lobby is entered again. The bonus arena and infinite mode ("alternate modes") do all of that themselves.
class LevelLogic : public Component {
public:
    /// With the wave's number, from 1, when its last zombie dies.
    static inline Event<int> OnWaveEnded;

    LevelLogic();
    ~LevelLogic() override;

    int TotalZombies = 0;
    int SpawnedZombies = 0;
    int KilledZombies = 0;
    int LastLevelCoinAmount = 0; ///< What the planned zombies are worth.
    int CoinEarnedThisLevel = 0;
    int BossKilledThisLevelAttempt = 0;
    int BossInLevel = 0;

    /// From the game parameter of the same name.
    static const ::ZombieConfiguration& ZombieConfiguration();
    float LevelDifficulty() const { return m_levelDifficulty; }
    bool HasZombiesLeftToSpawn() const { return SpawnedZombies < TotalZombies; }
    bool IsLevelPolytry() const { return m_isLevelPolytry; }
    bool CanRevive() const { return !m_revivedThisLevel; }

    bool IsInAlternateMode() const;
    /// Whether what was last played was the arena or an infinite run. It holds through the lobby that follows.
    bool WasAlternateRun() const { return m_isAlternateRun; }
    bool IsCurrentLevelBonus() const;
    bool IsLevelBonus(int levelIndex) const;
    /// Turned off when the player plays the regular level in place of the arena.
    void ForceSetLevelBonus(bool isLevelBonus) { m_isLevelBonus = isLevelBonus; }

    /// For every killed zombie but the scenery's, in every mode.
    void OnZombieKilled(const ZombieInfo& zombieInfo);

    const std::optional<LevelEconomyData>& CurrentLevelEconomyData() const { return m_currentLevelEconomyData; }
    bool UsingCustomEconomyData() const { return m_usingCustomEconomyData; }
    int GetCurrentLevelCoinsEarned(bool levelWon) const;
    int GetCurrentLevelGemsEarned(bool levelWon) const;
    /// Whether the lobby, entered at the level index as it now stands, pays the level's gems.
    static bool PaysLevelGems();
    /// Whichever kind is due, from the level on at which each begins.
    static void PlayInterstitialAfterLevel();

    /// The order of registration gives the gate letters: the first spawner is A.
    void RegisterSpawner(const Ref<ZombieSpawner>& spawner) { m_activeSpawners.push_back(spawner); }
    void UnregisterSpawner(const Ref<ZombieSpawner>& spawner);
    const std::vector<Ref<ZombieSpawner>>& ActiveSpawners() const { return m_activeSpawners; }
    /// Hands out each spawner once. Logs an error when none is left.
    Ref<ZombieSpawner> GetUntrackedSpawner();

    /// Throws `std::out_of_range` for a type that a procedural level may not buy.
    static float PointsPerZombie(EZombieType zombieType);

private:
    /// A rare zombie that now and then takes a normal one's place.
    struct Apparition {
        DateTime last;
        bool firstSpawned = false;
    };
    using ZombieList = std::vector<EZombieType>;

    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    // The flow of a level, in level_logic.cpp.
    void OnLevelStart(EGameState newState, EGameState oldState);
    void OnLevelEnd(EGameState newState, EGameState oldState);
    void OnLobby(EGameState newState, EGameState oldState);
    void StartAttempt();
    void ReportWaveStart(int wave) const;
    void CountWaveKill(int wave);
    void TestForVictory();
    void EnterVictory();
    void OnBeforeSave() const;
    /// What the next start pays if the game ends now.
    Earnings UnpaidEarnings() const;
    Earnings AttemptEarnings(bool levelWon) const;
    void LevelEndReward(EGameState oldState);
    static const std::vector<LevelEconomyData>& ParseEconomyData();
    void GetCurrentLevelEconomyData();

    // The ads that it brings, in level_logic_ads.cpp.
    static void TryPlayInterstitial();
    /// The time between two grows with the player's progress.
    static void SetupIsTimer();

    // The plan, in level_logic_plan.cpp.
    void FetchLevelData(const ZombieGameLevel& level);
    void FetchPolytryLevelData(const ZombieGameLevelPolytry& level);
    void SetDifficulty(const ZombieLevel& level);
    void AddTreasureZombies(std::span<ZombieList> lists);
    void BeginPlan(std::span<const ZombieList> lists, std::unique_ptr<SpawnSchedule> schedule);
    void ReleaseZombie(const Ref<ZombieSpawner>& spawner, EZombieType type, int wave);

    UIViewName m_victoryScreen;

    bool m_isAttemptPaid = true;
    bool m_revivedThisLevel = false;
    bool m_shallEnterVictory = false;
    bool m_isLevelBonus = false;
    bool m_isLevelPolytry = false;
    bool m_isAlternateRun = false; ///< As it was when INGAME was last entered.
    DateTime m_enterLobbyTime;

    std::optional<LevelEconomyData> m_currentLevelEconomyData;
    bool m_usingCustomEconomyData = false;

    float m_levelDifficulty = 0;
    float m_zombieSpawnLevel = 0;

    std::vector<Ref<ZombieSpawner>> m_activeSpawners;
    std::unique_ptr<SpawnSchedule> m_schedule;
    bool m_canSpawnZombies = false;
    std::vector<int> zombiesInWaves; ///< Not yet killed.
    Apparition m_goldZombie;
    Apparition m_gemZombie;
};
