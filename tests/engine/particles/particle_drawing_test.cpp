/*
 * Renders small scenes and judges them by one pixel or by the number of draw calls. Each test
 * writes or names an effect, plays it through a spawned object and lets Seen run the frames before
 * the picture is read. The black floor makes any red in that pixel come from the particle.
 */
#include "engine/platform/screen.h"
#include "engine/render/rendering.h"
#include "support/engine_test.h"

namespace {

/// A camera that looks down on a black floor, and a still, red particle of any kind and size.
class ParticleDrawingTest : public EngineTest {
protected:
    // The camera's pitch has the tangent 15/10, so from 15 up and 10 back it looks straight at the
    // origin, where the effects play.
    ParticleDrawingTest() {
        Screen::SetWindowSize({100, 160});
        Spawn(R"({ "position": [0, 15, -10], "rotation": [56.3, 0, 0], "Camera": { "background": "#000000" } })");
        Spawn(R"({ "position": [0, -0.5, 0], "scale": [40, 1, 40],
                   "ModelRenderer": { "model": "box", "material": "unlit", "color": "#000000" } })");
    }

    // The kind is pasted in as raw JSON members, and doubled braces stand for single ones. A life
    // of 9 seconds keeps the particle alive while frames are run.
    void WriteEffect(const std::string& name, std::string_view kind) {
        WriteAsset(
            "particles/" + name + ".json",
            fmt::format(R"({{ "local": true, "color": "#ff0000", "emitters": [{{ "burst": 1, "life": 9, {} }}] }})",
                        kind));
    }

    Ref<Object> Play(std::string_view name) {
        return Spawn(fmt::format(R"({{ "particles": "{}", "autoplay": true }})", name));
    }

    /// Just below the middle of the screen, where the floor is nearer to the camera than the origin is.
    Color Seen() {
        RunFrames(2);
        return Rendering::CaptureFrame().At(50, 76);
    }
};

TEST_F(ParticleDrawingTest, EveryKindShowsInItsColourAndTheFloorDoesNotCutIt) {
    const char* kinds[] = {
        R"("look": "Disc")", R"("look": "Dot")",   R"("look": "Disc", "facing": "Floor", "offset": [0, 0.1, 0])",
        R"("look": "Cube")", R"("model": "ball")", R"("icon": "🪙")"};
    for (const auto& kind : kinds) {
        // The subtraction gives the index only because kind is a reference into the array; a copy
        // would have an unrelated address.
        const std::string name = fmt::format("kind{}", &kind - kinds);
        WriteEffect(name, fmt::format(R"("size": 4, {})", kind));
        const Ref<Object> effect = Play(name);
        const Color seen = Seen();
        EXPECT_GT(seen.r, 0.4f) << kind;
        EXPECT_LT(seen.g, 0.1f) << kind;
        // Otherwise this particle could still colour the pixel when the next kind is tested.
        effect->Destroy();
    }
}

TEST_F(ParticleDrawingTest, DifferentEffectsShareOneDrawCall) {
    // Called for its frames, not its colour: the count must come from a scene already drawn
    // without effects.
    Seen();
    const int without = Rendering::Statistics().drawCalls;
    for (const char* name : {"blasts/explosion", "zombies/gold_death", "base/wood_break", "weapons/lightning"})
        Play(name);
    Seen();
    EXPECT_EQ(Rendering::Statistics().drawCalls, without + 1);
}

TEST_F(ParticleDrawingTest, OnACanvasItIsDrawnInTheOrderOfTheTree) {
    WriteEffect("disc", R"("look": "Disc", "size": 600)");
    const Ref<Object> canvas = Spawn(R"({ "Canvas": {}, "children": [
        { "size": [900, 900], "Image": { "color": "#0000ff" } },
        { "name": "Disc", "particles": "disc", "autoplay": true } ] })");
    EXPECT_GT(Seen().r, 0.9f);
    // As the second child the disc covers the blue image; as the first it lies beneath it.
    canvas->Find("Disc")->SetSiblingIndex(0);
    EXPECT_GT(Seen().b, 0.9f);
}

} // namespace
