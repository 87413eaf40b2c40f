/*
 * Brings up the game at two depths. The constructor only runs the load phases into an empty scene,
 * while the boot methods quit that engine, start another and run the whole game until it has
 * loaded. The restarts go back to the first depth, with or without the quit that saves.
 */
#include "support/game_test.h"

#include "app/load_phases.h"
#include "app/loading_screen.h"
#include "app/start_game.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "world/tutorial/ftue_manager.h"

namespace {

void RunAllLoadPhases() {
    RunLoadPhasesBeforeFirstScene();
    RunLoadPhase(LoadPhase::AfterFirstScene);
}

void CutIntro() {
    Shortcuts::GameParameters().CutIntroCinematic.SetValueFromABTest(true);
}

} // namespace

GameTest::GameTest() {
    Options().scenes = GameScenes();
    RunAllLoadPhases();
}

void GameTest::BootGame() {
    BeginLoading();
    // Can be added only after BeginLoading, as the loading screen belongs to the game just
    // started, and before FinishLoading runs the frames that end the loading.
    Shortcuts::Get<LoadingScreen>()->OnLoadingFinished.Add(&CutIntro);
    // The tutorial lets one frame pass before it does anything.
    if (RunUntil([] { return static_cast<bool>(Shortcuts::Get<FTUEManager>()); }))
        Shortcuts::Get<FTUEManager>()->StopAllRoutines();
    FinishLoading();
}

void GameTest::BootGameAsNewPlayer() {
    BeginLoading();
    FinishLoading();
}

void GameTest::BeginLoading() {
    Engine::Get().Quit();
    RestartEngine();
    StartGame();
}

void GameTest::FinishLoading() {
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
