// Feeds libFuzzer's inputs to the readers of text from outside. The first byte of an input picks the reader. A reader
// may refuse the rest with its own kind of error; anything else that goes wrong is a finding.

#include "app/load_phases.h"
#include "configuration_readers.h"
#include "core/parameters/game_parameter_command_parser.h"
#include "core/parameters/game_parameter_list.h"
#include "core/parameters/level_economy_data.h"
#include "core/parameters/parameter_types.h"
#include "core/save/game_save_data.h"
#include "core/save/save_manager.h"
#include "core/util/json_utility_arrays.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "economy/rewards/reward_base.h"
#include "engine/math/formula.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"
#include "remote_config/polytrial/polytrial_response_data.h"
#include "remote_config/polytrial/vireo_config.h"
#include "services/analytics/analytics_database.h"
#include "services/analytics/pipeline/event_storage.h"
#include "services/analytics/stored_numbers.h"
#include "services/live_ops/live_ops_events_sdk.h"
#include "services/live_ops/user_wise_manager.h"
#include "services/mediation/analytics/analytics_helper.h"
#include "world/level/spawn_schedule.h"
#include "world/level/zombie_game_level_polytry.h"

#include <fstream>

namespace {

/// False when `read` throws a `Refusal`.
template <class Refusal>
bool Accepts(const std::function<void()>& read) {
    // Only a Refusal is caught. An exception of another type passes through to libFuzzer, which
    // reports it as a crash.
    try {
        read();
        return true;
    } catch (const Refusal&) {
        return false;
    }
}

// Turns an empty result into a failure at points where the data has already been accepted once, so
// that a refusal there counts as a finding.
template <class T>
T Required(const std::optional<T>& result) {
    if (!result)
        throw std::logic_error("What the game had accepted was refused later");
    return *result;
}

void ReadSave(std::string_view text) {
    std::shared_ptr<SaveSlotData> slot;
    // There are two ways to be refused: an AssetError, or a null slot. Both end the check quietly.
    if (!Accepts<AssetError>([&] { slot = SaveSlotData::FromJson(text); }) || !slot)
        return;
    // The game writes back what it has loaded, so that has to load again.
    const std::string written = slot->ToJson();
    // The comparison starts from the written form and not from the input, which may be spaced or
    // ordered differently and still be valid. The second load is outside Accepts, so an AssetError
    // from it is a finding.
    if (SaveSlotData::FromJson(written)->ToJson() != written)
        throw std::logic_error("A save changed on its way through the disk");
}

void ReadSaveFile(std::string_view bytes) {
    const SaveStore store(Shortcuts::Get<SaveSettings>()->StoreSettings());
    Accepts<SaveStoreError>([&] { store.Decode(bytes); });
}

void ReadFormula(std::string_view text) {
    // Gives values to the two names a formula may use here. Parsing and evaluation sit in the same
    // call, so a FormulaError from either is a refusal.
    Accepts<FormulaError>([&] { Formula(std::string(text)).Set("level", 7).Set("difficulty", 0.35).EvaluateInt(); });
}

void ReadParameterCommand(std::string_view text) {
    // There is no Accepts around this, so the parser has to take any text without throwing.
    GameParameterCommandParser::ParseCommand(text);
}

void ReadParameterValue(std::string_view text) {
    GameParameterParseResult result;
    // The same text is tried as a value of each parameter type in turn, each time on a fresh
    // parameter, so one type's result does not colour the next.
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
    // Both a JsonException and an answer without a configuration stop here, as there is then
    // nothing to convert.
    if (!Accepts<Dasko::Sdk::JsonException>([&] { response = LiveOpsConfigResponse::Parse(text); }) ||
        !response.Configuration)
        return;
    PolytrialResponseData data;
    if (!Accepts<std::invalid_argument>(
            [&] { data = PolytrialResponseData::FromLiveOpsConfiguration(*response.Configuration); }))
        return;
    // An answer that was taken is cached, and the next start has to read the same from there.
    const std::string cached = data.ToJson();
    // Parse gives an optional. Required makes an empty one a finding, since this text was written
    // by ToJson a moment ago.
    if (Required(PolytrialResponseData::Parse(cached)).ToJson() != cached)
        throw std::logic_error("An answer changed on its way through the cache");
    // An answer without a config updates the database with an empty map, so that path is run too.
    // Reset then clears the state before the next input.
    Config::DvrDatabase.Update(data.Config.value_or(JsonMap()));
    Config::Reset();
}

void ReadCachedAnswer(std::string_view text) {
    Accepts<Dasko::Sdk::JsonException>([&] { DaskoGames::Vireo::PolytrialResponseData::Parse(text); });
}

void ReadWaveString(std::string_view text) {
    // The parser fills this level in place, and the schedule below is built from the waves it
    // found.
    ZombieGameLevelPolytry level;
    if (!Accepts<std::invalid_argument>([&] { level.ParseWaveString(text); }))
        return;
    // A string that was taken has to come to an end, however its pauses and windows are written.
    const std::vector queues(level.m_zombieWaves.size(), std::vector(2, EZombieType::NORMAL));
    const SpawnSchedule::Spawners spawners(2);
    WaveSchedule schedule(level, queues, spawners);
    std::size_t released = 0;
    schedule.OnZombieDue.Add([&released] { ++released; });
    // Each step is long enough to outlast ordinary pauses, and there is one step for each zombie.
    // Three waves queue six zombies, get six steps, and must have released exactly six at the end.
    for (std::size_t step = 0; step < 2 * queues.size(); ++step)
        schedule.Advance(1e10f);
    if (released != 2 * queues.size())
        throw std::logic_error("A wave string stalled its level");
}

void ReadStoredEvent(std::string_view line) {
    using Serializer = Dasko::Sdk::DaskoAnalyticsJsonSerializer;
    // Deserialize reports a refused line by an empty result, so no exception is expected from it.
    const auto record = Serializer::Deserialize(line);
    if (!record)
        return;
    // A record that was taken is sent, and stored again when that fails.
    Required(Serializer::SerializeForSend(record->ToDictionary()));
    const std::string stored = Required(Serializer::SerializeForStorage(*record));
    // Stored, read and stored again, the record has to give the same text. As with a save, the
    // input itself is not compared.
    if (Serializer::SerializeForStorage(Required(Serializer::Deserialize(stored))) != stored)
        throw std::logic_error("An event changed on its way through the disk");
}

void ReadEventFile(std::string_view bytes) {
    using namespace Dasko::Sdk;
    constexpr std::size_t kRecordsToAFile = 4;
    const std::filesystem::path folder = Files::DataFolder() / "fuzzed_events";
    // Files left by the previous input would be read along with this one, so the folder starts
    // empty.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    // The stream is a temporary and closes at the end of this statement, so the bytes are in the
    // file before EventStorage is made.
    std::ofstream(folder / "events_1.json", std::ios::binary) << bytes;

    const auto storage = std::make_shared<EventStorage>(IFileSystem::Default(), folder, kRecordsToAFile);
    // Runs one reading pass that accepts at most the given number of records. With 1, the first
    // event sees 1 > 0 and is taken, and the second sees 0 > 0 and is declined. The inner lambda
    // holds the count by reference, which works because this function waits for the pass to
    // finish.
    const auto consume = [&storage](int most) {
        const Task<> pass = std::make_shared<EventStorageFileReader>(IFileSystem::Default(), storage)
                                ->ConsumeEvents([&most](const RuntimeAnalyticsEvent&) {
                                    const TaskSource<bool> taken;
                                    taken.SetResult(most-- > 0);
                                    return taken.GetTask();
                                });
        // The pass goes on only as the engine runs frames, so waiting without them would not end.
        while (!pass.IsDone())
            Engine::Get().Frame();
        pass.Result();
    };
    // The collector takes one record and goes away, so the rest is written back. Later it takes all.
    consume(1);
    consume(std::numeric_limits<int>::max());
    if (!storage->IsEmpty())
        throw std::logic_error("An event file would be read for ever");
}

/// Each value is also taken for every kind of text that is kept there.
void ReadPreferences(std::string_view bytes) {
    std::ofstream(Files::DataFolder() / "preferences.json", std::ios::binary) << bytes;
    // Makes Preferences read the file just written in place of the values it holds in memory.
    Preferences::Reload();
    // Only these three keys are asked for, so an input has to use them for its values to be
    // reached.
    for (const char* key : {"a", "b", "c"}) {
        Preferences::GetFloat(key);
        DateTime::Parse(Preferences::GetString(key));
        Dasko::Sdk::DecimalText(Strings::ParseDouble(Preferences::GetString(key)).value_or(0));
        Dasko::Sdk::StoredSeconds(key);
        Dasko::Sdk::MediationMax::AnalyticsDataStore().Read(key);
        Dasko::Sdk::IncrementStored(key);
    }
    // IncrementStored has written to the keys, so everything is cleared before the next input.
    Preferences::RemoveAll();
}

/// The event's name, a space, and its payload.
void ReadLiveOpsEvent(std::string_view text) {
    // Without a space find gives npos, and substr would throw for it as a start. The limit turns
    // "sale" into that name with an empty payload.
    const std::size_t space = std::min(text.find(' '), text.size());
    LiveOpsEventsSdk::Get().OnEventActive(
        {.Name = std::string(text.substr(0, space)), .Payload = {std::string(text.substr(space))}});

    // Takes the popup rewards out and leaves an empty list, so that they are not counted again for
    // a later event.
    auto rewards = std::exchange(Shortcuts::Get<AdaptiveRVManager>()->PopupRewards, {});
    if (auto& offer = Shortcuts::SaveData().IAPUserWiseData) {
        // A timed offer waits in the save.
        SaveSlotData::FromJson(SaveManager::Instance().SaveSlotData()->ToJson());
        // The offer is removed from the save as its rewards are copied. The temporary that
        // exchange returns keeps it alive until the copy is made.
        rewards = std::exchange(offer, nullptr)->rewards;
    }
    for (const std::shared_ptr<RewardBase>& reward : rewards) {
        reward->GetAmount({});
        reward->DisplayName({});
    }
}

void ReadAnalyticsDatabase(std::string_view text) {
    Dasko::Sdk::AnalyticsData data;
    // Only the first Populate may refuse. The second reads what ToJson wrote, and an exception
    // there is a finding.
    if (Accepts<Dasko::Sdk::JsonException>([&] { data.Populate(text); }))
        Dasko::Sdk::AnalyticsData().Populate(data.ToJson());
}

struct Target {
    char selector;
    void (*read)(std::string_view text);
};

// The first row whose letter matches wins, so each letter has to be unique. Changing one would
// send the inputs already collected for it to another reader, or to none.
constexpr Target kTargets[] = {
    {'S', ReadSave},           {'B', ReadSaveFile},     {'F', ReadFormula},           {'C', ReadParameterCommand},
    {'V', ReadParameterValue}, {'E', ReadLevelEconomy}, {'A', ReadServerAnswer},      {'R', ReadCachedAnswer},
    {'W', ReadWaveString},     {'L', ReadStoredEvent},  {'D', ReadAnalyticsDatabase}, {'N', ReadEventFile},
    {'P', ReadPreferences},    {'O', ReadLiveOpsEvent}, {'G', ReadConfiguration},
};

} // namespace

