#include "app/start_game.h"

// TODO: the load phases and the loading scene.
std::vector<std::string> GameScenes() {
    return {};
}

void StartGame() {}

bool HasGameLoaded() {
    return true;
}
