/*
 * Waits for the remote variable store, then applies its values in one go on the next update. The
 * store's event merely sets a flag; the update that finds it set copies the values into the game
 * parameters, fills the three tables and raises the parsed event last, so listeners find the
 * tables filled. The tables are shared by the whole process and are emptied by RunOnStart, not by
 * the component.
 */
#include "remote_config/tuning/game_parameter_ab_applier.h"

#include "core/parameters/game_parameter_command_parser.h"
#include "core/parameters/game_parameter_helper.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "remote_config/polytrial/vireo_config.h"

REGISTER_COMPONENT(GameParameterABApplier, -10000);

namespace {

using Store = DaskoGames::Vireo::Config;

// NumberToName must have a word for each number up to this size; from 60 on it would throw.
constexpr int kTableSize = 50;
/// The difficulty of levels 16 to 26 cannot be tuned remotely.
constexpr int kFirstFixedDifficultyIndex = 15;
constexpr int kLastFixedDifficultyIndex = 25;

std::map<int, float> s_difficultyFactor;
std::map<int, std::string> s_zombieHealths;
std::map<int, std::string> s_zombieWaves;

std::optional<std::string> RemoteText(std::string_view name) {
    // Keys are upper case after the prefix, so "LEVEL_DIFFICULTY_two" is looked up as
    // "S_LEVEL_DIFFICULTY_TWO".
    return DaskoGames::Vireo::DynamicVariable<std::string>::TryGet("S_" + Strings::ToUpper(name));
}

/// From "one" to "fifty"; "twenty-one" keeps its hyphen in the keys too.
std::string NumberToName(int number) {
    constexpr std::array kBelowTwenty{"",         "one",     "two",     "three",     "four",     "five",    "six",
                                      "seven",    "eight",   "nine",    "ten",       "eleven",   "twelve",  "thirteen",
                                      "fourteen", "fifteen", "sixteen", "seventeen", "eighteen", "nineteen"};
    constexpr std::array kTens{"twenty", "thirty", "forty", "fifty"};
    if (number < 20)
        return kBelowTwenty.at(number);
    // The table starts at twenty, hence the 2 taken off: 42 gives entry 2, "forty", and the
    // remainder 2 makes it "forty-two".
    const std::string tens = kTens.at(number / 10 - 2);
    return number % 10 == 0 ? tens : tens + "-" + kBelowTwenty.at(number % 10);
}

/// Digits and one decimal point or comma, and nothing else.
std::optional<float> ParseDifficulty(const std::string& text) {
    // Signs, exponents and spaces are refused here; "1,25" passes and is read as 1.25.
    if (text.find_first_not_of("0123456789.,") != std::string::npos)
        return std::nullopt;
    return Strings::ParseFloat(Strings::Replace(text, ",", "."));
}

void ApplyParameters() {
    for (const auto& [name, parameter] : GameParameterHelper::GetAllGameParameter(Shortcuts::GameParameters())) {
        const auto text = RemoteText(name);
        // A parameter with no remote value keeps the one it has.
        if (!text)
            continue;
        GameParameterParseResult result;
        GameParameterCommandParser::ParseParameter(name, *text, *parameter, result);
        for (const auto& success : result.ParseSuccesses)
            success.Parameter->SetValueFromABTest(success.NewValue);
        // Errors are logged for the one parameter, and the loop goes on to the next.
        for (const auto& error : result.ParseErrors)
            Log::Error("{} {}", error.ParameterName, error.ErrorMessage);
    }
}

void FillTables() {
    for (int index = 0; index < kTableSize; ++index) {
        // Indices start at 0 but the names at 1: index 26 reads the keys for "twenty-seven".
        const std::string word = NumberToName(index + 1);
        // Levels in the fixed range get the factor 1 whatever the store holds. Elsewhere a missing
        // or malformed value leaves no entry.
        if (index >= kFirstFixedDifficultyIndex && index <= kLastFixedDifficultyIndex)
            s_difficultyFactor[index] = 1;
        else if (const auto factor = ParseDifficulty(RemoteText("LEVEL_DIFFICULTY_" + word).value_or("")))
            s_difficultyFactor[index] = *factor;
        if (const auto formula = RemoteText("ZOMBIELIFEWORLD" + word))
            s_zombieHealths[index] = *formula;
        if (const auto waves = RemoteText("LEVEL_" + word + "_COMPOSITION"))
            s_zombieWaves[index] = *waves;
    }
}

} // namespace

void GameParameterABApplier::RunOnStart() {
    s_difficultyFactor.clear();
    s_zombieHealths.clear();
    s_zombieWaves.clear();
}

const std::map<int, float>& GameParameterABApplier::DifficultyFactor() {
    return s_difficultyFactor;
}

const std::map<int, std::string>& GameParameterABApplier::ZombieHealths() {
    return s_zombieHealths;
}

const std::map<int, std::string>& GameParameterABApplier::ZombieWaves() {
    return s_zombieWaves;
}

void GameParameterABApplier::OnCreate() {
    Store::OnInitialized.Add(this, &GameParameterABApplier::OnReady);
}

void GameParameterABApplier::OnDisable() {
    // The store would otherwise keep calling a component that has been disabled.
    Store::OnInitialized.Remove(this, &GameParameterABApplier::OnReady);
}

void GameParameterABApplier::OnUpdate() {
    // The exchange is reached only once the store is ready, so waiting frames do not use up the
    // single run.
    if (!m_ready || std::exchange(m_isSetup, true))
        return;
    Log::Info("Applying AB Test...");
    // When the guard reports failure, just the success message is skipped: the tables are still
    // filled and the event is still raised.
    if (Log::Guard("Applying remote parameters", ApplyParameters))
        Log::Info("Applied AB Test!");
    FillTables();
    OnPolytrialParsed();
}
