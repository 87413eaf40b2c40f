#include "app/start_game.h"

#include "app/load_phases.h"
#include "engine/scene/scene.h"

std::vector<std::string> GameScenes() {
    return {"LoadingScene", "MainScene", "FightSimulator"};
}

void StartGame() {
    StartScene(Scenes::NameAt(0));
}

void StartScene(const std::string& name) {
    const bool isOfTheGame = std::ranges::count(GameScenes(), name) > 0;
    if (isOfTheGame)
        RunLoadPhasesBeforeFirstScene();
    Scenes::Load(name);
    if (isOfTheGame)
        RunLoadPhase(LoadPhase::AfterFirstScene);
}

bool HasGameLoaded() {
    const std::vector<Ref<Scene>> open = Scenes::Loaded();
    const auto isOpen = [&open](int buildIndex) {
        return std::ranges::any_of(open, [=](const Ref<Scene>& scene) { return scene->BuildIndex() == buildIndex; });
    };
    return isOpen(1) && !isOpen(0);
}
