#pragma once

#include "engine/base/date_time.h"
#include "engine/base/guarded_event.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// The points of a frame at which engine systems work, in order.
enum class FrameStage {
    Input,       ///< After the clocks have moved; before posted work and start hooks.
    Physics,     ///< Once for each physics step, after the components' physics hooks.
    Interpolate, ///< After the frame's physics steps, before the per-frame hooks.
    Tweens,      ///< After the per-frame hooks and routines.
    Animation,
    Effects, ///< After the late hooks: particles, trails and sound.
    Layout,
    Draw, ///< Only while the engine is drawing.
};

/// One area of the engine with state of its own (physics, tweens, the canvas...). `Engine::System<T>()` makes it on
/// first use. Systems outlive every object and asset, and go in the reverse order of their making.
class EngineSystem : public Referable {
public:
    virtual void Run(FrameStage) {}
};

struct EngineOptions {
    /// Searched in order.
    std::vector<std::filesystem::path> assetFolders;
    /// Where the player's data lives.
    std::filesystem::path dataFolder;
    /// The scenes by build index.
    std::vector<std::string> scenes;
    std::uint64_t seed = 0;
    /// When set, the clocks are virtual: the calendar starts here, local time is UTC, and real time moves by frames.
    std::optional<DateTime> virtualStart;
    /// Each frame first waits for running workers, so that their results arrive on the same frame in every run.
    bool waitForWorkers = false;
    /// Whether to open a sound device.
    bool sound = false;
};

/// The running game: its scenes, clocks and systems, and the frame that moves them on. There is one at a time. It
/// knows nothing of a window; whoever owns the loop calls `Frame`.
class Engine {
public:
    static constexpr double kFrameSeconds = 1.0 / 60;

    explicit Engine(EngineOptions options);
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;
    /// Joins the workers and destroys everything. It does not send the quit notification.
    ~Engine();

    static Engine& Get();
    static bool Exists();

    template <class T>
    static T& System() {
        static Ref<T> system;
        if (!system)
            system = static_cast<T&>(Get().AddSystem(std::make_unique<T>()));
        return *system;
    }

    const EngineOptions& Options() const { return m_options; }

    void Frame(double seconds = kFrameSeconds);
    bool IsDrawing() const { return m_drawing; }
    void SetDrawing(bool drawing) { m_drawing = drawing; }

    /// Each reaches the created components of active objects in order, and then the event of the same name.
    void NotifyFocus(bool focused);
    void NotifyPause(bool paused);
    /// Sends pause, then quit, once.
    void Quit();
    bool IsQuitting() const { return m_quitting; }
    /// Asks the loop's owner to quit after this frame.
    void RequestQuit() { m_quitRequested = true; }
    bool IsQuitRequested() const { return m_quitRequested; }

    GuardedEvent<bool> OnFocus;
    GuardedEvent<bool> OnPause;
    GuardedEvent<> OnQuit;

private:
    EngineSystem& AddSystem(std::unique_ptr<EngineSystem> system);
    void RunStage(FrameStage stage);

    EngineOptions m_options;
    std::vector<std::unique_ptr<EngineSystem>> m_systems;
    bool m_drawing = false;
    bool m_quitting = false;
    bool m_quitRequested = false;
};
