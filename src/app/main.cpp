#include "app/loading_screen.h"
#include "app/start_game.h"
#include "engine/assets/asset.h"
#include "engine/assets/asset_check.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/platform/app_window.h"
#include "engine/platform/device.h"
#include "engine/platform/exit_watch.h"
#include "engine/platform/files.h"
#include "engine/platform/heap.h"
#include "engine/platform/neutral_locale.h"
#include "engine/scene/engine.h"

#define CXXOPTS_VECTOR_DELIMITER '\0'
#include <atomic>
#include <cxxopts.hpp>
#include <future>
#include <random>

namespace {

cxxopts::Options DescribeOptions() {
    cxxopts::Options options("holdfast", "Hold the base against the horde.");
    auto add = options.add_options();
    add("data-dir", "Keep the save here instead of in the user's data folder", cxxopts::value<std::string>());
    add("size", "Size of the window, such as 540x960", cxxopts::value<std::string>());
    add("scene", "Show this scene instead of the game", cxxopts::value<std::string>());
    add("assets", "Search this folder before the shipped assets", cxxopts::value<std::vector<std::string>>());
    add("frames", "Quit after this many frames, with status 1 if an error was logged", cxxopts::value<int>());
    add("verbose", "Print the whole log, not only its warnings and errors");
    add("version", "Print the version");
    add("h,help", "Show this");
    return options;
}

template <class T>
std::optional<T> Given(const cxxopts::ParseResult& options, const std::string& name) {
    return options.count(name) ? std::optional(options[name].as<T>()) : std::nullopt;
}

/// Beside the program in a build folder; an installed game has them under its prefix.
std::filesystem::path ShippedAssets() {
    const std::filesystem::path installed = Files::ProgramFolder().parent_path() / "share/games/holdfast/assets";
    return exists(installed) ? installed : Files::ProgramFolder() / "assets";
}

/// Opening the window takes a while and touches no object, so the engine is lent to another thread meanwhile.
std::pair<std::unique_ptr<AppWindow>, AssetCheck> OpenWindowWhileLoading(std::optional<glm::ivec2> size,
                                                                         ExitWatch& watch) {
    // The texts need the language, and SDL cannot be asked for it while the window is setting its hints.
    Device::Locale();
    std::atomic isOpen = false;
    std::future<AssetCheck> loading = std::async(std::launch::async, [&isOpen] {
        // SDL takes up the user's locale for a moment, and in French an asset's 0.5 would be read as 0.
        const ScopedNeutralLocale locale;
        AssetCheck check;
        check.Continue([&isOpen] { return !isOpen; });
        return check;
    });
    std::unique_ptr<AppWindow> window;
    try {
        window = std::make_unique<AppWindow>(Device::AppName(), size, watch);
    } catch (...) {
        loading.get();
        throw;
    }
    isOpen = true;
    return {std::move(window), loading.get()};
}

int Play(const cxxopts::ParseResult& options) {
    UseLargePages();
    if (options.count("verbose"))
        Log::SetPrintLevel(LogLevel::Info);
    EngineOptions settings;
    const auto dataFolder = Given<std::string>(options, "data-dir");
    settings.dataFolder = dataFolder ? std::filesystem::path(*dataFolder) : Files::UserDataFolder();
    for (const auto& folder : Given<std::vector<std::string>>(options, "assets").value_or(std::vector<std::string>()))
        settings.assetFolders.emplace_back(folder);
    settings.assetFolders.emplace_back(ShippedAssets());
    settings.scenes = GameScenes();
    settings.seed = std::random_device()();
    settings.sound = true;
    const auto frameLimit = Given<int>(options, "frames");
    if (frameLimit && *frameLimit < 0)
        throw std::invalid_argument("The number of frames cannot be negative");

    ExitWatch watch;
    Engine engine(std::move(settings));
    const auto size = Given<std::string>(options, "size");
    auto [window, assetCheck] =
        OpenWindowWhileLoading(size ? std::optional(ParseWindowSize(*size)) : std::nullopt, watch);
    Audio::Prepare();
    const auto scene = Given<std::string>(options, "scene");
    if (scene)
        StartScene(*scene);
    else
        StartGame();

    window->Run(
        engine, frameLimit, [&assetCheck](const auto& hasTime) { assetCheck.Continue(hasTime); },
        scene ? 0 : LoadingScreen::kFramesBeforeShowing);
    if (frameLimit)
        assetCheck.Finish();
    return frameLimit && Log::ErrorCount() > 0 ? EXIT_FAILURE : EXIT_SUCCESS;
}

} // namespace

int main(int argc, char** argv) {
    bool hasPlayer = false;
    try {
        cxxopts::Options parser = DescribeOptions();
        const cxxopts::ParseResult options = parser.parse(argc, argv);
        if (!options.unmatched().empty())
            throw std::invalid_argument(
                fmt::format("\"{}\" is not an option; try --help", options.unmatched().front()));
        if (options.count("help")) {
            fmt::print("{}", parser.help());
        } else if (options.count("version")) {
            fmt::print("{} {}\n", Device::AppName(), Device::AppVersion());
        } else {
            hasPlayer = options.count("frames") == 0;
            return Play(options);
        }
        return EXIT_SUCCESS;
    } catch (const std::exception& error) {
        fmt::print(stderr, "holdfast: {}\n", error.what());
        // Whoever has started the game from the desktop sees no error stream.
        if (hasPlayer)
            ShowErrorBox(Device::AppName(), error.what());
        return EXIT_FAILURE;
    }
}
