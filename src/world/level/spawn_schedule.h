#pragma once

#include "core/save/game_enums.h"
#include "core/util/weighted_pool.h"
#include "engine/base/event.h"

#include <deque>

class ZombieGameLevelPolytry;
class ZombieSpawner;

/// Decides when and where each zombie of a level's plan comes out. It lasts for one attempt, revive included.
class SpawnSchedule {
public:
    using Spawners = std::vector<Ref<ZombieSpawner>>;

    /// Raised with the spawner, the type and the wave's number, from 1. The spawner is empty when none can take it.
    Event<const Ref<ZombieSpawner>&, EZombieType, int> OnZombieDue;
    /// With its number, for every wave after the first.
    Event<int> OnWaveStarted;

    virtual ~SpawnSchedule() = default;
    virtual void Advance(float seconds) = 0;
    virtual void RemoveSpawner(const Ref<ZombieSpawner>& /*spawner*/) {}

protected:
    float m_spawnZombieInterval = 0;
    float m_spawnTimer = 0;
};

/// Releases a list evenly and in random order, most of it at one favourite spawner.
class FixedListSchedule : public SpawnSchedule {
public:
    FixedListSchedule(std::vector<EZombieType> zombies, float seconds, Spawners spawners);

    void Advance(float seconds) override;
    void RemoveSpawner(const Ref<ZombieSpawner>& spawner) override;

private:
    struct Quota {
        Ref<ZombieSpawner> spawner;
        int zombies = 0;
    };

    void WeighSpawners(Spawners& spawners);
    void DealQuotas(const Spawners& spawners);
    Quota* FindQuota(const Ref<ZombieSpawner>& spawner);
    void Retire(Ref<ZombieSpawner> spawner);
    void SpawnZombie();

    std::vector<EZombieType> m_zombiesToSpawn;
    WeightedPool<Ref<ZombieSpawner>> m_weightedSpawners;
    std::vector<Quota> m_zombiesPerSpawner;
};

/// Releases waves in order at the gates that they name. A pause starts with a wave's last release, not its last death.
class WaveSchedule : public SpawnSchedule {
public:
    /// One queue for each of the level's waves. `spawners` is read at each release, and outlives the schedule.
    WaveSchedule(const ZombieGameLevelPolytry& level, const std::vector<std::vector<EZombieType>>& queues,
                 const Spawners& spawners);

    void Advance(float seconds) override;

private:
    struct Wave {
        int number = 0;
        std::deque<EZombieType> zombies;
        std::string gates;
        float interval = 0;
        float pause = 0;
    };

    void BeginWave(std::size_t index);
    Ref<ZombieSpawner> NextSpawner(const std::string& gates);
    void SpawnZombiePolytry();

    const Spawners& m_activeSpawners;
    std::vector<Wave> m_zombieWaves; ///< Without the empty ones.
    std::size_t m_waveIndex = 0;
    std::size_t m_currentGateIndex = 0;
    bool m_isWaitingForWaveDelay = false;
    float m_waveDelayTimer = 0;
};
