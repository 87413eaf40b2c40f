// Finding out what would have happened, without giving up the game that is being played.

#include "driver.h"
#include "engine/async/scheduler.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/scene/engine.h"
#include "remote_config/sdk_configuration/logging/stream_logger_factory.h"

#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

/// A forked process has only the thread that forked, and would wait for ever for a lock that another one held.
void EndOtherThreads() {
    Scheduler::WaitForWorkers();
    Preferences::Flush();
    if (const auto loggers =
            std::dynamic_pointer_cast<Dasko::Sdk::StreamLoggerFactory>(Dasko::Sdk::LoggerFactory::Instance()))
        loggers->Shutdown();
}

/// False when it crashed or logged an error.
bool RunInTwinProcess(const std::function<void()>& action) {
    EndOtherThreads();
    std::fflush(nullptr);
    const pid_t twin = fork();
    if (twin == 0) {
        const auto errors = Log::ErrorCount();
        Log::Guard("A twin process", action);
        Scheduler::WaitForWorkers();
        Files::AwaitWrites();
        _exit(Log::ErrorCount() == errors ? EXIT_SUCCESS : EXIT_FAILURE);
    }
    int status = 0;
    return twin > 0 && waitpid(twin, &status, 0) == twin && status == 0;
}

void KeepDataFolder(Driver& driver, Arguments& arguments) {
    const fs::path data = fs::absolute(driver.Options().dataFolder / "").parent_path();
    const fs::path copy = arguments.Word();
    std::function<void()> ending;
    if (arguments.Take("quit"))
        ending = [] { Engine::Get().Quit(); };
    else if (arguments.Take("unfocused"))
        ending = [] { Engine::Get().NotifyFocus(false); };
    else
        return fs::copy(data, copy, fs::copy_options::recursive);

    // The twin writes to the same path, so it gets a copy there while the real folder stands aside.
    const fs::path aside = fs::path(data) += ".aside";
    fs::rename(data, aside);
    fs::copy(aside, data, fs::copy_options::recursive);
    const bool endedWell = RunInTwinProcess(ending);
    fs::copy(data, copy, fs::copy_options::recursive);
    fs::remove_all(data);
    fs::rename(aside, data);
    if (!endedWell)
        Fail("the game does not end well here");
}

void Attempt(Driver& driver, Arguments& arguments) {
    try {
        driver.Execute(arguments.Rest());
    } catch (const std::runtime_error& refusal) {
        Log::Info("The attempt came to nothing: {}", refusal.what());
    }
}

} // namespace

REGISTER_COMMAND("keep", KeepDataFolder);
REGISTER_COMMAND("attempt", Attempt);