extern "C" int LLVMFuzzerInitialize(int* /*argc*/, char*** /*argv*/) {
    // One engine serves all inputs, since starting the game for each would be far too slow. The
    // optional lets the exit handler below destroy it at a chosen moment.
    static std::optional<Engine> engine;
    engine.emplace(EngineOptions{
        .assetFolders = {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets"},
        .virtualStart = DateTime::FromParts(2026, 3, 2, 9),
        .waitForWorkers = true,
    });
    // The load phases and the objects made below need an active scene to go into.
    Scenes::SetActive(Scenes::CreateEmpty("Fuzz"));
    RunLoadPhasesBeforeFirstScene();
    Shortcuts::GameParameters().UserwiseDisplayIAPPopup.SetValueFromABTest(true);
    const Ref<Object> managers = Instantiate(Assets::Template("scene/weapon_manager"));
    Instantiate(Assets::Template("player/skins"), managers);
    managers->AddComponent<AdaptiveRVManager>();
    managers->AddComponent<UserWiseManager>();
    // Lets the managers start before the first input asks Shortcuts for them.
    engine->Frame();
    // Registered last, so that the engine goes before the statics that start-up made.
    std::atexit([] { engine.reset(); });
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    // The view does not copy the bytes, and they are not closed by a zero, so a reader must go by
    // its length and not keep it after the call.
    const std::string_view input(reinterpret_cast<const char*>(data), size);
    for (const Target& target : kTargets) {
        // This is false for an empty input, so substr(1) is reached only when there is a byte to
        // drop.
        if (input.starts_with(target.selector)) {
            target.read(input.substr(1));
            return 0;
        }
    }
    return -1; // Keeps it out of the corpus.
}
