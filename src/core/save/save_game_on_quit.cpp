/*
 * Creates one holder at start, whose component asks the save manager to save on three engine
 * events, so leaving the game may save more than once.
 */
#include "core/save/save_game_on_quit.h"

#include "core/holder.h"
#include "core/save/save_manager.h"
#include "engine/scene/engine.h"

REGISTER_COMPONENT(SaveGameOnQuit);

void SaveGameOnQuit::RunOnStart() {
    CreateHolder<SaveGameOnQuit>("SaveGameOnQuit");
}

void SaveGameOnQuit::OnCreate() {
    Engine& engine = Engine::Get();
    engine.OnFocus.Add(this, [](bool focused) {
        // Gaining focus arrives here too and needs no save.
        if (!focused)
            SaveManager::Instance().SaveGame();
    });
    engine.OnPause.Add(this, [](bool paused) {
        if (paused)
            SaveManager::Instance().SaveGame();
    });
    engine.OnQuit.Add(this, [] { SaveManager::Instance().SaveGame(); });
}
