#include "world/level/zombie_game_level_polytry.h"

#include "combat/zombies/zombie_types.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "remote_config/tuning/game_parameter_ab_applier.h"
#include "world/level/level_logic.h"

#include <numeric>

REGISTER_ASSET(ZombieGameLevelPolytry);

namespace {

/// Digits with an optional sign, whether or not they fit an integer.
bool IsWholeNumber(std::string_view token) {
    if (token.starts_with('-') || token.starts_with('+'))
        token.remove_prefix(1);
    return !token.empty() && token.find_first_not_of("0123456789") == std::string_view::npos;
}

bool HasZombies(const ZombieWave& wave) {
    return std::ranges::any_of(wave.ZombieSpawnInfos, [](const ZombieSpawnInfo& info) { return info.Amount > 0; });
}

[[noreturn]] void Reject(std::string_view token) {
    throw std::invalid_argument(fmt::format("\"{}\" does not belong in a wave string", token));
}

} // namespace

void ZombieGameLevelPolytry::Describe(Fields& fields) {
    ZombieLevel::Describe(fields);
    fields.Required("zombieWaveDefaultValue", zombieWaveDefaultValue);
}

void ZombieGameLevelPolytry::ParseZombieWaves() {
    const auto& remote = GameParameterABApplier::ZombieWaves();
    if (const auto found = remote.find(Shortcuts::LevelManager().CurrentLevelIndex()); found != remote.end()) {
        try {
            ClearWaves();
            ParseWaveString(found->second);
            // Only a kill ends a level, so one without zombies could be neither won nor lost.
            if (std::ranges::any_of(m_zombieWaves, HasZombies))
                return;
        } catch (const std::invalid_argument&) {
            // The level's own string is the remedy.
        }
    }
    ClearWaves();
    ParseWaveString(zombieWaveDefaultValue);
    Log::Info("Poly_Try value not fetched");
}

void ZombieGameLevelPolytry::ClearWaves() {
    totalWavesInLevel = 0;
    zombiesInWaves.clear();
    m_zombieWaves.clear();
    m_waveGates.clear();
    m_waveDelay.clear();
    m_waveSpawningWindow.clear();
}

void ZombieGameLevelPolytry::ParseWaveString(std::string_view waveString) {
    const std::vector<std::string> tokens = Strings::Split(waveString, '_');
    InitializeWave();
    for (const std::string& token : tokens) {
        if (const std::optional<int> pause = Strings::ParseInt(token)) {
            m_waveDelay.push_back(*pause);
        } else if (IsWholeNumber(token)) {
            Reject(token);
        } else if (Strings::Contains(token, "sw")) {
            if (const std::optional<int> window = Strings::ParseInt(token.substr(0, token.find('-'))))
                m_waveSpawningWindow.push_back(*window);
        } else if (token == Strings::ToUpper(token)) {
            m_waveGates.push_back(token);
            if (&token != &tokens.back())
                InitializeWave();
        } else {
            AddZombies(token);
        }
    }
}

void ZombieGameLevelPolytry::InitializeWave() {
    m_zombieWaves.emplace_back().ZombieSpawnInfos.resize(ZombieTypeInfo::All().size());
    zombiesInWaves.push_back(0);
    ++totalWavesInLevel;
}

void ZombieGameLevelPolytry::AddZombies(std::string_view token) {
    const std::vector<std::string> parts = Strings::Split(token, ':');
    const std::optional<int> count = Strings::ParseInt(parts[0]);
    const int room = kMaxZombies - std::accumulate(zombiesInWaves.begin(), zombiesInWaves.end(), 0);
    if (parts.size() < 2 || !count || *count < 0 || *count > room)
        Reject(token);
    zombiesInWaves.back() += *count;

    const auto info = std::ranges::find(ZombieTypeInfo::All(), parts[1], &ZombieTypeInfo::waveCode);
    if (info == ZombieTypeInfo::All().end())
        return;
    ZombieWave& wave = m_zombieWaves.back();
    wave.ZombieSpawnInfos[static_cast<std::size_t>(info->type)].Amount += *count;
    if (std::ranges::count(wave.SpawnPriority, info->type) == 0)
        wave.SpawnPriority.push_back(info->type);
}

float ZombieGameLevelPolytry::CompletionAfter(int killed, int total) const {
    // Those are the counts for which the progress bar has markers.
    if (totalWavesInLevel == 2 || totalWavesInLevel == 3)
        return CompletionByWave(killed);
    return ZombieLevel::CompletionAfter(killed, total);
}

float ZombieGameLevelPolytry::GetCompletionPercentBasedOnWave() const {
    return CompletionByWave(Shortcuts::Get<LevelLogic>()->KilledZombies);
}

float ZombieGameLevelPolytry::CompletionByWave(int killed) const {
    const auto waves = static_cast<float>(totalWavesInLevel);
    for (int wave = 0; wave < totalWavesInLevel; ++wave) {
        const int size = zombiesInWaves[wave];
        if (killed < size)
            return static_cast<float>(wave) / waves + static_cast<float>(killed) / static_cast<float>(size) / waves;
        killed -= size;
    }
    return 1;
}
