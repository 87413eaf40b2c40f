#pragma once

#include "arguments.h"
#include "engine/base/date_time.h"
#include "engine/base/log.h"
#include "engine/math/math.h"
#include "registry.h"

#include <chrono>
#include <filesystem>
#include <optional>

class Engine;

/// What the command line asked for.
struct PlaytestOptions {
    std::string script; ///< A file, or "-".
    std::filesystem::path dataFolder;
    bool dataIsTemporary = false;
    std::vector<std::filesystem::path> assetFolders;
    std::string scene; ///< Runs this scene alone, instead of the game.
    std::uint64_t seed = 0;
    std::string date;
    std::string size;
    std::vector<std::string> parameters; ///< Each is NAME=VALUE.
    std::vector<std::string> allowedErrors;
    double framesPerSecond = 60;
    bool sound = false; ///< Plays through the sound device, and so in real time.
    int linesDone = 0;  ///< By the process that this one took over from.
};

/// Plays a script against the running game: moves its virtual clock and touches its screen. Commands are written
/// with these operations, and fail the script by throwing.
class Driver : public Referable {
public:
    explicit Driver(PlaytestOptions options);
    ~Driver() override;

    static Driver& Get();
    const PlaytestOptions& Options() const { return m_options; }

    /// Boots the game, plays the script, quits, and returns the exit status.
    int Run();
    /// Runs one line of script, so that a command can be made of others.
    void Execute(std::string_view line);

    void Frame();
    double FrameSeconds() const { return 1 / m_options.framesPerSecond; }
    void SetFramesPerSecond(double frames) { m_options.framesPerSecond = frames; }
    void Wait(double seconds);
    /// False when the time ran out first.
    bool WaitUntil(const std::function<bool()>& condition, double seconds);

    /// Points are screen pixels from the bottom left. Each returns once the game has seen the finger lift.
    void Tap(Vec2 point);
    /// Two fingers that come down and lift in the same frames.
    void TapTogether(Vec2 first, Vec2 second);
    void Drag(Vec2 from, Vec2 to, double seconds);

    /// Runs the few frames after which the screen shows what the input fed so far has done.
    void Settle();

    /// From now on, and after a restart, errors that contain this text do not fail the script.
    void AllowError(std::string text);
    /// Ends the process at once, without any quit hook.
    [[noreturn]] void Crash();
    /// Hands the rest of the script to a new process on the same data folder, with the calendar moved by `closedFor`.
    [[noreturn]] void Restart(bool crashFirst, TimeSpan closedFor);

    Event<> OnFrame;                      ///< After each.
    std::vector<std::string> soundsHeard; ///< Since they were last printed.

private:
    std::int64_t FramesIn(double seconds) const;
    void Boot();
    void PlayScript();
    void KeepRealTime();
    void NoteMessage(LogLevel level, const std::string& message);
    void Report(std::string_view problem);
    int Finish();

    PlaytestOptions m_options;
    std::unique_ptr<Engine> m_engine;
    std::chrono::steady_clock::time_point m_frameEnd;
    int m_lineNumber = 0;
    std::string m_line;
    int m_errorsHeard = 0;
    bool m_failed = false;
};

/// Whether `name` is the last step, or the last few steps, of a path such as "Lobby/Bottom/Start".
bool PathEndsIn(std::string_view path, std::string_view name);

/// Starts the whole game and returns once its loading screen has gone.
void BootGame(Driver& driver);
