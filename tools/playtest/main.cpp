#include "driver.h"
#include "engine/platform/files.h"

// A parameter's value may hold commas, which would otherwise split it.
#define CXXOPTS_VECTOR_DELIMITER '\0'
#include <cxxopts.hpp>

namespace {

cxxopts::Options DescribeOptions(PlaytestOptions& options, std::vector<std::string>& assets, std::string& dataFolder) {
    cxxopts::Options parser("scripts/playtest", "Plays a script against the game. See docs/playtest.md.");
    auto add = parser.add_options();
    add("data-dir", "Keep the save here; without it the save is fresh and temporary", cxxopts::value(dataFolder));
    add("seed", "Seed of the random generator", cxxopts::value(options.seed)->default_value("1"));
    add("date", "Where the calendar starts", cxxopts::value(options.date)->default_value("2026-03-02T09:00"));
    add("size", "Size of the screen", cxxopts::value(options.size)->default_value("540x960"));
    add("fps", "Frames a second", cxxopts::value(options.framesPerSecond)->default_value("60"));
    add("param", "Set a game parameter, NAME=VALUE", cxxopts::value(options.parameters));
    add("scene", "Run this scene instead of the game; tests/assets is searched too", cxxopts::value(options.scene));
    add("assets", "Search this folder before the shipped assets", cxxopts::value(assets));
    const char* tuning = std::getenv("HOLDFAST_TUNING");
    add("tuning", "shipped, or frozen for the amounts of tests/tuning",
        cxxopts::value<std::string>()->default_value(tuning ? tuning : "shipped"));
    add("sound", "Play through the sound device, in real time", cxxopts::value(options.sound));
    add("allow-error", "Errors that contain this text do not fail the script", cxxopts::value(options.allowedErrors));
    add("script", "A file, or - for standard input", cxxopts::value(options.script));
    add("h,help", "Show this");
    auto addForRestart = parser.add_options("restart");
    addForRestart("lines-done", "Script lines already played", cxxopts::value(options.linesDone));
    addForRestart("temporary", "Remove the data folder at the end", cxxopts::value(options.dataIsTemporary));
    parser.parse_positional("script");
    parser.positional_help("SCRIPT");
    return parser;
}

} // namespace

int main(int argc, char** argv) try {
    PlaytestOptions options;
    std::vector<std::string> assets;
    std::string dataFolder;
    cxxopts::Options parser = DescribeOptions(options, assets, dataFolder);
    const cxxopts::ParseResult given = parser.parse(argc, argv);
    if (given.count("help")) {
        fmt::print("{}", parser.help({""}));
        return EXIT_SUCCESS;
    }
    if (options.script.empty() || !given.unmatched().empty())
        Fail("Give one script, or - for standard input; --help lists the options");

    if (!(options.framesPerSecond >= 1))
        Fail("the game needs at least one frame a second");
    options.dataFolder = dataFolder;
    options.assetFolders.assign(assets.begin(), assets.end());
    // After a restart the list is already complete.
    if (options.linesDone == 0) {
        if (!options.scene.empty())
            options.assetFolders.emplace_back(Files::ProgramFolder() / "test_assets");
        if (const auto tuning = given["tuning"].as<std::string>(); tuning == "frozen")
            options.assetFolders.emplace_back(Files::ProgramFolder() / "test_tuning");
        else if (tuning != "shipped")
            Fail("the tuning is \"shipped\" or \"frozen\"");
        options.assetFolders.emplace_back(Files::ProgramFolder() / "assets");
    }
    return Driver(std::move(options)).Run();
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return EXIT_FAILURE;
} catch (...) {
    std::fputs("An unknown exception ended the run\n", stderr);
    return EXIT_FAILURE;
}
