#include "core/parameters/game_parameters_manager.h"
#include "core/save/game_save_data.h"
#include "engine/platform/app_window.h"
#include "engine/platform/exit_watch.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "support/game_test.h"
#include "support/process.h"
#include "support/sanitizers.h"

#include <SDL.h>
#include <fstream>

namespace {

namespace fs = std::filesystem;

class RealWindow : public GameTest {};

TEST_F(RealWindow, AnErrorWhileDrawingStillSaves) {
    GameParametersManager::AddOverride("CutIntroCinematic", true);
    RestartGame();
    Files::AwaitWrites();
    // The folder in use belongs to this process.
    const fs::path folder = Options().dataFolder / "copy";
    fs::create_directories(folder);
    fs::copy(Options().dataFolder / "saves", folder / "saves");
    const fs::path overlay = folder / "overlay";
    fs::create_directories(overlay / "shaders");
    std::ofstream(overlay / "shaders/tiles.glsl") << "not a shader";

    const ProcessResult game = RunShell(
        fmt::format("SDL_VIDEODRIVER=offscreen holdfast --size 200x360 --frames 600 --assets '{}' --data-dir '{}'",
                    overlay.string(), folder.string()));
    Options().dataFolder = folder;
    EXPECT_EQ(game.status, 1);
    EXPECT_THAT(game.errors, testing::HasSubstr("holdfast: shaders/tiles.glsl"));
    // The starter pack is given as the game scene starts, and nothing saves between that and the first floor drawn.
    CrashAndRestartGame();
    EXPECT_TRUE(Shortcuts::SaveData().FixedStarterPack);
}

TEST_F(RealWindow, PassesFingersOnUntilItIsClosed) {
    if (kIsSanitized)
        GTEST_SKIP() << "SDL unloads the graphics driver, and what that held then looks leaked";
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    // The one touch screen that SDL knows without hardware.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");
    ExitWatch watch;
    AppWindow window("Test", glm::ivec2(200, 400), watch);
    const auto touch = [](Uint32 type, SDL_FingerID id, float x, float y) {
        SDL_Event event{.tfinger = {.type = type, .touchId = SDL_MOUSE_TOUCHID, .fingerId = id, .x = x, .y = y}};
        SDL_PushEvent(&event);
    };
    const std::function<void()> happenings[] = {
        [&] { touch(SDL_FINGERDOWN, 71, 0.25f, 0.25f); },
        [&] { touch(SDL_FINGERDOWN, 72, 0.5f, 0.75f); },
        [&] { touch(SDL_FINGERUP, 71, 0.25f, 0.25f); },
        [&] { touch(SDL_FINGERDOWN, 73, 0, 0.5f); },
        [&] { touch(SDL_FINGERMOTION, 72, 1, 0.75f); },
        [] {
            SDL_Event event{.type = SDL_QUIT};
            SDL_PushEvent(&event);
        },
    };
    std::vector<std::string> seen;
    window.Run(Engine::Get(), 20, [&](const auto& /*hasTime*/) {
        std::string fingers;
        for (const Touch& finger : Input::Touches())
            fingers += fmt::format("{} at {},{} ", finger.finger, finger.position.x, finger.position.y);
        seen.push_back(fingers);
        if (seen.size() <= std::size(happenings))
            happenings[seen.size() - 1]();
    });
    EXPECT_THAT(seen, testing::ElementsAre("", "0 at 50,300 ", "0 at 50,300 1 at 100,100 ", "0 at 50,300 1 at 100,100 ",
                                           "1 at 100,100 0 at 0,200 ", "1 at 200,100 0 at 0,200 ",
                                           "1 at 200,100 0 at 0,200 "));
}

} // namespace
