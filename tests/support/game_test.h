#pragma once

#include "core/shortcuts.h"
#include "engine/assets/asset.h"
#include "engine/base/enum_names.h"
#include "support/engine_test.h"

/// A test with the game's settings, a fresh save and the framework's managers, but an empty scene. The state is LOADING
/// until the first frame, and LOBBY after it.
class GameTest : public EngineTest {
protected:
    GameTest();

    /// Starts the game as the program does, on the save so far, and runs it until the loading screen has gone.
    /// It starts in a free lobby: the intro is cut and the tutorial stopped, without a trace in the save.
    void BootGame();
    /// As above, with the intro and the tutorial.
    void BootGameAsNewPlayer();
    /// Quits as closing the window does, which saves, and runs the load phases again into an empty scene.
    void RestartGame();
    /// As above without the quit, so nothing is saved. Settings written with `WriteAsset` take effect now.
    void CrashAndRestartGame();

private:
    void BeginLoading();
    void FinishLoading();
};
