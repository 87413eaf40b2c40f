#include "core/parameters/game_parameters_manager.h"
#include "core/save/game_save_data.h"
#include "support/game_test.h"
#include "support/process.h"

#include <fstream>

namespace {

namespace fs = std::filesystem;

class RealWindow : public GameTest {};

TEST_F(RealWindow, AnErrorWhileDrawingStillSaves) {
    GameParametersManager::AddOverride("CutIntroCinematic", true);
    RestartGame();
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

} // namespace
