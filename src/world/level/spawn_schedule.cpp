/*
 * Decides when each planned zombie is due and at which spawner, and announces it through an event
 * instead of spawning it. One schedule draws at random from a single list and shares the zombies
 * out among weighted spawners by quota. The other empties its waves in order, follows each wave's
 * gate letters and pauses between waves. Both add up the time passed to them and release one
 * zombie per interval, so a long step can release several.
 */
#include "world/level/spawn_schedule.h"

#include "core/util/collection_helper.h"
#include "world/level/zombie_game_level_polytry.h"
#include "world/level/zombie_spawner.h"

namespace {

constexpr int kSmallestQuota = 5; ///< Fewer are not worth a trip to that gate.
constexpr int kFavouriteWeightPerSpawner = 3;
constexpr float kDefaultWaveInterval = 0.25f;
// Tested before letters are turned into positions, so Z cannot name a 26th spawner.
constexpr char kAnyGate = 'Z';

template <class T>
T EntryOr(const std::vector<T>& list, std::size_t index, T fallback) {
    return index < list.size() ? list[index] : fallback;
}

} // namespace

FixedListSchedule::FixedListSchedule(std::vector<EZombieType> zombies, float seconds, Spawners spawners)
    : m_zombiesToSpawn(std::move(zombies)) {
    // Twenty zombies over 60 seconds give one every 3 seconds. The floor of 1 avoids dividing by
    // zero for an empty list.
    m_spawnZombieInterval = seconds / static_cast<float>(std::max<std::size_t>(m_zombiesToSpawn.size(), 1));
    // Without spawners there is nothing to draw a quota from. The zombies still come due, with a
    // null spawner.
    if (spawners.empty())
        return;
    WeighSpawners(spawners);
    DealQuotas(spawners);
}

void FixedListSchedule::WeighSpawners(Spawners& spawners) {
    const int count = static_cast<int>(spawners.size());
    if (count <= 2) {
        for (const Ref<ZombieSpawner>& spawner : spawners)
            m_weightedSpawners.Add(spawner, 1);
        return;
    }
    CollectionHelper::Shuffle(spawners);
    // The shuffle makes the favourite random. With six spawners it weighs 18, and the others 1 or
    // 2 each, as the upper bound is exclusive, so it draws at least 18 of 28.
    m_weightedSpawners.Add(spawners.front(), kFavouriteWeightPerSpawner * count);
    const int cap = Math::RoundToInt(count * 0.5);
    for (int i = 1; i < count; ++i)
        m_weightedSpawners.Add(spawners[i], Random::Range(1, cap));
}

void FixedListSchedule::DealQuotas(const Spawners& spawners) {
    for (const Ref<ZombieSpawner>& spawner : spawners)
        m_zombiesPerSpawner.push_back({spawner});
    for (std::size_t i = 0; i < m_zombiesToSpawn.size(); ++i)
        ++FindQuota(m_weightedSpawners.PickRandom())->zombies;

    // Small quotas move on to the next spawner, and from the last to the first. {12, 3, 4} becomes
    // {12, 0, 7}, while {12, 3, 1} ends as {16, 0, 0}.
    const std::size_t count = m_zombiesPerSpawner.size();
    for (std::size_t i = 0; i < count; ++i) {
        if (m_zombiesPerSpawner[i].zombies < kSmallestQuota) {
            // Taken out first, so that a lone spawner gets its own zombies back.
            const int moved = std::exchange(m_zombiesPerSpawner[i].zombies, 0);
            m_zombiesPerSpawner[(i + 1) % count].zombies += moved;
        }
    }
    // Walks the spawners and not the quotas, since retiring erases from the latter.
    for (const Ref<ZombieSpawner>& spawner : spawners) {
        if (FindQuota(spawner)->zombies == 0)
            Retire(spawner);
    }
}

// The pointer is into the vector, so it must not be used after a spawner is retired.
FixedListSchedule::Quota* FixedListSchedule::FindQuota(const Ref<ZombieSpawner>& spawner) {
    const auto found = std::ranges::find(m_zombiesPerSpawner, spawner, &Quota::spawner);
    return found == m_zombiesPerSpawner.end() ? nullptr : &*found;
}

// Takes a copy, so that erasing the entries cannot invalidate the argument. Both containers drop
// the spawner together, which keeps a quota behind every spawner that can be drawn.
void FixedListSchedule::Retire(Ref<ZombieSpawner> spawner) {
    m_weightedSpawners.Remove(spawner);
    std::erase_if(m_zombiesPerSpawner, [&spawner](const Quota& quota) { return quota.spawner == spawner; });
}

