#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"

/// One panel of the story, as a file in `assets/story/`.
// TODO: its picture and caption.
class StoryBoardObject : public Asset {
public:
    static constexpr std::string_view kFolder = "story";
};

/// Shows a panel of the story.
// TODO: there is no such screen yet.
class StoryPanelScreen : public Component {
public:
    void ShowStoryPanel(const Ref<StoryBoardObject>& /*storyboard*/, std::function<void()> onStoryComplete) {
        if (onStoryComplete)
            onStoryComplete();
    }
};
