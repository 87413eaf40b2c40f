#pragma once

#include <string>
#include <vector>

/// The game's scenes by build index, for `EngineOptions::scenes`.
std::vector<std::string> GameScenes();

/// Loads the settings, runs the load phases and opens the loading scene, which does the rest over the next frames.
/// Throws `AssetError` for a broken asset.
void StartGame();

/// Opens that scene in place of the loading scene. Only one of `GameScenes` gets the load phases; any other has the
/// bare engine.
void StartScene(const std::string& name);

/// Whether the game scene is running and the loading screen has gone.
bool HasGameLoaded();
