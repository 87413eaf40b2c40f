#include "allocation_count.h"
#include "siege.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "economy/missions/mission_manager.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/render/rendering.h"
#include "engine/scene/scene.h"
#include "world/drones/drone.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kEarlyLevel = 2;  ///< Its barricades can break.
constexpr int kAlliedLevel = 8; ///< An ally can be had, and the zombies are tough enough for his weapon.

int Kills() {
    return Shortcuts::Get<LevelLogic>()->KilledZombies;
}

/// Times whole frames without drawing. Each holds a physics step, as five in six of the game's do.
void TimeFrames(benchmark::State& state, Siege& siege) {
    const int errors = Log::ErrorCount();
    const int kills = Kills();
    const std::int64_t allocations = AllocationCount();
    for (auto _ : state)
        siege.Frame(Time::kPhysicsStep);
    state.counters["allocations"] = {static_cast<double>(AllocationCount() - allocations),
                                     benchmark::Counter::kAvgIterations};
    state.counters["kills"] = Kills() - kills;
    if (Log::ErrorCount() > errors)
        state.SkipWithError("The game logged an error");
}

void Frame(benchmark::State& state) {
    Siege siege(state.range(0), kAlliedLevel, Company::AllyAndDrone);
    TimeFrames(state, siege);
    state.counters["allies"] = static_cast<double>(Shortcuts::Get<GameLogic>()->ActiveBots.size());
    state.counters["drones"] = static_cast<double>(Scenes::FindAll<Drone>().size());
    state.counters["missions"] =
        static_cast<double>(Shortcuts::Get<MissionManager>()->MissionDataToHandler().Handlers().size());
}

/// The ally fells a zombie with every hit, four times as many as a level sends, so the ragdolls are always at their
/// most.
void Slaughter(benchmark::State& state) {
    Siege siege(state.range(0), kEarlyLevel, Company::AllyAndDrone);
    TimeFrames(state, siege);
}

/// With nobody shooting or dying, what is left is the crowd's step and the target scan, which must not allocate. The
/// third of an allocation in each frame is the SDK's: its three ad services wake once a second.
void Ceasefire(benchmark::State& state) {
    Siege siege(state.range(0), kEarlyLevel, Company::Alone);
    Shortcuts::Get<PlayerController>()->PreventShoot.AddToken(&siege);
    siege.Run(Siege::kWarmUpSeconds);
    TimeFrames(state, siege);
}

/// A frame, drawn to the last pixel.
void Draw(benchmark::State& state) {
    Siege siege(state.range(0), kEarlyLevel, Company::Alone);
    // The first frames compile shaders and upload meshes.
    for (int i = 0; i < 10; ++i) {
        siege.Frame(Engine::kFrameSeconds);
        Rendering::CaptureFrame();
    }
    int drawCalls = 0;
    for (auto _ : state) {
        siege.Frame(Engine::kFrameSeconds);
        benchmark::DoNotOptimize(Rendering::CaptureFrame());
        drawCalls = std::max(drawCalls, Rendering::Statistics().drawCalls);
    }
    state.counters["draw_calls"] = drawCalls;
    state.counters["triangles"] = Rendering::Statistics().triangles;
    state.counters["shadow_triangles"] = Rendering::Statistics().shadowTriangles;
}

// A fixed count, so that the game is set up once and every run measures the same stretch of it.
BENCHMARK(Frame)->Arg(100)->Arg(300)->Arg(1000)->Iterations(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK(Slaughter)->Arg(300)->Iterations(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK(Ceasefire)->Arg(300)->Iterations(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK(Draw)->Arg(100)->Arg(300)->Iterations(60)->Unit(benchmark::kMillisecond);

} // namespace
