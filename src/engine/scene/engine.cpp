/*
 * Opens the services that the rest of the game reaches through static calls, moves everything on
 * frame by frame, and closes it all down again. `Frame` fixes the order of work: it alternates
 * between component hooks, which the lifecycle runs, routines, which the scheduler resumes, and
 * stages, at which the added systems get their turn. Objects destroyed along the way keep their
 * memory until near the frame's end.
 */
#include "engine/scene/engine.h"

#include "engine/assets/asset_store.h"
#include "engine/async/scheduler.h"
#include "engine/base/clock.h"
#include "engine/math/random.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "engine/scene/lifecycle.h"

namespace {

Engine* g_engine = nullptr;

} // namespace

Engine::Engine(EngineOptions options) : m_options(std::move(options)) {
    // The checks come before any service is touched: a constructor that throws gets no destructor
    // call, so nothing would close what it had opened.
    if (g_engine)
        throw std::logic_error("There is an engine already");
    for (const auto& folder : m_options.assetFolders)
        if (!is_directory(folder))
            throw std::invalid_argument(fmt::format("There is no folder of assets at {}", folder.string()));
    if (!m_options.dataFolder.empty())
        Files::SetDataFolder(m_options.dataFolder);
    Preferences::Reload();
    g_engine = this;
    Clock::Reset(m_options.virtualStart);
    Random::Seed(m_options.seed);
    Scheduler::Open();
    Lifecycle::Open();
    AssetStore::Open(m_options.assetFolders);
}

Engine::~Engine() {
    // Set first, so that hooks which run during the teardown see that the game is quitting, and a
    // `Quit` from one of them returns at once.
    m_quitting = true;
    Scheduler::StopWorkers();
    // While there still are objects, which what a task holds may turn to as it goes.
    Scheduler::StopStrands();
    Log::Guard("Closing the scenes", Lifecycle::Close);
    Scheduler::Close();
    AssetStore::Close();
    while (!m_systems.empty()) {
        // Taken out of the list before it is destroyed at the end of the pass, so its destructor
        // finds only the systems made before it.
        const auto system = std::move(m_systems.back());
        m_systems.pop_back();
    }
    Preferences::Flush();
    g_engine = nullptr;
}

Engine& Engine::Get() {
    if (!g_engine)
        throw std::logic_error("There is no engine");
    return *g_engine;
}

bool Engine::Exists() {
    return g_engine != nullptr;
}

void Engine::Frame(double seconds) {
    Lifecycle& lifecycle = Lifecycle::Get();
    Clock::BeginFrame(seconds);
    Input::BeginFrame();
    RunStage(FrameStage::Input);
    if (m_options.waitForWorkers)
        Scheduler::WaitForWorkers();
    Scheduler::RunPosted();
    lifecycle.AdvanceLoads();
    // After the loads, so that components of a scene activated in this frame start before the
    // first physics step.
    lifecycle.RunStarts();

    while (Clock::BeginPhysicsStep()) {
        lifecycle.RunHook(Lifecycle::kPhysicsStep);
        RunStage(FrameStage::Physics);
        Scheduler::ResumeAfterPhysicsStep();
        Clock::EndPhysicsStep();
    }
    RunStage(FrameStage::Interpolate);

    lifecycle.RunHook(Lifecycle::kUpdate);
    Scheduler::ResumeFrame();
    RunStage(FrameStage::Tweens);
    RunStage(FrameStage::Animation);
    lifecycle.RunHook(Lifecycle::kLateUpdate);
    RunStage(FrameStage::Effects);
    RunStage(FrameStage::Layout);
    if (m_drawing)
        RunStage(FrameStage::Draw);

    Scheduler::ResumeEndOfFrame();
    lifecycle.FreeDestroyed();
    Preferences::Save();
    if (m_options.waitForWorkers)
        Files::AwaitWrites();
}

void Engine::NotifyFocus(bool focused) {
    Lifecycle::Get().SendFocus(focused);
    OnFocus(focused);
}

void Engine::NotifyPause(bool paused) {
    Lifecycle::Get().SendPause(paused);
    OnPause(paused);
    // A window that is minimised draws no frame, which would write what changes during a write.
    paused ? Preferences::Flush() : Preferences::Save();
}

void Engine::Quit() {
    if (std::exchange(m_quitting, true))
        return;
    NotifyPause(true);
    Lifecycle::Get().SendQuit();
    OnQuit();
    Preferences::Flush();
}

EngineSystem& Engine::AddSystem(std::unique_ptr<EngineSystem> system) {
    // The list holds pointers, so this reference stays good when the list grows.
    return *m_systems.emplace_back(std::move(system));
}

void Engine::RunStage(FrameStage stage) {
    // A system may bring another into being as it runs.
    for (std::size_t i = 0; i < m_systems.size(); ++i)
        Log::Guard("An engine system", [&] { m_systems[i]->Run(stage); });
}
