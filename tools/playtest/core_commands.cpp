// Starting the game, and what the application's core can tell of it.

#include "app/loading_screen.h"
#include "app/start_game.h"
#include "core/items/inventory.h"
#include "core/parameters/game_parameter_command_parser.h"
#include "core/parameters/game_parameter_helper.h"
#include "core/save/save_manager.h"
#include "core/states/game_state_manager.h"
#include "driver.h"
#include "engine/scene/engine.h"
#include "services/consent/consent_form.h"
#include "tutorial.h"

#include <nlohmann/json.hpp>

using nlohmann::json;

namespace {

/// For this run only: the save gets no override.
void SetParameter(std::string_view name, std::string_view text) {
    // The first listed name that matches, ignoring case, is the one used, and its listed spelling
    // rather than the script's goes on to the parser and the setter.
    for (const auto& [listedName, parameter] : GameParameterHelper::GetAllGameParameter(Shortcuts::GameParameters())) {
        if (!Strings::EqualsIgnoringCase(listedName, name))
            continue;
        GameParameterParseResult result;
        // The outcome is judged by the list of successes: when it is empty, the first parse error
        // becomes the failure message.
        GameParameterCommandParser::ParseParameter(listedName, text, *parameter, result);
        if (result.ParseSuccesses.empty())
            Fail("{}: {}", name, result.ParseErrors.front().ErrorMessage);
        return parameter->SetValue(listedName, result.ParseSuccesses.front().NewValue, false);
    }
    Fail("there is no game parameter \"{}\"", name);
}

// BootGame calls this directly and also when loading finishes, so it has to bear being repeated. A
// malformed assignment throws out of the loop after those before it have been applied.
void ApplyParameterOptions() {
    for (const std::string& assignment : Driver::Get().Options().parameters) {
        // Only the first equals sign divides, so the value may hold more of them: "A=b=c" sets A
        // to "b=c".
        const std::size_t equals = assignment.find('=');
        if (equals == std::string::npos)
            Fail("\"{}\" is not NAME=VALUE", assignment);
        SetParameter(assignment.substr(0, equals), assignment.substr(equals + 1));
    }
}

/// As the first of the types that it holds, or else as text.
template <class T, class... Others>
json ToJson(const GameParameterValue& value) {
    // A type that does not fit passes the value on to the next one in the list, and each step
    // shortens the list until the text fallback is left.
    if (const T* held = value.As<T>())
        return *held;
    if constexpr (sizeof...(Others) > 0)
        return ToJson<Others...>(value);
    else
        return value.ToString();
}

// Keyed by listed name. Numbers, flags and lists keep their JSON types, so a script can compare
// them without parsing text.
json Parameters() {
    json values;
    for (const auto& [name, parameter] : GameParameterHelper::GetAllGameParameter(Shortcuts::GameParameters()))
        values[std::string(name)] =
            ToJson<bool, int, float, std::vector<int>, std::vector<float>, std::vector<std::string>>(
                parameter->GetValue());
    return values;
}

// The currency getter is a template argument, so each currency gets a plain function that can be
// registered as it stands.
template <Ref<GCurrency> (*Currency)()>
float Balance() {
    return Shortcuts::Inventory().GetMoney(Currency());
}

template <Ref<GCurrency> (*Currency)()>
void SetBalance(Driver&, Arguments& arguments) {
    const auto wanted = static_cast<float>(arguments.Integer());
    if (wanted < 0)
        Fail("a balance is never negative");
    // The balance is reached by its difference from what is held: with 30 held, a wanted 100 adds
    // 70, a wanted 10 removes 20, and a wanted 30 touches nothing.
    const float held = Balance<Currency>();
    if (wanted > held)
        Shortcuts::Inventory().AddMoney(Currency(), wanted - held);
    else if (wanted < held)
        Shortcuts::Inventory().RemoveMoney(Currency(), held - wanted);
}

} // namespace

void BootGame(Driver& driver) {
    // Counted in game time, not real time: at 60 frames per second WaitUntil gives up after 3600
    // frames.
    constexpr double kLoadingSeconds = 60;
    StartGame();
    Engine::Get().NotifyPause(false);
    ApplyParameterOptions();
    // Once more at the last moment, since remote values arrive meanwhile.
    Shortcuts::Get<LoadingScreen>()->OnLoadingFinished.Add(&ApplyParameterOptions);
    // Added before the wait below, because the frames that run there are what may bring loading to
    // its end.
    Shortcuts::Get<LoadingScreen>()->OnLoadingFinished.Add(&CutIntroAfterTutorial);
    // The consent form holds the loading screen, and answering it is up to the script.
    if (!driver.WaitUntil([] { return HasGameLoaded() || ConsentForm::IsWaiting(); }, kLoadingSeconds))
        Fail("the loading screen is still there after {} s", kLoadingSeconds);
}

REGISTER_COMMAND("set coins", SetBalance<Shortcuts::MainCurrency>);
REGISTER_COMMAND("set gems", SetBalance<Shortcuts::HardCurrency>);
REGISTER_COMMAND("set tokens", SetBalance<Shortcuts::WeaponTokenCurrency>);
// The first word is the name and all the rest is the value, so a value may contain spaces.
REGISTER_COMMAND("set param", [](Driver&, Arguments& arguments) {
    const std::string name = arguments.Word();
    SetParameter(name, arguments.Rest());
});

REGISTER_GAME_STATUS("state", [] { return EnumName(Shortcuts::GameStateManager().State()); });
REGISTER_GAME_STATUS("coins", Balance<Shortcuts::MainCurrency>);
REGISTER_GAME_STATUS("gems", Balance<Shortcuts::HardCurrency>);
REGISTER_GAME_STATUS("tokens", Balance<Shortcuts::WeaponTokenCurrency>);
REGISTER_GAME_STATUS("params", Parameters);
// Parsed back from text so that the save appears as nested JSON and not as one long quoted string.
REGISTER_GAME_STATUS("save", [] { return json::parse(SaveManager::Instance().SaveSlotData()->ToJson()); });
