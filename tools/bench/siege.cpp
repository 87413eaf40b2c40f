#include "allocation_count.h"

#include "app/start_game.h"
#include "combat/bots/bot_controller.h"
#include "combat/player/player_controller.h"
#include "combat/zombies/crowd_controller.h"
#include "combat/zombies/zombie_info.h"
#include "core/levels/q_level_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/missions/mission_manager.h"
#include "engine/assets/asset.h"
#include "engine/base/log.h"
#include "engine/base/time.h"
#include "engine/math/random.h"
#include "engine/platform/screen.h"
#include "engine/render/rendering.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"
#include "world/base/barricade.h"
#include "world/drones/drone.h"
#include "world/drones/drone_manager.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kEarlyLevel = 2;  ///< Its barricades can break.
constexpr int kAlliedLevel = 8; ///< An ally can be had, and the zombies are tough enough for his weapon.
constexpr double kWarmUpSeconds = 30;

enum class Company { Alone, AllyAndDrone };

/// The real game in world one, overrun: the gates are down, the horde presses on an immortal player who keeps firing,
/// and each zombie that dies is replaced outside a gate.
class Siege : public Referable {
public:
    Siege(std::size_t zombies, int levelIndex, Company company) : m_zombies(zombies), m_company(company) {
        Screen::SetWindowSize({540, 960});
        StartGame();
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        while (!HasGameLoaded())
            m_engine.Frame();
        Shortcuts::GameStateManager().SetState(EGameState::INGAME);
        LevelLogic& level = *Shortcuts::Get<LevelLogic>();
        level.SetEnabled(false);
        level.TotalZombies = std::numeric_limits<int>::max();
        Shortcuts::Get<PlayerController>()->IsImmortal.AddToken(this);
        for (const Ref<Object>& root : Scenes::Roots())
            std::ranges::copy(root->GetComponentsInChildren<Barricade>(), std::back_inserter(m_gates));

        if (company == Company::AllyAndDrone)
            Shortcuts::Get<DroneManager>()->UnlockDrone();
        Run(kWarmUpSeconds);
    }

    void Run(double seconds) {
        for (double time = 0; time < seconds; time += Engine::kFrameSeconds)
            Frame(Engine::kFrameSeconds);
    }

    void Frame(double seconds) {
        CrowdController& crowd = *Shortcuts::Get<CrowdController>();
        while (crowd.Zombies().size() < m_zombies) {
            constexpr EZombieType kMix[] = {EZombieType::NORMAL, EZombieType::NORMAL, EZombieType::FAST,
                                            EZombieType::NORMAL, EZombieType::FAT};
            const EZombieType type = kMix[m_spawned % std::size(kMix)];
            const Ref<Barricade>& gate = m_gates[m_spawned++ % m_gates.size()];
            const Vec3 position =
                gate->Owner().TransformPoint({Random::Range(-6.0f, 6.0f), 0, Random::Range(5.0f, 25.0f)});
            crowd.RegisterZombie(CrowdController::SpawnZombieObject(type, position), gate, type, 0);
        }
        if (m_company == Company::AllyAndDrone)
            KeepAnAlly();
        m_engine.Frame(seconds);
    }

private:
    static void KeepAnAlly() {
        const GameLogic& game = *Shortcuts::Get<GameLogic>();
        if (game.ActiveBots.empty())
            Instantiate(Assets::Template("player/bot"), game.Player()->Position() + Math::kRight);
        else
            game.ActiveBots.front()->HealFactor(1);
    }

    Engine m_engine{{.assetFolders = {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets"},
                     .scenes = GameScenes(),
                     .virtualStart = DateTime::FromParts(2026, 3, 2),
                     .waitForWorkers = true}};
    std::size_t m_zombies;
    Company m_company;
    std::size_t m_spawned = 0;
    std::vector<Ref<Barricade>> m_gates;
};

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

/// With nobody shooting or dying, what is left is the crowd's step and the target scan, which must not allocate.
void Ceasefire(benchmark::State& state) {
    Siege siege(state.range(0), kEarlyLevel, Company::Alone);
    Shortcuts::Get<PlayerController>()->PreventShoot.AddToken(&siege);
    siege.Run(kWarmUpSeconds);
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
