#pragma once

#include "engine/scene/component.h"

class StoryBoardObject;

/// Holds the two story panels of the first world.
class StoryBoardManager : public Component {
public:
    Ref<StoryBoardObject> Opening;
    Ref<StoryBoardObject> FirstBossDefeated;

    void ShowFirstWorldEndStoryBoard(std::function<void()> onComplete) const;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
};