void FixedListSchedule::RemoveSpawner(const Ref<ZombieSpawner>& spawner) {
    const Quota* quota = FindQuota(spawner);
    if (!quota)
        return;
    // Read before retiring, which erases the quota.
    const int remaining = quota->zombies;
    Retire(spawner);
    // A last spawner is not made to carry the whole level: what it has no quota for is written off.
    if (m_weightedSpawners.Count() > 1)
        FindQuota(m_weightedSpawners.PickRandom())->zombies += remaining;
}

void FixedListSchedule::Advance(float seconds) {
    m_spawnTimer += seconds;
    // With an interval of 3, a timer at 7 releases two zombies and keeps 1 for the next call.
    while (m_spawnTimer > m_spawnZombieInterval && !m_zombiesToSpawn.empty()) {
        m_spawnTimer -= m_spawnZombieInterval;
        SpawnZombie();
    }
}

void FixedListSchedule::SpawnZombie() {
    // Once all quotas are used up or written off, the zombies left in the list come due with a
    // null spawner.
    const Ref<ZombieSpawner> spawner = m_weightedSpawners.Count() > 0 ? m_weightedSpawners.PickRandom() : nullptr;
    const auto drawn = m_zombiesToSpawn.begin() + Random::Range(0, static_cast<int>(m_zombiesToSpawn.size()));
    const EZombieType type = *drawn;
    m_zombiesToSpawn.erase(drawn);
    // The quota is settled before the event, so its handlers find the schedule up to date.
    if (Quota* quota = FindQuota(spawner); quota && --quota->zombies <= 0)
        Retire(spawner);
    OnZombieDue(spawner, type, 1);
}

WaveSchedule::WaveSchedule(const ZombieGameLevelPolytry& level, const std::vector<std::vector<EZombieType>>& queues,
                           const Spawners& spawners)
    : m_activeSpawners(spawners) {
    for (std::size_t i = 0; i < queues.size(); ++i) {
        // Empty waves are skipped with their pause, but the numbers stay: sizes {5, 0, 7} give
        // waves 1 and 3.
        if (queues[i].empty())
            continue;
        const auto window = static_cast<float>(EntryOr(level.m_waveSpawningWindow, i, 0));
        m_zombieWaves.push_back(
            {.number = static_cast<int>(i) + 1,
             .zombies = {queues[i].begin(), queues[i].end()},
             .gates = EntryOr(level.m_waveGates, i, {}),
             .interval = window > 0 ? window / static_cast<float>(queues[i].size()) : kDefaultWaveInterval,
             .pause = static_cast<float>(EntryOr(level.m_waveDelay, i, 0))});
    }
    if (!m_zombieWaves.empty())
        BeginWave(0);
}

// Each wave starts at its own first gate. The spawn timer is not reset, so time left over counts
// towards the first release.
void WaveSchedule::BeginWave(std::size_t index) {
    m_waveIndex = index;
    m_spawnZombieInterval = m_zombieWaves[index].interval;
    m_currentGateIndex = 0;
    m_isWaitingForWaveDelay = false;
    m_waveDelayTimer = 0;
}

void WaveSchedule::Advance(float seconds) {
    if (m_zombieWaves.empty())
        return;
    if (m_isWaitingForWaveDelay) {
        m_waveDelayTimer += seconds;
        // The pause runs from the wave's last release, not its last death. The call that ends it
        // releases nothing.
        if (m_waveDelayTimer >= m_zombieWaves[m_waveIndex].pause) {
            BeginWave(m_waveIndex + 1);
            OnWaveStarted(m_zombieWaves[m_waveIndex].number);
        }
        return;
    }
    m_spawnTimer += seconds;
    while (m_spawnTimer > m_spawnZombieInterval && !m_zombieWaves[m_waveIndex].zombies.empty()) {
        m_spawnTimer -= m_spawnZombieInterval;
        SpawnZombiePolytry();
    }
}

void WaveSchedule::SpawnZombiePolytry() {
    Wave& wave = m_zombieWaves[m_waveIndex];
    const EZombieType type = wave.zombies.front();
    wave.zombies.pop_front();
    // The last wave has no successor, so no pause follows it.
    m_isWaitingForWaveDelay = wave.zombies.empty() && m_waveIndex + 1 < m_zombieWaves.size();
    OnZombieDue(NextSpawner(wave.gates), type, wave.number);
}

Ref<ZombieSpawner> WaveSchedule::NextSpawner(const std::string& gates) {
    const int count = static_cast<int>(m_activeSpawners.size());
    if (count <= 1)
        return count == 0 ? nullptr : m_activeSpawners.front();

    // The letters repeat within a wave: "AB" gives A, B, A and so on.
    const char gate = gates.empty() ? kAnyGate : gates[m_currentGateIndex++ % gates.size()];
    if (gate == kAnyGate)
        return m_activeSpawners[Random::Range(0, count)];
    // C is position 2. With only two spawners that is out of range, and the first is used.
    const int position = gate - 'A';
    return m_activeSpawners[position >= 0 && position < count ? position : 0];
}
