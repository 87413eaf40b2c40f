// Time, keys, the application's life, and the status fields that need nothing but the engine.

#include "driver.h"
#include "engine/audio/audio.h"
#include "engine/base/strings.h"
#include "engine/base/time.h"
#include "engine/platform/app_window.h"
#include "engine/platform/haptics.h"
#include "engine/platform/input.h"
#include "engine/platform/network.h"
#include "engine/platform/screen.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"

#include <nlohmann/json.hpp>

namespace {

/// "D", or a chord such as "Control+A".
void PressKeys(Driver& driver, Arguments& arguments) {
    // The whole chord is parsed before any key goes down, so an unknown name fails the command
    // with nothing left pressed.
    std::vector<Key> keys;
    for (const std::string& name : Strings::Split(arguments.Word(), '+')) {
        // A lone digit is looked up under a longer name: "1" becomes "Digit1".
        const bool isDigit = name.size() == 1 && Strings::ParseInt(name);
        const std::optional<Key> key = ParseKey(isDigit ? "Digit" + name : name);
        if (!key)
            Fail("there is no key \"{}\"", name);
        keys.push_back(*key);
    }
    // The keys are down for one frame even without a duration. Half a second at 60 frames per
    // second makes 31 frames, the first one and 30 of waiting.
    std::ranges::for_each(keys, Input::PressKey);
    driver.Frame();
    driver.Wait(arguments.IsEmpty() ? 0 : arguments.Seconds());
    std::ranges::for_each(keys, Input::ReleaseKey);
    driver.Settle();
}

void Type(Driver& driver, Arguments& arguments) {
    Input::TypeText(arguments.Rest());
    driver.Settle();
}

/// "+24", or "-3".
TimeSpan TakeHours(Arguments& arguments) {
    // Only the plus sign is taken off before the number is parsed, and a minus stays as its sign.
    const std::string word = arguments.Word();
    return TimeSpan::FromHours(Arguments(word.starts_with('+') ? word.substr(1) : word).Number());
}

void MoveClock(Driver& driver, Arguments& arguments) {
    // The frame that follows lets the game notice the new time before the next command.
    Calendar::Advance(TakeHours(arguments));
    driver.Frame();
}

void Restart(Driver& driver, Arguments& arguments) {
    // Both parts are optional but come in this order, as in "restart crash after +24".
    const bool crashFirst = arguments.Take("crash");
    const TimeSpan closedFor = arguments.Take("after") ? TakeHours(arguments) : TimeSpan();
    // Execute looks for leftovers only once a command returns, and this one never does.
    if (!arguments.IsEmpty())
        Fail("\"{}\" is left over", arguments.Rest());
    driver.Restart(crashFirst, closedFor);
}

void SetFocus(Driver& driver, Arguments& arguments) {
    const bool focused = arguments.Switch();
    // Input is dropped before the game hears that it lost focus, so no key or finger stays down in
    // the meantime.
    if (!focused)
        Input::CancelAll();
    Engine::Get().NotifyFocus(focused);
    driver.Frame();
}

void SetNetwork(Driver&, Arguments& arguments) {
    Network::Simulate(arguments.Switch() ? Reachability::LocalNetwork : Reachability::NotReachable);
}

std::vector<std::string> SceneNames() {
    std::vector<std::string> names;
    for (const Ref<Scene>& scene : Scenes::Loaded())
        names.push_back(scene->Name());
    return names;
}

/// The mixer forgets a name once it has been asked, and a script may ask many times between two prints.
std::vector<std::string> SoundsSinceLastPrint() {
    std::vector<std::string>& heard = Driver::Get().soundsHeard;
    // New names join the driver's list once each, in the order first heard. The caller gets a
    // copy, and the list itself is not emptied here.
    for (std::string& name : Audio::TakePlayedNames())
        if (std::ranges::find(heard, name) == heard.end())
            heard.push_back(std::move(name));
    return heard;
}

} // namespace

REGISTER_COMMAND("wait", [](Driver& driver, Arguments& arguments) { driver.Wait(arguments.Seconds()); });
REGISTER_COMMAND("key", PressKeys);
REGISTER_COMMAND("type", Type);
REGISTER_COMMAND("clock", MoveClock);
REGISTER_COMMAND("focus", SetFocus);
// Runs no frame of its own, unlike "focus", so the game's next frame comes with a later command.
REGISTER_COMMAND("pause", [](Driver&, Arguments& arguments) { Engine::Get().NotifyPause(arguments.Switch()); });
REGISTER_COMMAND("network", SetNetwork);
// Settles so that the next command finds the screen laid out for the new size.
REGISTER_COMMAND("set size", [](Driver& driver, Arguments& arguments) {
    Screen::SetWindowSize(ParseWindowSize(arguments.Word()));
    driver.Settle();
});
REGISTER_COMMAND("set fps", [](Driver& driver, Arguments& arguments) {
    // The floor of 1 keeps the frame length finite and at most a second: "set fps 0" gives 1.
    driver.SetFramesPerSecond(std::max(arguments.Number(), 1.0));
});
// Takes the rest of the line, so the text may contain spaces.
REGISTER_COMMAND("allow error", [](Driver& driver, Arguments& arguments) { driver.AllowError(arguments.Rest()); });
// The exit status still tells of failures so far, since Driver::Crash goes through Finish.
REGISTER_COMMAND("crash", [](Driver& driver, Arguments&) { driver.Crash(); });
REGISTER_COMMAND("restart", Restart);

REGISTER_STATUS("time", Time::UnscaledNow);
REGISTER_STATUS("timeScale", Time::Scale);
REGISTER_STATUS("date", [] { return DateTime::Now().ToString(); });
REGISTER_STATUS("objects", Scenes::ObjectCount);
REGISTER_STATUS("scenes", SceneNames);
REGISTER_STATUS("sounds", SoundsSinceLastPrint);
REGISTER_STATUS("errors", Log::ErrorCount);
REGISTER_STATUS("haptics", Haptics::PlayCount);
REGISTER_STATUS("quit", [] { return Engine::Get().IsQuitting(); });
