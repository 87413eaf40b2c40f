#include "engine/platform/files.h"
#include "support/process.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

TEST(Program, WhatKeepsItFromStartingIsSaidInOneLine) {
    const std::string folder = Files::DataFolder();
    Files::Write(folder + "/broken/models/box.json", R"({"nonsense": 1})");
    Files::Write(folder + "/late/templates/worlds/seven.json", R"({"nonsense": 1})");
    Files::Write(folder + "/file", "");
    Files::Write(folder + "/blocked/saves", "");
    std::filesystem::create_directory(folder + "/unplugged");
    std::filesystem::create_symlink("/media/no/drive", folder + "/unplugged/saves");
    const std::string game = fmt::format("holdfast --frames 1 --data-dir '{}/data'", folder);

    const std::pair<std::string, std::string> cases[] = {
        {fmt::format("{} --assets '{}/broken'", game, folder), "models/box"},
        // This one opens its window. SDL unloads the graphics driver with it, and what that held then looks leaked.
        {fmt::format("LSAN_OPTIONS=detect_leaks=0 SDL_VIDEODRIVER=offscreen {} --assets '{}/late'", game, folder),
         "worlds/seven"},
        {fmt::format("holdfast --frames 1 --data-dir '{}/file/below'", folder), "file/below"},
        {fmt::format("holdfast --frames 1 --data-dir '{}/blocked'", folder), "blocked/saves"},
        {fmt::format("holdfast --frames 1 --data-dir '{}/unplugged'", folder), "unplugged/saves"},
        {fmt::format("flock '{0}' holdfast --frames 1 --data-dir '{0}'", folder), "Another copy of the game"},
        {"SDL_VIDEODRIVER=dummy " + game, "OpenGL ES"},
        {"SDL_VIDEODRIVER=x11 DISPLAY= " + game, "Cannot open a window"},
        {game + " --size 540", "not a size"},
        {game + " --frames -1", "number of frames"},
        {fmt::format("{} --assets '{}/missing'", game, folder), "missing"},
    };
    for (const auto& [command, thing] : cases) {
        const ProcessResult result = RunShell(command);
        EXPECT_EQ(result.status, 1) << command;
        EXPECT_THAT(result.errors, testing::HasSubstr(thing));
        EXPECT_EQ(std::ranges::count(result.errors, '\n'), 1) << result.errors;
    }
}
