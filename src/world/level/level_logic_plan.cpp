// The half of `LevelLogic` that turns a level's asset into the zombies of one attempt.

#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "combat/zombies/zombie_types.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "core/util/application_helper.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "services/ads/ad_manager.h"
#include "services/ads/ad_settings.h"
#include "world/level/level_logic.h"
#include "world/level/spawn_schedule.h"
#include "world/level/zombie_game_level_polytry.h"
#include "world/level/zombie_spawner.h"

namespace {

// Compared with the index, which starts at 0, so the eleventh level is the first to be scaled.
constexpr int kLevelsBeforeVideoSegments = 10;

/// How the number of rewarded videos that the player has watched scales the difficulty.
float VideoSegmentFactor() {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const int watched = Shortcuts::Get<AdManager>()->AdSaveData().RewardedAdWatched;
    // Both bounds belong to the middle segment. With 3 and 8, a player with 2 videos is low, 3 to
    // 8 are mid and 9 is high.
    if (watched < parameters.RVClusteringRVTakenMin)
        return parameters.RVClusteringDifficultySegmentLow;
    if (watched > parameters.RVClusteringRVTakenMax)
        return parameters.RVClusteringDifficultySegmentHigh;
    return parameters.RVClusteringDifficultySegmentMid;
}

/// Spends a procedural level's points on zombies, drawn by weight among those that it can still afford.
void TopUp(std::vector<EZombieType>& zombies, const ZombieGameLevel& level) {
    const WeightedPool<EZombieType>& weights = level.ZombiesWeights;
    if (weights.Count() == 0) {
        Log::Error("Level with index {} is procedural but has no zombies weights",
                   Shortcuts::LevelManager().CurrentLevelIndex());
        return;
    }
    WeightedPool<EZombieType> pool;
    // Stays infinite when no type qualifies, so the spending loop below is not entered.
    float cheapest = std::numeric_limits<float>::infinity();
    for (int i = 0; i < weights.Count(); ++i) {
        // The weight is tested first, so a type with no weight is not asked for its points, which
        // could throw.
        const EZombieType type = weights.Data()[i];
        // A type that costs nothing would never use the budget up.
        if (weights.Weights()[i] > 0 && LevelLogic::PointsPerZombie(type) > 0) {
            pool.Add(type, weights.Weights()[i]);
            cheapest = std::min(cheapest, LevelLogic::PointsPerZombie(type));
        }
    }
    float budget = level.Points;
    // Each pass either adds a zombie or drops a type that has become too dear, so the loop ends.
    // With costs 3 and 4 and a budget of 7.5, drawing a 4 leaves 3.5; another 4 is then dropped
    // from the pool, and a 3 leaves 0.5, below the cheapest. The cap also counts the zombies that
    // were in the list before the top-up.
    while (budget >= cheapest && pool.Count() > 0 && std::ssize(zombies) < ZombieLevel::kMaxZombies) {
        const EZombieType type = pool.PickRandom();
        const float points = LevelLogic::PointsPerZombie(type);
        if (budget >= points) {
            zombies.push_back(type);
            budget -= points;
        } else {
            pool.Remove(type);
        }
    }
}

// Swaps one for one, so the length of the list and the order of the others hold. Returns false and
// changes nothing when there is no normal zombie.
bool ReplaceFirstNormal(std::vector<EZombieType>& zombies, EZombieType replacement) {
    const auto normal = std::ranges::find(zombies, EZombieType::NORMAL);
    if (normal == zombies.end())
        return false;
    *normal = replacement;
    return true;
}

} // namespace

float LevelLogic::PointsPerZombie(EZombieType zombieType) {
    // A pointer to a member of the game parameters, null for a type without a price, so the value
    // is read from the current parameters at each call.
    const auto points = ZombieTypeInfo::Of(zombieType).points;
    if (!points)
        throw std::out_of_range("zombieType");
    return Shortcuts::GameParameters().*points;
}

