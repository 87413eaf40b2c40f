#include "world/base/floor_paint.h"

#include "engine/render/renderer.h"
#include "support/level_test.h"
#include "world/worlds/world_manager.h"

namespace {

using FloorPaints = LevelTest;

TEST_F(FloorPaints, PaleInAFightAndComeBackAfterIt) {
    Shortcuts::Get<WorldManager>()->SwitchToNewWorld(Shortcuts::Get<WorldList>()->WorldDefinitions.at(10));
    RunFrames(3);
    const Object& world = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    const Ref<Renderer> paint = world.GetComponentInChildren<FloorPaint>()->GetComponent<Renderer>();
    for (const auto& [state, share] : {std::pair{EGameState::INGAME, 0.9f}, {EGameState::LOBBY, 0.f}}) {
        Enter(state);
        RunSeconds(1);
        EXPECT_NEAR(paint->Values().GetColor("_Recolor").a, share, 0.1f);
    }
}

} // namespace
