// Feeds libFuzzer's inputs to the readers of text from outside. The first byte of an input picks the reader. A reader
// may refuse the rest with its own kind of error; anything else that goes wrong is a finding.

#include "app/load_phases.h"
#include "core/parameters/game_parameter_command_parser.h"
#include "core/parameters/level_economy_data.h"
#include "core/parameters/parameter_types.h"
#include "core/save/save_manager.h"
#include "core/util/json_utility_arrays.h"
#include "engine/math/formula.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"
#include "remote_config/polytrial/polytrial_response_data.h"
#include "remote_config/polytrial/vireo_config.h"
#include "services/analytics/analytics_database.h"
#include "services/analytics/pipeline/event_record.h"
#include "world/level/spawn_schedule.h"
#include "world/level/zombie_game_level_polytry.h"

namespace {

/// False when `read` throws a `Refusal`.
template <class Refusal>
bool Accepts(const std::function<void()>& read) {
    try {
        read();
        return true;
    } catch (const Refusal&) {
        return false;
    }
}

void ReadSave(std::string_view text) {
    std::shared_ptr<SaveSlotData> slot;
    if (!Accepts<AssetError>([&] { slot = SaveSlotData::FromJson(text); }) || !slot)
        return;
    // The game writes back what it has loaded, so that has to load again.
    const std::string written = slot->ToJson();
    if (SaveSlotData::FromJson(written)->ToJson() != written)
        throw std::logic_error("A save changed on its way through the disk");
}

void ReadSaveFile(std::string_view bytes) {
    const SaveStore store(Shortcuts::Get<SaveSettings>()->StoreSettings());
    Accepts<SaveStoreError>([&] { store.Decode(bytes); });
}

void ReadFormula(std::string_view text) {
    Accepts<FormulaError>([&] { Formula(std::string(text)).Set("level", 7).Set("difficulty", 0.35).EvaluateInt(); });
}

void ReadParameterCommand(std::string_view text) {
    GameParameterCommandParser::ParseCommand(text);
}

void ReadParameterValue(std::string_view text) {
    GameParameterParseResult result;
    ForEachParameterType([&]<class T>(std::type_identity<T>, const std::string& name) {
        GameParameter<T> parameter;
        GameParameterCommandParser::ParseParameter(name, text, parameter, result);
    });
}

void ReadLevelEconomy(std::string_view text) {
    Accepts<AssetError>([&] { JsonUtilityArrays::FromJson<LevelEconomyData>(text); });
}

void ReadServerAnswer(std::string_view text) {
    using namespace DaskoGames::Vireo;
    LiveOpsConfigResponse response;
    if (!Accepts<Dasko::Sdk::JsonException>([&] { response = LiveOpsConfigResponse::Parse(text); }) ||
        !response.Configuration)
        return;
    PolytrialResponseData data;
    if (!Accepts<std::invalid_argument>(
            [&] { data = PolytrialResponseData::FromLiveOpsConfiguration(*response.Configuration); }))
        return;
    // An answer that was taken is cached, and the next start has to read the same from there.
    const std::string cached = data.ToJson();
    if (PolytrialResponseData::Parse(cached).value().ToJson() != cached)
        throw std::logic_error("An answer changed on its way through the cache");
    Config::DvrDatabase.Update(data.Config.value_or(JsonMap()));
    Config::Reset();
}

void ReadCachedAnswer(std::string_view text) {
    Accepts<Dasko::Sdk::JsonException>([&] { DaskoGames::Vireo::PolytrialResponseData::Parse(text); });
}

void ReadWaveString(std::string_view text) {
    ZombieGameLevelPolytry level;
    if (!Accepts<std::invalid_argument>([&] { level.ParseWaveString(text); }))
        return;
    // A string that was taken has to come to an end, however its pauses and windows are written.
    const std::vector queues(level.m_zombieWaves.size(), std::vector(2, EZombieType::NORMAL));
    const SpawnSchedule::Spawners spawners(2);
    WaveSchedule schedule(level, queues, spawners);
    std::size_t released = 0;
    schedule.OnZombieDue.Add([&released] { ++released; });
    for (std::size_t step = 0; step < 2 * queues.size(); ++step)
        schedule.Advance(1e10f);
    if (released != 2 * queues.size())
        throw std::logic_error("A wave string stalled its level");
}

void ReadStoredEvent(std::string_view line) {
    using Serializer = Dasko::Sdk::DaskoAnalyticsJsonSerializer;
    const auto record = Serializer::Deserialize(line);
    if (!record)
        return;
    // A record that was taken is sent, and stored again when that fails.
    Serializer::SerializeForSend(record->ToDictionary()).value();
    const std::string stored = Serializer::SerializeForStorage(*record).value();
    if (Serializer::SerializeForStorage(Serializer::Deserialize(stored).value()) != stored)
        throw std::logic_error("An event changed on its way through the disk");
}

void ReadAnalyticsDatabase(std::string_view text) {
    Dasko::Sdk::AnalyticsData data;
    if (Accepts<Dasko::Sdk::JsonException>([&] { data.Populate(text); }))
        Dasko::Sdk::AnalyticsData().Populate(data.ToJson());
}

struct Target {
    char selector;
    void (*read)(std::string_view text);
};

constexpr Target kTargets[] = {
    {'S', ReadSave},           {'B', ReadSaveFile},     {'F', ReadFormula},           {'C', ReadParameterCommand},
    {'V', ReadParameterValue}, {'E', ReadLevelEconomy}, {'A', ReadServerAnswer},      {'R', ReadCachedAnswer},
    {'W', ReadWaveString},     {'L', ReadStoredEvent},  {'D', ReadAnalyticsDatabase},
};

} // namespace

extern "C" int LLVMFuzzerInitialize(int* /*argc*/, char*** /*argv*/) {
    static std::optional<Engine> engine;
    engine.emplace(EngineOptions{
        .assetFolders = {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets"},
        .virtualStart = DateTime::FromParts(2026, 3, 2, 9),
    });
    Scenes::SetActive(Scenes::CreateEmpty("Fuzz"));
    RunLoadPhasesBeforeFirstScene();
    // Registered last, so that the engine goes before the statics that start-up made.
    std::atexit([] { engine.reset(); });
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::string_view input(reinterpret_cast<const char*>(data), size);
    for (const Target& target : kTargets) {
        if (input.starts_with(target.selector)) {
            target.read(input.substr(1));
            return 0;
        }
    }
    return -1; // Keeps it out of the corpus.
}
