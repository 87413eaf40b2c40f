#include "combat/player/player_controller.h"
#include "engine/render/rendering.h"
#include "support/level_test.h"
#include "world/base/section.h"
#include "world/worlds/scatter.h"
#include "world/worlds/world_manager.h"

namespace {

class Scenery : public LevelTest {
protected:
    static WorldLevel& Visit(const Ref<WorldDefinition>& world) {
        Shortcuts::Get<WorldManager>()->SwitchToNewWorld(world);
        return *Shortcuts::Get<WorldManager>()->CurrentWorldInstance();
    }

    /// Where everything stands that is more than a patch of colour on the ground.
    static std::vector<Vec3> Plants(const WorldLevel& world) {
        std::vector<Vec3> places;
        for (const Ref<Scatter>& scatter : world.GetComponentsInChildren<Scatter>()) {
            for (const Object* plant : scatter->Owner().ChildSpan()) {
                if (plant->Name() != "nature/patch")
                    places.push_back(plant->Position());
            }
        }
        return places;
    }
};

TEST_F(Scenery, GrowsTheSameEveryTimeAndNeverInARoomOrOnARoad) {
    for (const auto& [start, definition] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        SCOPED_TRACE(definition->AssetName());
        const std::vector<Vec3> plants = Plants(Visit(definition));
        EXPECT_GT(plants.size(), 200);
        RunFrames(3);

        const WorldLevel& world = Visit(definition);
        EXPECT_TRUE(Plants(world) == plants);
        for (const Ref<Clearing>& clearing : world.GetComponentsInChildren<Clearing>(Inactive::Include)) {
            EXPECT_TRUE(std::ranges::none_of(plants, [&](Vec3 plant) { return clearing->DistanceTo(plant) <= 0; }))
                << clearing->Owner().Path();
        }
        RunFrames(3);
    }
}

TEST_F(Scenery, AFullyBuiltBaseIsCheapToDrawFromEveryRoom) {
    for (const auto& [start, definition] : Shortcuts::Get<WorldList>()->WorldDefinitions) {
        const std::vector<Ref<Section>> sections =
            Visit(definition).GetComponentsInChildren<Section>(Inactive::Include);
        RunFrames(3);
        for (const Ref<Section>& section : sections) {
            section->UnlockSection();
            RunSeconds(0.6);
        }
        for (const Ref<Section>& section : sections) {
            if (!section->UniqueId().starts_with('Z'))
                continue;
            Player().Teleport(section->Position());
            RunSeconds(1);
            Rendering::CaptureFrame();
            EXPECT_LE(Rendering::Statistics().drawCalls, 100) << section->UniqueId();
        }
    }
}

} // namespace
