#pragma once

#include "core/levels/base_level.h"
#include "core/save/game_enums.h"
#include "core/util/weighted_pool.h"

/// How many zombies of one type a level or a wave holds.
struct ZombieSpawnInfo {
    int Amount = 0;
    float SpawnProbability = 0; ///< That the whole amount comes; fixed-list levels only.

    /// Throws `std::invalid_argument` for a list that cannot be released over that many seconds.
    static void Validate(const std::vector<ZombieSpawnInfo>& infos, float spawnTime);
    void Describe(Fields& fields);
};

/// What both kinds of zombie level have.
class ZombieLevel : public BaseLevel {
public:
    /// No level may plan more zombies than this.
    static constexpr int kMaxZombies = 100'000;

    float LevelDifficultyFactor = 1;
    float ZombieSpeedFactor = 1;
    float ZombieHealthFactor = 1; ///< For `ZombieHealthFactorFormula`.

    float GetCompletionPercent() const override;

protected:
    void Describe(Fields& fields) override;
    virtual float CompletionAfter(int killed, int total) const;
};

/// A level with a fixed list of zombies, released evenly and in random order, and optionally topped up from a budget.
class ZombieGameLevel : public ZombieLevel {
public:
    std::vector<ZombieSpawnInfo> ZombieSpawnInfos; ///< Indexed by `EZombieType`.
    float ZombieSpawnTime = 0;                     ///< Seconds over which the whole level is released.
    bool IsProcedural = false;
    float Points = 0;
    WeightedPool<EZombieType> ZombiesWeights;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};
