#include "world/level/zombie_game_level.h"

#include "core/shortcuts.h"
#include "engine/assets/annotations.h"
#include "engine/assets/fields.h"
#include "world/level/level_logic.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_ASSET(ZombieGameLevel);

void ZombieSpawnInfo::Validate(const std::vector<ZombieSpawnInfo>& infos, float spawnTime) {
    if (std::ssize(infos) > EnumCount<EZombieType>())
        throw std::invalid_argument("ZombieSpawnInfos has more entries than there are zombie types");
    for (const ZombieSpawnInfo& info : infos) {
        if (info.Amount < 0 || info.Amount > ZombieLevel::kMaxZombies)
            throw std::invalid_argument("an Amount is out of range");
    }
    if (spawnTime <= 0)
        throw std::invalid_argument("ZombieSpawnTime must be positive");
}

void ZombieSpawnInfo::Describe(Fields& fields) {
    fields.Optional("Amount", Amount);
    fields.Optional("SpawnProbability", SpawnProbability);
}

void ZombieLevel::Describe(Fields& fields) {
    BaseLevel::Describe(fields);
    fields.Optional("LevelDifficultyFactor", LevelDifficultyFactor);
    fields.Optional("ZombieSpeedFactor", ZombieSpeedFactor);
    fields.Optional("ZombieHealthFactor", ZombieHealthFactor);
    fields.Annotate(MinMaxAttribute(0.01f, 100));
}

float ZombieLevel::GetCompletionPercent() const {
    if (InfiniteMode::IsRunning())
        return Shortcuts::Get<InfiniteModeWaveLogic>()->GetCompletionPercent();
    const LevelLogic& logic = *Shortcuts::Get<LevelLogic>();
    return CompletionAfter(logic.KilledZombies, logic.TotalZombies);
}

float ZombieLevel::CompletionAfter(int killed, int total) const {
    return total > 0 ? Math::Clamp01(static_cast<float>(killed) / static_cast<float>(total)) : 0;
}

void ZombieGameLevel::Describe(Fields& fields) {
    ZombieLevel::Describe(fields);
    fields.Optional("ZombieSpawnInfos", ZombieSpawnInfos);
    fields.Required("ZombieSpawnTime", ZombieSpawnTime);
    fields.Optional("IsProcedural", IsProcedural);
    fields.Optional("Points", Points);
    fields.Optional("ZombiesWeights", ZombiesWeights);
}

void ZombieGameLevel::OnLoaded() {
    ZombieSpawnInfo::Validate(ZombieSpawnInfos, ZombieSpawnTime);
}
