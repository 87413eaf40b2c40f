#include "siege.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/base/log.h"
#include "engine/platform/app_window.h"
#include "engine/platform/exit_watch.h"
#include "engine/platform/screen.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>

namespace {

constexpr int kLastLevel = 9; ///< Of world one.
constexpr double kSettlingSeconds = 10;
constexpr double kMeasuredSeconds = 20;

double WallSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

double ProcessorSeconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

/// The real window on the present display, in real time, in a base with everything bought: with a horde at the player's
/// heels, or without one as he stands in the lobby. The one iteration is not what counts here, but the counters.
void Window(benchmark::State& state) {
    const glm::ivec2 size(state.range(0), state.range(1));
    Siege siege(state.range(2), kLastLevel, Company::Alone, Pace::RealTime);
    siege.BuyTheBase();
    if (state.range(2) == 0)
        Shortcuts::GameStateManager().SetState(EGameState::LOBBY);

    std::vector<double> frames;
    double processor = 0; // Of all threads, and of the one that runs the game.
    double mainThread = 0;
    const int errors = Log::ErrorCount();
    for (auto _ : state) {
        try {
            ExitWatch watch;
            AppWindow window("Holdfast", size, watch);
            // The game has loaded without a window, and so without what its loading screen does for one.
            Instantiate(Assets::Template("loading/shader_warm_up"));
            const double start = WallSeconds() + kSettlingSeconds;
            window.Run(Engine::Get(), {}, [&](const auto&) {
                siege.Reinforce();
                const double now = WallSeconds();
                if (now < start)
                    return;
                if (frames.empty()) {
                    processor = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
                    mainThread = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
                }
                frames.push_back(now);
                if (now > start + kMeasuredSeconds)
                    Engine::Get().RequestQuit();
            });
            processor = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - processor;
            mainThread = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - mainThread;
        } catch (const std::runtime_error& error) {
            return state.SkipWithError(error.what());
        }
    }
    if (Log::ErrorCount() > errors)
        state.SkipWithError("The game logged an error");

    std::adjacent_difference(frames.begin(), frames.end(), frames.begin());
    const auto lengths = std::span(frames).subspan(1);
    const double seconds = std::accumulate(lengths.begin(), lengths.end(), 0.0);
    state.counters["frames_per_second"] = static_cast<double>(lengths.size()) / seconds;
    state.counters["slowest_ms"] = std::ranges::max(lengths) * 1000;
    state.counters["over_50_ms"] =
        static_cast<double>(std::ranges::count_if(lengths, [](double s) { return s > 0.05; }));
    state.counters["processor_ms"] = processor / static_cast<double>(lengths.size()) * 1000;
    state.counters["main_thread_ms"] = mainThread / static_cast<double>(lengths.size()) * 1000;
    state.counters["render_scale"] = static_cast<double>(Screen::RenderSize().y) / Screen::Height();
}

BENCHMARK(Window)
    ->ArgNames({"width", "height", "zombies"})
    ->ArgsProduct({{540}, {960}, {0, 100}})
    ->ArgsProduct({{720}, {1280}, {0, 100}})
    ->ArgsProduct({{1080}, {1920}, {0, 100}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

} // namespace
