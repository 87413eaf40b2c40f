#include "support/game_test.h"

#include "app/load_phases.h"
#include "app/start_game.h"

namespace {

void RunAllLoadPhases() {
    RunLoadPhasesBeforeFirstScene();
    RunLoadPhase(LoadPhase::AfterFirstScene);
}

} // namespace

GameTest::GameTest() {
    Options().scenes = GameScenes();
    RunAllLoadPhases();
}

void GameTest::BootGame() {
    Engine::Get().Quit();
    RestartEngine();
    StartGame();
    if (!RunUntil(HasGameLoaded))
        throw std::runtime_error("The game did not finish loading");
}

void GameTest::RestartGame() {
    Engine::Get().Quit();
    CrashAndRestartGame();
}

void GameTest::CrashAndRestartGame() {
    RestartEngine();
    RunAllLoadPhases();
}