// Multiplies all factors into one difficulty, then derives the zombies' level from it. A factor
// added after that derivation would change the difficulty but not the zombies.
void LevelLogic::SetDifficulty(const ZombieLevel& level) {
    const int index = Shortcuts::LevelManager().CurrentLevelIndex();
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // The formula gets the index from 0, so the first level is evaluated at 0.
    float difficulty =
        FormulaOf(parameters.LevelDifficultyFormula).Set("level", index).EvaluateFloat() * level.LevelDifficultyFactor;
    if (Shortcuts::SaveData().IsSkilledPlayer)
        difficulty *= parameters.ClusteringDifficultyFactor;
    if (index >= kLevelsBeforeVideoSegments)
        difficulty *= VideoSegmentFactor();
    // Keyed by the same index from 0. A level without an entry keeps its difficulty.
    const auto& remoteFactors = GameParameterABApplier::DifficultyFactor();
    if (const auto factor = remoteFactors.find(index); factor != remoteFactors.end())
        difficulty *= factor->second;

    m_levelDifficulty = difficulty;
    m_zombieSpawnLevel = FormulaOf(parameters.ZombieLevelFormula).Set("difficulty", difficulty).EvaluateFloat();
    Shortcuts::Get<CrowdController>()->InitLevel(m_zombieSpawnLevel, level);
}

void LevelLogic::FetchLevelData(const ZombieGameLevel& level) {
    SetDifficulty(level);
    ZombieList zombies;
    for (std::size_t type = 0; type < level.ZombieSpawnInfos.size(); ++type) {
        const ZombieSpawnInfo& info = level.ZombieSpawnInfos[type];
        // One draw decides for the whole amount: a type with amount 5 brings all five or none. The
        // position in the array is the type's enum value.
        if (Random::Value() <= info.SpawnProbability)
            zombies.insert(zombies.end(), info.Amount, static_cast<EZombieType>(type));
    }
    if (level.IsProcedural)
        TopUp(zombies, level);
    // Has to come before the plan begins, because both the coin count and the schedule are made
    // from the list as it stands then.
    AddTreasureZombies({&zombies, 1});

    BeginPlan({&zombies, 1}, std::make_unique<FixedListSchedule>(zombies, level.ZombieSpawnTime, m_activeSpawners));
}

void LevelLogic::FetchPolytryLevelData(const ZombieGameLevelPolytry& level) {
    SetDifficulty(level);
    std::vector<ZombieList> queues;
    // Each wave gets a queue even if it stays empty, so that a queue's position still matches its
    // wave. Zombies are queued in the order of the priority list, and a type that is not in that
    // list is left out.
    for (const ZombieWave& wave : level.m_zombieWaves) {
        ZombieList& queue = queues.emplace_back();
        for (const EZombieType type : wave.SpawnPriority)
            queue.insert(queue.end(), wave.ZombieSpawnInfos[static_cast<std::size_t>(type)].Amount, type);
    }
    // Taken from the asset before the treasure zombies go in. Those replace normal ones, so the
    // counts per wave still hold.
    zombiesInWaves = level.zombiesInWaves;
    AddTreasureZombies(queues);

    BeginPlan(queues, std::make_unique<WaveSchedule>(level, queues, m_activeSpawners));
}

