#pragma once

#include <string>
#include <vector>

/// The game's scenes by build index, for `EngineOptions::scenes`.
std::vector<std::string> GameScenes();

/// Loads the settings, runs the load phases and opens the loading scene, which does the rest over the next frames.
/// Throws `AssetError` for a broken asset.
void StartGame();

/// Whether the game scene is running and the loading screen has gone.
bool HasGameLoaded();
