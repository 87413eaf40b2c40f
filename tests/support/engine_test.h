#pragma once

#include "engine/base/log.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

/// A test with the real engine on the virtual clock, an empty scene and a temporary data folder. Assets are looked for
/// among those that the test writes, then in `tests/assets/`, then in `assets/`. A logged error fails the test, unless
/// the test takes it.
class EngineTest : public testing::Test, public Referable {
protected:
    EngineTest();
    ~EngineTest() override;

    /// The folder of the test program, which also holds the other programs.
    static std::filesystem::path BuildFolder();

    /// What the engine was started with; change it and call `RestartEngine` for another set-up.
    EngineOptions& Options() { return m_options; }
    /// Destroys the engine without the quit notification and starts another on the same folders.
    void RestartEngine();

    void RunFrames(int count = 1);
    void RunSeconds(double seconds);
    /// Runs frames until the condition holds; false when it still does not after that long.
    [[nodiscard]] bool RunUntil(const std::function<bool()>& condition, double seconds = 30);

    /// Writes a file such as "templates/crate.json" among the assets.
    void WriteAsset(const std::string& file, std::string_view text);
    /// Makes an object in the scene from its JSON description.
    Ref<Object> Spawn(std::string_view json, const Ref<Object>& parent = nullptr);

    /// The errors logged since the last call, which then no longer fail the test.
    std::vector<std::string> TakeErrors();
    std::vector<std::string> TakeWarnings();

private:
    void OnLogMessage(LogLevel level, const std::string& message);

    std::filesystem::path m_folder;
    EngineOptions m_options;
    std::unique_ptr<Engine> m_engine;
    std::vector<std::string> m_errors;
    std::vector<std::string> m_warnings;
    int m_spawnCount = 0;
};
