#include "world/worlds/story_board_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/story/story_panel_screen.h"

REGISTER_COMPONENT(StoryBoardManager);

void StoryBoardManager::Describe(Fields& fields) {
    fields.Required("Opening", Opening);
    fields.Required("FirstBossDefeated", FirstBossDefeated);
}

void StoryBoardManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void StoryBoardManager::ShowFirstWorldEndStoryBoard(std::function<void()> onComplete) const {
    if (const Ref<StoryPanelScreen> screen = Shortcuts::Get<StoryPanelScreen>())
        screen->ShowStoryPanel(FirstBossDefeated, std::move(onComplete));
    else if (onComplete)
        onComplete();
}