void LevelLogic::AddTreasureZombies(std::span<ZombieList> lists) {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    const DateTime now = DateTime::Now();
    const int levelNumber = Shortcuts::LevelManager().CurrentLevelIndex() + 1;
    const auto drawIsDue = [&](Apparition& apparition, float chance, int firstLevel, float firstCooldown,
                               float cooldown) {
        // The first appearance has its own cooldown, and later ones use the regular one. The level
        // number here counts from 1, unlike the index in the difficulty formula.
        return Random::Value() < chance && levelNumber >= firstLevel &&
               (now - StoredMoment(apparition.last)).TotalSeconds() >
                   (apparition.firstSpawned ? cooldown : firstCooldown);
    };
    const bool goldIsDue = drawIsDue(m_goldZombie, parameters.GoldZombieSpawnChance, parameters.GoldZombieFirstLevel,
                                     parameters.GoldZombieFirstCooldown, parameters.GoldZombieCooldown);
    const bool gemIsDue = drawIsDue(m_gemZombie, parameters.GemZombieSpawnChance, parameters.GemZombieFirstLevel,
                                    parameters.GemZombieFirstCooldown, parameters.GemZombieCooldown);

    // One gold zombie in the level, or else a gem zombie in each wave.
    for (ZombieList& zombies : lists) {
        // A due gold zombie rules out gem zombies for the whole level. If a wave has no normal
        // zombie the next is tried, and if none has one, the cooldown is not restarted.
        if (goldIsDue) {
            if (ReplaceFirstNormal(zombies, EZombieType::GOLD)) {
                // The cooldown restarts when the zombie is planned, not when it is released or
                // killed.
                m_goldZombie = {now, true};
                return;
            }
        } else if (gemIsDue && ReplaceFirstNormal(zombies, EZombieType::GEM)) {
            m_gemZombie = {now, true};
        }
    }
}

// Resets the counters of the attempt, tallies the final lists and puts the new schedule in place
// of the old one. The lists must already hold their treasure zombies, or the coins would be
// counted for the zombies that they replaced.
void LevelLogic::BeginPlan(std::span<const ZombieList> lists, std::unique_ptr<SpawnSchedule> schedule) {
    TotalZombies = SpawnedZombies = KilledZombies = BossInLevel = CoinEarnedThisLevel = 0;
    const float baseCoin = Shortcuts::Get<CrowdController>()->BaseZombieCoin();
    float coins = 0;
    for (const ZombieList& zombies : lists) {
        for (const EZombieType type : zombies) {
            ++TotalZombies;
            BossInLevel += ZombieInfo::IsBossZombieType(type);
            coins += baseCoin * static_cast<float>(ZombieConfiguration().Of(type).coin);
        }
    }
    // Rounded once, after the sum. Three zombies worth 1.2 each make 3.6 and so 4, where rounding
    // each would give 3.
    LastLevelCoinAmount = Math::RoundToInt(coins);

    m_schedule = std::move(schedule);
    // Subscribed after the schedule is built, so the first wave, which begins in its constructor,
    // is not announced through this event.
    m_schedule->OnZombieDue.Add(this, &LevelLogic::ReleaseZombie);
    m_schedule->OnWaveStarted.Add(this, &LevelLogic::ReportWaveStart);
    m_canSpawnZombies = true;
}

void LevelLogic::ReleaseZombie(const Ref<ZombieSpawner>& spawner, EZombieType type, int wave) {
    if (!spawner) {
        Log::Error("Zombie spawn impossible, spawner pool is empty");
        // A zombie without a spawner can never be killed, so it leaves the total. Victory is
        // tested at once because it may have been the last one outstanding.
        --TotalZombies;
        TestForVictory();
        return;
    }
    // Counted before the call, so that code run by the spawner already sees this zombie as
    // released.
    ++SpawnedZombies;
    spawner->SpawnZombie(type, wave);
}

void LevelLogic::UnregisterSpawner(const Ref<ZombieSpawner>& spawner) {
    if (ApplicationHelper::IsQuitting())
        return;
    std::erase(m_activeSpawners, spawner);
    // There is no schedule until the first plan has begun.
    if (m_schedule)
        m_schedule->RemoveSpawner(spawner);
}

Ref<ZombieSpawner> LevelLogic::GetUntrackedSpawner() {
    for (const Ref<ZombieSpawner>& spawner : m_activeSpawners) {
        // Marks the spawner in the same step as it tests it. Those already marked stay so and are
        // passed over.
        if (!std::exchange(spawner->isTracked, true))
            return spawner;
    }
    Log::Error("All spawners are being tracked!");
    return nullptr;
}
