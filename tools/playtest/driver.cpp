/*
 * Plays one script against the game: boots an engine, matches each line to a registered command,
 * and turns the outcome into an exit status. Waits, taps and drags all advance the game through
 * Frame, so their lengths are rounded to whole frames. A failed command throws and ends the script
 * in Run, whereas an error logged by the game only marks the run as failed and lets the script go
 * on. Restart replaces the running process and passes the options and the count of finished lines
 * on its command line.
 */
#include "driver.h"

#include "app/start_game.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/base/strings.h"
#include "engine/platform/app_window.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/scene/engine.h"

#include <fstream>
#include <iostream>
#include <thread>
#include <unistd.h>

namespace {

// Two frames at 60 frames per second and one at 30. At very low rates it rounds to none, and Drag
// then makes it one.
constexpr double kTapSeconds = 2.0 / 60;
/// One to be seen, one to be laid out, and two for the debug panel to grow round its new content.
constexpr int kSettleFrames = 4;

// Not owned. It is set by the constructor and cleared by the destructor, so Get may be called only
// while a Driver lives.
Driver* s_driver = nullptr;

/// Unwinds a command when the game itself has asked to quit.
struct GameQuit {};

} // namespace

bool PathEndsIn(std::string_view path, std::string_view name) {
    // "Lobby/Bottom/Start" ends in "Bottom/Start" but not in "tart", which does not begin after a
    // slash. Equal sizes are tested first because the index would otherwise wrap below zero.
    return path.ends_with(name) && (path.size() == name.size() || path[path.size() - name.size() - 1] == '/');
}

Driver::Driver(PlaytestOptions options) : m_options(std::move(options)) {
    s_driver = this;
}

Driver::~Driver() {
    s_driver = nullptr;
}

Driver& Driver::Get() {
    return *s_driver;
}

// Rounds to the nearest frame: at 60 frames per second, 0.02 s is 1.2 frames and gives 1. The cap
// keeps a huge wait within the range of the integer.
std::int64_t Driver::FramesIn(double seconds) const {
    constexpr double kAges = 1e9;
    return std::llround(std::min(seconds, kAges) / FrameSeconds());
}

int Driver::Run() {
    // Listens before the boot, so that errors logged while the game starts count too.
    Log::OnMessage().Add(this, &Driver::NoteMessage);
    try {
        PlayScript();
    } catch (const std::exception& error) {
        Report(error.what());
    }
    // There is no engine if Boot failed before making it, for instance over the date. It is
    // destroyed before Finish, which may delete the data folder.
    if (m_engine)
        m_engine->Quit();
    m_engine.reset();
    return Finish();
}

void Driver::Boot() {
    const std::optional<DateTime> start = DateTime::Parse(m_options.date);
    if (!start)
        Fail("\"{}\" is not a date such as 2026-03-02T09:00", m_options.date);
    Screen::SetWindowSize(ParseWindowSize(m_options.size));
    if (m_options.dataFolder.empty()) {
        // The folder is marked here so that Finish deletes it. Restart passes on both the path and
        // the mark, which leaves the deletion to the last process.
        m_options.dataFolder = Files::DataFolder();
        m_options.dataIsTemporary = true;
    }

    m_engine = std::make_unique<Engine>(EngineOptions{.assetFolders = m_options.assetFolders,
                                                      .dataFolder = m_options.dataFolder,
                                                      .scenes = GameScenes(),
                                                      .seed = m_options.seed,
                                                      .virtualStart = start,
                                                      .waitForWorkers = true,
                                                      .sound = m_options.sound});
    if (m_options.sound)
        Audio::Prepare();
    if (m_options.scene.empty()) {
        BootGame(*this);
    } else {
        StartScene(m_options.scene);
        m_engine->NotifyPause(false);
        Frame();
    }
}

