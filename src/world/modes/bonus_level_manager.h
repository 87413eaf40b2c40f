#pragma once

#include "core/save/game_enums.h"
#include "core/util/weighted_pool.h"
#include "economy/rewards/owed_prizes.h"
#include "engine/audio/sound_name.h"
#include "engine/scene/component.h"
#include "ui_framework/transitions/screen_transition_handler.h"

#include <map>

class BonusLevel;
class ZombieLevel;
class ZombieSpawner;

inline namespace QuillLib {
class CameraShakeProfile;
class UIView;
} // namespace QuillLib

/// Runs the bonus arena: an island far from the base, where zombies keep coming, ever stronger, until the player
/// falls. That fall wins the level. What the gold and gem zombies dropped is counted here and paid by the recap.
class BonusLevelManager : public Component {
public:
    /// A wave is a SOFT phase, from a few spawners, and then a HARD one from all of them.
    enum class BonusLevelPhaseState { SOFT, HARD };

    Event<const Ref<BonusLevel>&> OnBonusLevelLoaded;
    Event<> OnBonusLevelExit;
    // Each with the new total.
    Event<int> OnEarnedCoinsChanged;
    Event<int> OnEarnedGemsChanged;
    Event<int> OnKillCountChanged;
    Event<int> OnWaveCountChanged;

    /// From `LoadBonusLevel` until `ReturnToWorld`.
    bool IsInBonusLevel() const { return m_isInBonusLevel; }
    int EarnedCoins() const { return m_earnedCoins; }
    int EarnedGems() const { return m_earnedGems; }
    int KillCount() const { return m_killCount; }
    /// The running wave, from 1.
    int WaveCount() const { return m_waveCount; }

    /// Before the player's fall the visit does not count yet, and is offered again.
    Earnings UnclaimedEarnings() const;

    /// False, with nothing done, unless `AwayMode::CanEnter`.
    bool LoadBonusLevel();
    void OnPlayerDeath();
    void ReturnToWorld();

    void AddCoins(int amount) { OnEarnedCoinsChanged(m_earnedCoins += amount); }
    void AddGems(int amount) { OnEarnedGemsChanged(m_earnedGems += amount); }
    void OnZombieKilled();

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    void Arrive();
    void Leave();
    void PrepareLevel();
    void LimitTreasure();
    void SetDifficulty();
    void OnPlayerHurt();
    static void TryPlayInterstatialAd();

    void AdvancePhase();
    void SwitchState();
    void UpdateValidSpawners();
    void AdvanceTreasure(EZombieType type, float& timer, float interval, int limit);
    void LevelUp();
    bool MayAppear(EZombieType type) const;
    EZombieType GetZombieTypeToSpawn() const;
    void SpawnZombie() { SpawnZombie(GetZombieTypeToSpawn()); }
    void SpawnZombie(EZombieType type);
    float GetSpawnInterval() const;
    float GetCurrentPhaseDuration() const;

    Ref<BonusLevel> m_bonusLevelTemplate;
    Ref<BonusLevel> m_bonusLevelInstance;
    Ref<UIView> m_bonusLevelRecap;
    ScreenTransitionDefinition m_enterBonusWorldTransition;
    ScreenTransitionDefinition m_exitBonusWorldTransition;
    ScreenTransitionDefinition m_onDeathTransition;

    // Times are scaled seconds.
    int m_softPhaseSpawnerAmount = 1;
    float m_softPhaseSpawnInterval = 0; ///< Either interval at 0 stops the arena's clock in its phase.
    float m_hardPhaseSpawnInterval = 0;
    float m_softPhaseDuration = 0;
    float m_hardPhaseDuration = 0;
    float m_goldZombieSpawnInterval = 0;
    float m_gemZombieSpawnInterval = 0;
    float m_zombieLevelUpInterval = 0;
    float m_timeZombieSpeedStartsIncreasing = 0;
    float m_zombieSpeedFactorPercentageIncrease = 1; ///< A factor, applied at each level.
    float m_timeSpawnIntervalStartsIncreasing = 0;
    float m_spawnIntervalFactorPercentageIncrease = 1; ///< Likewise.
    float m_maxSimultaneousZombieAmount = 0;
    Ref<CameraShakeProfile> m_endLevelCameraShakeProfile;
    SoundName m_endLevelSound;
    WeightedPool<EZombieType> ZombiesWeights;
    std::vector<float> m_zombiesApparitionTime; ///< Both indexed by `EZombieType`.
    std::vector<int> m_zombiesWorldIndexAppartition;

    float m_waveTimer = 0; ///< Since the arrival.
    float m_phaseTimer = 0;
    // These four run on from one visit to the next.
    float m_spawnTimer = 0;
    float m_goldSpawnTimer = 0;
    float m_gemSpawnTimer = 0;
    float m_zombieLevelUpTimer = 0;

    bool m_canSpawnZombies = false;
    float m_currentSoftPhaseSpawnInterval = 0;
    float m_currentHardPhaseSpawnInterval = 0;
    BonusLevelPhaseState m_phaseState = BonusLevelPhaseState::SOFT;
    std::vector<Ref<ZombieSpawner>> m_validSpawners;
    int m_maxGoldZombies = 0;
    int m_maxGemZombies = 0;
    std::map<EZombieType, int> m_spawnedZombies;
    int m_livingZombies = 0;

    float m_currentZombieLevel = 0;
    float m_currentZombieSpeedFactor = 1;
    Ref<ZombieLevel> m_currentLevel; ///< The level that the arena stands in for.

    bool m_isInBonusLevel = false;
    bool m_tankOffered = false;
    int m_earnedCoins = 0;
    int m_earnedGems = 0;
    int m_killCount = 0;
    int m_waveCount = 0;
};
