#include "world/modes/infinite_wave.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "world/modes/infinite_mode_wave_logic.h"

REGISTER_ASSET(InfiniteWave);
REGISTER_SETTINGS(InfiniteWaveList, "infinite_waves");

float InfiniteWave::GetCompletionPercent() const {
    return Shortcuts::Get<InfiniteModeWaveLogic>()->GetCompletionPercent();
}

void InfiniteWave::Describe(Fields& fields) {
    fields.Optional("m_levelTag", m_levelTag);
    fields.Optional("LevelDifficultyFactor", LevelDifficultyFactor);
    fields.Optional("ZombieSpeedFactor", ZombieSpeedFactor);
    fields.Required("ZombieSpawnInfos", ZombieSpawnInfos);
    fields.Required("ZombieSpawnTime", ZombieSpawnTime);
}

void InfiniteWave::OnLoaded() {
    ZombieSpawnInfo::Validate(ZombieSpawnInfos, ZombieSpawnTime);
}

void InfiniteWaveList::Describe(Fields& fields) {
    fields.Optional("LoopLevelIndex", LoopLevelIndex);
    fields.Required("Waves", Waves);
    fields.Required("MaxUpgradeLevel", MaxUpgradeLevel);
    fields.Required("BasicUpgrades", BasicUpgrades);
    fields.Required("RVUpgrades", RVUpgrades);
}

void InfiniteWaveList::OnLoaded() {
    if (Waves.empty())
        throw std::invalid_argument("there must be a wave");
    for (const WeightedPool<EUpgradeType>* pool : {&BasicUpgrades, &RVUpgrades}) {
        for (const EUpgradeType type : pool->Data()) {
            if (static_cast<std::size_t>(type) >= MaxUpgradeLevel.size())
                throw std::invalid_argument(fmt::format("MaxUpgradeLevel has no entry for {}", EnumName(type)));
        }
    }
    SettingsAssetSingleton::OnLoaded();
}
