/*
 * Gives each test an engine of its own, with a private folder for assets and data, and steps it
 * frame by frame. The log listener is added before the first engine starts, so errors from the
 * start count too. They pile up in a list that the destructor expects to be empty, and taking them
 * empties it. Time passes only through the frames that a test runs.
 */
#include "support/engine_test.h"

#include "engine/assets/asset.h"

#include <fstream>

namespace fs = std::filesystem;

EngineTest::EngineTest() {
    // mkdtemp replaces the six X's in place, so it needs a writable string that ends in them.
    std::string folder = fs::temp_directory_path() / "holdfast-test-XXXXXX";
    m_folder = mkdtemp(folder.data());
    fs::create_directories(m_folder / "assets");
    fs::create_directories(m_folder / "data");
    m_options.assetFolders = {m_folder / "assets", BuildFolder() / "test_assets", BuildFolder() / "test_tuning",
                              BuildFolder() / "assets"};
    m_options.dataFolder = m_folder / "data";
    m_options.virtualStart = DateTime::FromParts(2026, 3, 2, 9);
    m_options.waitForWorkers = true;
    Log::OnMessage().Add(this, &EngineTest::OnLogMessage);
    RestartEngine();
}

EngineTest::~EngineTest() {
    // The engine goes first, so that errors from its shutdown are still counted and its files are
    // no longer in use when the folder is removed.
    m_engine.reset();
    EXPECT_THAT(m_errors, testing::IsEmpty()) << "Errors were logged";
    std::error_code ignored;
    fs::remove_all(m_folder, ignored);
}

fs::path EngineTest::BuildFolder() {
    return fs::read_symlink("/proc/self/exe").parent_path();
}

void EngineTest::RestartEngine() {
    // Without this, make_unique would build the new engine while the old one still existed.
    m_engine.reset();
    m_engine = std::make_unique<Engine>(m_options);
    Scenes::SetActive(Scenes::CreateEmpty("Test"));
}

void EngineTest::RunFrames(int count) {
    for (int i = 0; i < count; ++i)
        m_engine->Frame();
}

void EngineTest::RunSeconds(double seconds) {
    RunFrames(Math::RoundToInt(seconds / Engine::kFrameSeconds));
}

bool EngineTest::RunUntil(const std::function<bool()>& condition, double seconds) {
    // The condition is tested before the first frame and again after the last, so a limit of 0
    // still tests it once.
    for (; !condition(); seconds -= Engine::kFrameSeconds) {
        if (seconds <= 0)
            return false;
        RunFrames();
    }
    return true;
}

void EngineTest::WriteAsset(const std::string& file, std::string_view text) {
    const fs::path path = m_folder / "assets" / file;
    fs::create_directories(path.parent_path());
    std::ofstream(path) << text;
}

Ref<Object> EngineTest::Spawn(std::string_view json, const Ref<Object>& parent) {
    // A fresh name for each call, spawned1, then spawned2, keeps one description from overwriting
    // another.
    const std::string name = fmt::format("spawned{}", ++m_spawnCount);
    WriteAsset("templates/" + name + ".json", json);
    return Instantiate(Assets::Template(name), parent);
}

std::vector<std::string> EngineTest::TakeErrors() {
    return std::exchange(m_errors, {});
}

std::vector<std::string> EngineTest::TakeWarnings() {
    return std::exchange(m_warnings, {});
}

void EngineTest::OnLogMessage(LogLevel level, const std::string& message) {
    if (level != LogLevel::Info)
        (level == LogLevel::Error ? m_errors : m_warnings).push_back(message);
}