void Driver::PlayScript() {
    const bool piped = m_options.script == "-";
    std::ifstream file;
    if (piped) {
        // Nothing is read ahead, so that after a restart the new process finds the rest of the script.
        std::setvbuf(stdin, nullptr, _IONBF, 0);
        m_lineNumber = m_options.linesDone;
    } else if (file.open(m_options.script); !file || std::filesystem::is_directory(m_options.script)) {
        // A directory is tested for separately, since opening one as a stream can succeed and it
        // would then pass for an empty script.
        Fail("cannot read the script");
    }

    Boot();
    for (std::string line; std::getline(piped ? std::cin : file, line);) {
        if (++m_lineNumber <= m_options.linesDone)
            continue;
        m_line = Strings::Trim(line);
        try {
            // GameQuit cuts short only the command that was running. The loop reads on, so later
            // lines that need no frame can still be played.
            Execute(line);
        } catch (const GameQuit&) {
            m_engine->Quit();
        }
    }
    // Problems found while quitting then are not blamed on the last line.
    m_line.clear();
}

// Does not touch m_line, so a command run from within another is reported under the script's own
// line. Empty lines do nothing.
void Driver::Execute(std::string_view line) {
    Arguments arguments(line);
    if (arguments.IsEmpty())
        return;
    // Backwards, so that a name of two words is tried before its first word alone.
    for (auto entry = Registry::Commands().rbegin(); entry != Registry::Commands().rend(); ++entry) {
        if (!arguments.Take(entry->first))
            continue;
        entry->second(*this, arguments);
        // The next command may end the process, or look at the files.
        Files::AwaitWrites();
        // Checked only after the command has run, so its effects stay even though the line fails.
        if (!arguments.IsEmpty())
            Fail("\"{}\" is left over", arguments.Rest());
        return;
    }
    Fail("there is no such command");
}

void Driver::Frame() {
    if (m_engine->IsQuitting())
        Fail("the game has quit");
    m_engine->Frame(FrameSeconds());
    // Raised after the engine's frame, so listeners see the state which that frame produced.
    OnFrame();
    if (m_options.sound)
        KeepRealTime();
    // An empty m_line means that no script line is being played, as during Boot, where nothing
    // would catch GameQuit.
    if (m_engine->IsQuitRequested() && !m_line.empty())
        throw GameQuit();
}

/// Late frames are not made up for, since that would pile their sounds on each other.
void Driver::KeepRealTime() {
    using namespace std::chrono;
    const auto frame = duration_cast<steady_clock::duration>(duration<double>(FrameSeconds()));
    // At 60 frames per second a frame that took 10 ms sleeps for about 6.7 ms more. One that took
    // 40 ms does not sleep, and the next is timed from now. The first call also starts from now.
    m_frameEnd = std::max(m_frameEnd + frame, steady_clock::now());
    std::this_thread::sleep_until(m_frameEnd);
}

void Driver::Wait(double seconds) {
    for (std::int64_t frames = FramesIn(seconds); frames > 0; --frames)
        Frame();
}

bool Driver::WaitUntil(const std::function<bool()>& condition, double seconds) {
    // The condition is tested before the first frame and after the last: 0.05 s at 60 frames per
    // second allows 3 frames and 4 tests, and 0 s allows one test and no frame.
    for (std::int64_t frames = FramesIn(seconds); !condition(); --frames) {
        if (frames == 0)
            return false;
        Frame();
    }
    return true;
}

void Driver::Tap(Vec2 point) {
    Drag(point, point, kTapSeconds);
}

void Driver::TapTogether(Vec2 first, Vec2 second) {
    Input::PressFinger(0, first);
    Input::PressFinger(1, second);
    Frame();
    Input::ReleaseFinger(0, first);
    Input::ReleaseFinger(1, second);
    Settle();
}

void Driver::Drag(Vec2 from, Vec2 to, double seconds) {
    // A frame of its own lets the game see the finger come down at the start before it moves.
    Input::PressFinger(0, from);
    Frame();
    // At least one step, so that the division below is valid and the finger arrives. Three frames
    // put it at 1/3, 2/3 and 3/3 of the way.
    const std::int64_t frames = std::max<std::int64_t>(FramesIn(seconds), 1);
    for (std::int64_t frame = 1; frame <= frames; ++frame) {
        Input::MoveFinger(0, from + (to - from) * (static_cast<float>(frame) / static_cast<float>(frames)));
        Frame();
    }
    Input::ReleaseFinger(0, to);
    Settle();
}

