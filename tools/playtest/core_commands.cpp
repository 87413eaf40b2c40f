// Starting the game, and what the application's core can tell of it.

#include "app/start_game.h"
#include "driver.h"
#include "engine/scene/engine.h"

void BootGame(Driver& driver) {
    constexpr double kLoadingSeconds = 60;
    StartGame();
    Engine::Get().NotifyPause(false);
    if (!driver.WaitUntil(HasGameLoaded, kLoadingSeconds))
        Fail("the loading screen is still there after {} s", kLoadingSeconds);
}