void Driver::Settle() {
    for (int frame = 0; frame < kSettleFrames; ++frame)
        Frame();
}

void Driver::AllowError(std::string text) {
    m_options.allowedErrors.push_back(std::move(text));
}

void Driver::NoteMessage(LogLevel level, const std::string& message) {
    const auto allows = [&](const std::string& text) { return Strings::Contains(message, text); };
    // Allowed errors are counted as well, because Finish compares this with the log's total and
    // would take any uncounted one for a worker's. Only the first failure is reported.
    m_errorsHeard += level == LogLevel::Error ? 1 : 0;
    if (level == LogLevel::Error && !m_failed && std::ranges::none_of(m_options.allowedErrors, allows))
        Report("the game logged an error: " + message);
}

void Driver::Report(std::string_view problem) {
    m_failed = true;
    const std::string script = m_options.script == "-" ? "standard input" : m_options.script;
    if (m_line.empty())
        fmt::print(stderr, "{}: {}\n", script, problem);
    else
        fmt::print(stderr, "{}:{}: {}: {}\n", script, m_lineNumber, m_line, problem);
}

int Driver::Finish() {
    // A worker's message is heard on the next frame, and there may have been none.
    if (!m_failed && Log::ErrorCount() > m_errorsHeard)
        Report("a worker logged an error");
    // Failing to delete the folder does not change the exit status.
    std::error_code ignored;
    if (m_options.dataIsTemporary)
        std::filesystem::remove_all(m_options.dataFolder, ignored);
    // Flushes all output streams, as Crash leaves through _exit, which would drop what they still
    // hold.
    std::fflush(nullptr);
    return m_failed ? EXIT_FAILURE : EXIT_SUCCESS;
}

void Driver::Crash() {
    _exit(Finish());
}

void Driver::Restart(bool crashFirst, TimeSpan closedFor) {
    const DateTime now = DateTime::Now() + closedFor;
    if (!crashFirst) {
        m_engine->Quit();
        m_engine.reset();
    }
    // The new process begins with no failure noted, so one from this process, even from the quit
    // just above, has to end the run here.
    if (m_failed)
        Crash();

    std::vector<std::string> words{"holdfast_playtest",
                                   "--data-dir=" + m_options.dataFolder.string(),
                                   fmt::format("--temporary={}", m_options.dataIsTemporary),
                                   fmt::format("--lines-done={}", m_lineNumber),
                                   fmt::format("--seed={}", m_options.seed),
                                   fmt::format("--fps={}", m_options.framesPerSecond),
                                   fmt::format("--sound={}", m_options.sound),
                                   "--date=" + now.ToString(),
                                   "--size=" + m_options.size};
    if (!m_options.scene.empty())
        words.push_back("--scene=" + m_options.scene);
    for (const auto& folder : m_options.assetFolders)
        words.push_back("--assets=" + folder.string());
    for (const std::string& parameter : m_options.parameters)
        words.push_back("--param=" + parameter);
    for (const std::string& text : m_options.allowedErrors)
        words.push_back("--allow-error=" + text);
    words.push_back(m_options.script);

    // These point into the strings of `words`, which must not change from here on. execv needs the
    // null at the end.
    std::vector<char*> pointers;
    pointers.reserve(words.size() + 1);
    for (std::string& word : words)
        pointers.push_back(word.data());
    pointers.push_back(nullptr);
    // Buffered output would vanish when execv replaces the process.
    std::fflush(stdout);
    // Returns only on failure. The new program inherits standard input, and so the unread rest of
    // a piped script.
    execv("/proc/self/exe", pointers.data());
    Report("cannot start a new process");
    Crash();
}
