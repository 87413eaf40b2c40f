/*
 * Draws small scenes through the engine and judges them by the pixels, draw counts and errors that
 * come back. The fixture owns the window size and a camera above the floor; Box puts geometry
 * under that camera, and Seen captures a new frame and returns the colour at one point of the
 * floor. A test therefore changes the scene and looks again, and the picture has to follow the
 * change at once. Where a test writes its own shader, model or material, it does so before
 * anything loads it by name. Time passes in the engine where a test runs frames or seconds; a
 * capture alone does not stand for that.
 */
#include "engine/animation/crowd_animator.h"
#include "engine/base/time.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/draw_host.h"
#include "engine/render/gl/gl_context.h"
#include "engine/render/gl/gl_objects.h"
#include "engine/render/gl/gl_pipeline.h"
#include "engine/render/laser_beam.h"
#include "engine/render/material.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "engine/render/render_system.h"
#include "engine/render/texture.h"
#include "support/engine_test.h"

namespace {

constexpr Color kRed{1, 0, 0};
constexpr Color kGreen{0, 1, 0};
constexpr Color kBlue{0, 0, 1};

// Compares red, green and blue as one distance and ignores alpha, so a test that cares about alpha
// has to check it separately. An error of 0.02 in two channels gives about 0.028 and passes, while
// the same error in all three gives about 0.035 and fails.
MATCHER_P(LooksLike, wanted, "looks like " + wanted.ToHex()) {
    *result_listener << "it is " << arg.ToHex();
    return glm::distance(Vec3(arg.ToVec4()), Vec3(wanted.ToVec4())) < 0.03f;
}

/// A camera that looks straight down on ten by sixteen metres of floor, at ten pixels a metre, on black.
class RenderingTest : public EngineTest {
protected:
    // The orthographic size is half the height of the view: 160 pixels over 2 * 8 metres give the
    // ten pixels a metre. Points from -5 to 5 in x and from -8 to 8 in z are in view; anything
    // beyond them has no pixel to look at.
    RenderingTest() {
        Screen::SetWindowSize({100, 160});
        m_camera = Spawn(R"({"position": [0, 20, 0], "rotation": [90, 0, 0],
                             "Camera": {"orthographic": true, "orthographicSize": 8, "background": "black"}})")
                       ->GetComponent<Camera>();
    }

    // The colour goes on the renderer and not on the loaded material, so boxes that name the same
    // material can still differ in colour. The unlit default shows its colour without any sun,
    // which lets tests compare it directly.
    Ref<ModelRenderer> Box(Vec3 position, Color color, const char* material = "unlit", Vec3 scale = Vec3(1)) {
        const Ref<Object> object = Object::Create("Box");
        object->SetPosition(position);
        object->SetLocalScale(scale);
        const Ref<ModelRenderer> renderer = object->AddComponent<ModelRenderer>();
        renderer->SetModel(Assets::Load<Model>("box"));
        renderer->SetMaterial(Assets::Load<Material>(material));
        renderer->SetColor(color);
        return renderer;
    }

    /// Draws a frame.
    Color Seen(float x, float z) {
        // The point lies on the floor, but the camera looks straight down without perspective, so
        // a thing at any height above that point lands on the same pixel. For example, x = -2
        // falls in column 50 - 20 = 30.
        const Vec3 pixel = m_camera->WorldToScreenPoint({x, 0, z});
        return Rendering::CaptureFrame().At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }

    Ref<Camera> m_camera;
};

TEST_F(RenderingTest, TheNumberOfPosesMakesNoDriverCompileAgain) {
    // Nothing is drawn in this test, so the context that the texture needs is asked for outright.
    GlContext::Require();
    for (const int rows : {1, 2, 3, 8}) {
        const PoseTable poses{1, std::vector<Vec4>(std::size_t{3} * rows)};
        const glm::ivec2 size = GlTexture::Of(poses).size;
        EXPECT_GE(size.y, rows);
        // A height that is no power of two for any number of rows keeps this property of the
        // texture the same however many poses there are. One row therefore needs a height of at
        // least 3, since 1 and 2 are both powers of two, and eight rows need at least 9.
        EXPECT_FALSE(std::has_single_bit(static_cast<unsigned>(size.y))) << rows << " rows";
    }
}

TEST_F(RenderingTest, TheShadeIsDarkerAndBluerAndFogHidesTheDistance) {
    Spawn(R"({"rotation": [45, 90, 0], "Sun": {}})");
    Box({0, -0.5f, 0}, {0.8f, 0.8f, 0.8f}, "lit", {20, 1, 20});
    // The sun shines along +x and down at 45 degrees, so a shadow moves one metre in x for each
    // metre it falls. From (-2, 3) it reaches the floor at x = -2 + 3 = 1, clear of the box
    // itself, which is why (1, 0) is in the shade and (1, 4) is not.
    const Ref<ModelRenderer> caster = Box({-2, 3, 0}, kRed, "lit");
    const Color sunlit = Seen(1, 4);
    const Color shade = Seen(1, 0);
    EXPECT_LT(shade.r, sunlit.r * 0.7f);
    EXPECT_GT(shade.b, shade.r);
    EXPECT_GT(sunlit.r, sunlit.b);

    // The shadow stays where it was, as -9 + 10 is 1 again, but the box is now left of the view,
    // which ends at x = -5. Culling casters by what the camera sees would lose this shadow.
    caster->Owner().SetPosition({-9, 10, 0});
    EXPECT_THAT(Seen(1, 0), LooksLike(shade)) << "a caster out of view";
    caster->castShadows = false;
    EXPECT_THAT(Seen(1, 0), LooksLike(sunlit));

    // The floor is 20 metres below the camera, halfway from 10 to 30, so the fog takes (20 - 10) /
    // (30 - 10) = 0.5 of the colour.
    Spawn(R"({"EnvironmentSettings": {"fog": true, "fogColor": "#0000ff", "fogStart": 10, "fogEnd": 30}})");
    EXPECT_THAT(Seen(1, 4), LooksLike((sunlit + kBlue) * 0.5f));
}

TEST_F(RenderingTest, ShadowsDrawnInMemoryAreTheDriversAndLeaveNoTrail) {
    Screen::SetWindowSize({400, 640});
    Spawn(R"({"rotation": [40, 70, 0], "Sun": {}})");
    Box({0, -0.5f, 0}, Color::White(), "lit", {20, 1, 20});
    // Awkward casters: a thin, tilted one that is longer than the view, and below it one with a
    // negative scale, which mirrors it and so turns the winding of its triangles.
    Box({-3, 1, 5}, kGreen, "lit", {0.2f, 2, 30})->Owner().SetRotation(Math::Euler({0, 25, 10}));
    Box({-4, 1, -5}, kBlue, "lit", {-1, 2, 1});
    Box({-40, 36, -17}, kBlue, "lit", Vec3(2)); // Nearer to the sun than the map reaches.
    const Ref<Object> walker = Spawn(R"({"scale": 2, "model": "zombies/normal"})");

    // Both ways of drawing go through the same four places and end in the same pose at 0, with a
    // frame drawn at each. Shadow left behind from an earlier place would show up in the last
    // picture as a difference.
    const auto lastOfAWalk = [&](ShadowDrawing drawing) {
        Rendering::Settings().shadowDrawing = drawing;
        for (const float step : {-9.0f, -3.0f, 2.0f, 0.0f}) {
            walker->SetPosition({step, 0, step});
            walker->FindDescendant("ArmR")->SetLocalRotation(Math::Euler({step * 10 - 80, 0, 0}));
            Rendering::DrawFrame();
        }
        return Rendering::CaptureFrame();
    };
    // Looks at every fourth entry, which is the red channel, and counts a pixel when it is off by
    // more than 24 steps. Both pictures must have the same size, because the second is indexed by
    // the length of the first.
    const auto differingPixels = [](const Picture& one, const Picture& other) {
        int count = 0;
        for (std::size_t red = 0; red < one.pixels.size(); red += 4)
            count += std::abs(one.pixels[red] - other.pixels[red]) > 24;
        return count;
    };
    const Picture byDriver = lastOfAWalk(ShadowDrawing::ByDriver);
    // At most 19 of the 400 * 640 = 256,000 pixels may differ, which leaves room for single pixels
    // along the shadows' edges.
    EXPECT_LT(differingPixels(byDriver, lastOfAWalk(ShadowDrawing::InMemory)), 20);
    // Without a shadow map the picture must change a great deal. This shows that the comparison
    // above had plenty of shadow to compare and did not pass on two pictures without any.
    Rendering::Settings().shadowMapSize = 0;
    EXPECT_GT(differingPixels(byDriver, Rendering::CaptureFrame()), 20'000);
}

TEST_F(RenderingTest, MergedSceneryFollowsEveryChange) {
    const Ref<ModelRenderer> box = Box({0, 0, 0}, kRed, "lit");
    EXPECT_GT(Seen(0, 0).r, 0.9f);
    box->SetEnabled(false);
    EXPECT_THAT(Seen(0, 0), LooksLike(Color::Black()));
    box->SetEnabled(true);
    box->SetColor(kGreen);
    box->Owner().SetPosition({3, 0, 0});
    const Color instanced = Seen(3, 0);
    EXPECT_GT(instanced.g, 0.9f);
    // A hundred frames without a change give the renderer time to go over to its other way of
    // drawing things that stand still. The colour must not tell the two apart.
    for (int i = 0; i < 100; ++i)
        Rendering::DrawFrame();
    EXPECT_THAT(Seen(3, 0), LooksLike(instanced)) << "merged again";
    EXPECT_THAT(Seen(0, 0), LooksLike(Color::Black()));
    // The box is symmetrical, so mirroring it covers the same pixels. What could change is the
    // winding of its triangles, and with it which faces are drawn and how they are lit.
    box->Owner().SetLocalScale({-1, 1, 1});
    EXPECT_THAT(Seen(3, 0), LooksLike(instanced)) << "mirrored";
    box->Owner().SetLayer(8);
    m_camera->cullingMask = LayerMask::All().Without(8);
    EXPECT_THAT(Seen(3, 0), LooksLike(Color::Black()));
}

// The first frame gives the cost of one box. The 49 boxes added to it differ in place, colour and
// a material value, and must raise the triangles to 50 times that cost without another draw call.
// The 49 gold ones stand at x = 500, so they must add neither.
TEST_F(RenderingTest, ThingsThatDifferOnlyPerInstanceShareADrawAndTheUnseenAreCulled) {
    Box({0, 0, 0}, kRed, "lit")->SetFlash(1);
    Rendering::DrawFrame();
    const DrawStatistics one = Rendering::Statistics();
    for (int i = 1; i < 50; ++i) {
        const Ref<ModelRenderer> box = Box({i * 0.08f, 0, 4}, {0, i / 50.0f, 0}, "lit");
        box->OwnMaterial()->SetFloat("_FreezePercent", 0.5f);
        Box({500, 0, i}, kRed, "gold");
    }
    // This capture must come before the counts below, as they describe the last frame drawn. White
    // also shows that the flash of the first box stays its own among the others.
    EXPECT_THAT(Seen(0, 0), LooksLike(Color::White()));
    EXPECT_EQ(Rendering::Statistics().drawCalls, one.drawCalls);
    EXPECT_EQ(Rendering::Statistics().triangles, one.triangles * 50);
}

TEST_F(RenderingTest, AHitFlashesAndFadesInRealTime) {
    const Ref<ModelRenderer> box = Box({0, 0, 0}, kRed);
    // The same RunSeconds(0.2) must end the flash at a time scale of 1 and at a tenth of it, so
    // slow motion must not stretch the fade.
    for (const float timeScale : {1.0f, 0.1f}) {
        Time::SetScale(timeScale);
        RunSeconds(1);
        box->Values().SetFloat("_LastDamageTime", Time::Now());
        EXPECT_THAT(Seen(0, 0), LooksLike(Color::White())) << timeScale;
        RunSeconds(0.2);
        EXPECT_THAT(Seen(0, 0), LooksLike(kRed)) << timeScale;
    }
}

TEST_F(RenderingTest, AValueComesFromTheRendererThenTheMaterialThenTheGlobalsThenTheShader) {
    // The comment behind the uniform is its default, which the engine has to read: GLSL itself
    // leaves a uniform that nobody sets at zero. The shader ignores the renderer's colour, so the
    // red given to the boxes below does not show.
    WriteAsset("shaders/flat.glsl", R"(
        #ifdef VERTEX
        void main() { gl_Position = ToClip(ReadVertex().world); }
        #else
        uniform vec4 _Paint; // = 1 1 1 1
        void main() { o_color = _Paint; }
        #endif)");
    WriteAsset("materials/flat.json", R"({"shader": "flat"})");
    const Ref<ModelRenderer> box = Box({0, 0, 0}, kRed, "flat");
    Box({3, 0, 0}, kRed, "flat");
    EXPECT_THAT(Seen(0, 0), LooksLike(Color::White()));
    Rendering::Globals().SetColor("_Paint", kRed);
    EXPECT_THAT(Seen(0, 0), LooksLike(kRed));
    box->OwnMaterial()->SetColor("_Paint", kGreen);
    EXPECT_THAT(Seen(0, 0), LooksLike(kGreen));
    box->Values().SetColor("_Paint", kBlue);
    EXPECT_THAT(Seen(0, 0), LooksLike(kBlue));
    // The second box uses the same material by name and still shows the global value, so neither
    // OwnMaterial nor Values of the first box reached beyond it.
    EXPECT_THAT(Seen(3, 0), LooksLike(kRed));
}

TEST_F(RenderingTest, TransparentThingsGoByLayerThenOrderThenDistance) {
    const Ref<ModelRenderer> near = Box({0, 5, 0}, kRed, "transparent");
    const Ref<ModelRenderer> far = Box({0, 0, 0}, kGreen, "transparent");
    EXPECT_THAT(Seen(0, 0), LooksLike(kRed));
    // Each step sets a stronger rule against the weaker one before it: the order lifts the lower
    // box over the nearer one, and then the layer lifts the nearer one back although its order is
    // the smaller.
    far->sortingOrder = 1;
    EXPECT_THAT(Seen(0, 0), LooksLike(kGreen));
    near->sortingLayer = SortingLayer::WorldUi;
    EXPECT_THAT(Seen(0, 0), LooksLike(kRed));
    // An opaque box at height 9 is nearer to the camera than both, and hides them by depth
    // whatever their layer and order are.
    Box({0, 9, 0}, kBlue);
    EXPECT_THAT(Seen(0, 0), LooksLike(kBlue));
}

TEST_F(RenderingTest, AJointedModelIsDrawnAsItsJointObjectsStand) {
    WriteAsset("models/crane.json", R"({"joints": [{"name": "Hook", "at": [0, 1, 0]}],
                                        "parts": [{"box": 1, "joint": "Hook", "at": [0, 1, 0], "color": "#ff0000"}]})");
    const Ref<Object> crane = Spawn(R"({"position": [100, 0, 0], "model": "crane", "material": "unlit"})");
    // The root stands at x = 100, far out of view, and only the joint is brought in. The part sits
    // exactly on its joint, so it must appear at (2, 3), neither drawn nor culled by where the
    // root is.
    crane->FindDescendant("Hook")->SetPosition({2, 1, 3});
    EXPECT_THAT(Seen(2, 3), LooksLike(kRed));
}

TEST_F(RenderingTest, ACrowdIsOneDrawWithAPoseAndTintEach) {
    WriteAsset("models/slider.json", R"({"joints": [{"name": "Body"}], "parts": [{"box": 1, "joint": "Body"}]})");
    WriteAsset("animations/slider.json", R"({"clips": [
        {"name": "Left", "length": 1, "loop": true, "tracks": [{"joint": "Body", "move": [-2, 0, 0]}]},
        {"name": "Right", "length": 1, "loop": true, "tracks": [{"joint": "Body", "move": [2, 0, 0]}]}]})");
    const auto figure = [this](float z, Color tint) {
        const Ref<Object> object =
            Spawn(R"({"model": "slider", "material": "unlit", "CrowdAnimator": {"clips": "slider"}})");
        object->SetPosition({0, 0, z});
        object->GetComponent<Renderer>()->SetColor(tint);
        return object->GetComponent<CrowdAnimator>();
    };
    figure(-4, kRed);
    Rendering::DrawFrame();
    const int drawsOfOne = Rendering::Statistics().drawCalls;
    figure(0, kGreen)->Play(1);
    // Half a second into a fade of one second, the figure is halfway from -2 to 2 and so stands at
    // x = 0. That is why (-2, 4), where its first clip had it, must be black.
    figure(4, kBlue)->CrossFade(1, 1);
    RunSeconds(0.5);
    EXPECT_THAT(Seen(-2, -4), LooksLike(kRed));
    EXPECT_THAT(Seen(2, 0), LooksLike(kGreen));
    EXPECT_THAT(Seen(0, 4), LooksLike(kBlue));
    EXPECT_THAT(Seen(-2, 4), LooksLike(Color::Black()));
    EXPECT_EQ(Rendering::Statistics().drawCalls, drawsOfOne);
}

TEST_F(RenderingTest, AnInstancedDrawCarriesAValueEachAndLastsOneFrame) {
    const Ref<Material> material = Material::Create("unlit");
    material->SetMainColor(kRed);
    const Mat4 places[] = {Math::Compose({-2, 0, 0}, {}, Vec3(1)), Math::Compose({2, 0, 0}, {}, Vec3(1))};
    const float flashes[] = {0, 1};
    Rendering::DrawInstanced(*Assets::Load<Model>("box"), *material, places, 0, {"_Flash", flashes});
    EXPECT_THAT(Seen(-2, 0), LooksLike(kRed));
    // Both looks capture the picture anew and still find the instances, so a capture does not use
    // them up. They go once RunFrames has run the engine's own frame.
    EXPECT_THAT(Seen(2, 0), LooksLike(Color::White()));
    RunFrames();
    EXPECT_THAT(Seen(2, 0), LooksLike(Color::Black()));
}

TEST_F(RenderingTest, APictureWaitsForTheDriverAndShowsTheSceneAsItWas) {
    const Ref<ModelRenderer> box = Box({0, 0, 0}, kGreen, "unlit", Vec3(30, 1, 30));
    const Ref<Material> copy = Material::Create("passes/copy");
    const Ref<RenderTexture> pictures[] = {RenderTexture::Create({8, 8}), RenderTexture::Create({8, 8})};
    // Each picture is overwritten ten times. Round 18 is the last to reach the first picture, with
    // red, and round 19 the last to reach the second, with blue.
    for (int i = 0; i < 20; ++i) {
        box->SetColor(i % 2 == 0 ? kRed : kBlue);
        m_camera->targetTexture = RenderTexture::GetTemporary({8, 8});
        m_camera->Render();
        Rendering::Blit(m_camera->targetTexture, pictures[i % 2], *copy);
        RenderTexture::ReleaseTemporary(m_camera->targetTexture);
    }
    // The box is gone before any pixel is read, so the colours below can come only from the scene
    // as it was noted at each Render.
    box->Owner().Destroy();
    RunFrames(2);
    EXPECT_EQ(GlContext::Generation(), 0);
    // Of 20 renders and 20 copies four are still waiting, as many as the last render and the last
    // copy for each of the two pictures need.
    EXPECT_EQ(RenderSystem::Get().pendingPictures.Count(), 4u);
    EXPECT_THAT((Picture{{8, 8}, pictures[0]->ReadPixels()}.At(4, 4)), LooksLike(kRed));
    EXPECT_THAT((Picture{{8, 8}, pictures[1]->ReadPixels()}.At(4, 4)), LooksLike(kBlue));
}

TEST_F(RenderingTest, AnOutlineSurroundsAPreviewAndLeavesTheRestClear) {
    Box({0, 0, 0}, kGreen, "unlit", Vec3(8));
    m_camera->background = Color::Clear();
    // The square target shows 16 metres on 32 pixels, so the box of 8 metres covers columns 8 to
    // 23. An outline of 3 pixels fills columns 5 to 7: column 6 must be ink, and column 3 lies
    // beyond it.
    m_camera->targetTexture = RenderTexture::Create({32, 32});
    m_camera->Render();
    const Ref<RenderTexture> outlined = RenderTexture::Create({32, 32});
    for (const char* shader : {"Hidden/UI_3D_Outline_High", "Hidden/UI_3D_Outline_Low"}) {
        const Ref<Material> outline = Material::Create(shader);
        outline->SetFloat("_OutlineSize", 3);
        Rendering::Blit(m_camera->targetTexture, outlined, *outline);
        const Picture picture{{32, 32}, outlined->ReadPixels()};
        EXPECT_THAT(picture.At(16, 16), LooksLike(kGreen));
        EXPECT_THAT(picture.At(6, 16), LooksLike(Color::Named("ink")));
        EXPECT_EQ(picture.At(3, 16).a, 0);
    }
}

TEST_F(RenderingTest, ATextureShowsItsLatestPixelsWithRowZeroAtTheBottom) {
    const Ref<Texture> texture = Texture::Create({1, 2}, {.smooth = false});
    // One column of two rows, red first and then green. The quad is 8 metres wide and lies flat,
    // so row 0 covers the half with negative z. Without smoothing each half has one pure colour.
    texture->SetPixels(std::vector<std::uint8_t>{255, 0, 0, 255, 0, 255, 0, 255});
    Spawn(R"({"rotation": [90, 0, 0], "scale": 8, "model": "quad", "material": "unlit"})")
        ->GetComponent<Renderer>()
        ->Values()
        .SetTexture("_MainTex", texture);
    EXPECT_THAT(Seen(0, -2), LooksLike(kRed));
    texture->SetPixels({0, 1}, {1, 1}, std::vector<std::uint8_t>{0, 0, 255, 255});
    EXPECT_THAT(Seen(0, 2), LooksLike(kBlue));
    // The old pixels keep their places and the new column comes in black, so the lower left stays
    // red while the lower right turns black.
    texture->Resize({2, 2});
    EXPECT_THAT(Seen(-2, -2), LooksLike(kRed));
    EXPECT_THAT(Seen(2, -2), LooksLike(Color::Black()));
}

TEST_F(RenderingTest, TheSkyLiesBehindEverything) {
    WriteAsset("materials/dusk.json", R"({"shader": "sky", "color": "#ff0000", "values": {"_TopColor": "#0000ff"}})");
    Spawn(R"({"EnvironmentSettings": {"sky": "dusk"}})");
    m_camera->background.reset();
    // The box is 170 metres below the camera and still has to cover the sky. Without perspective
    // it keeps its full ten pixels.
    Box({0, -150, 0}, kGreen);
    EXPECT_THAT(Seen(0, 7.9f), LooksLike(kBlue));
    EXPECT_THAT(Seen(0, -7.9f), LooksLike(kRed));
    EXPECT_THAT(Seen(0, 0), LooksLike(kGreen));
}

TEST_F(RenderingTest, AHostDrawsItsOwnRenderersClippedSmoothedAndWithFreshDepth) {
    // An overlay is laid out in pixels, so (50, 80) is the middle of the window. The front box
    // covers columns 10 to 90. The one behind is then drawn over it, which works because the depth
    // was cleared, but only up to column 50, where the clip ends. The third box also belongs to
    // the root but is not drawn by the panel, so it must not show until the host is removed.
    struct Panel final : DrawHost {
        Ref<Renderer> front, behind;
        Placement HostPlacement() const override { return {.overlay = true}; }
        void DrawHosted(DrawContext& context) override {
            context.DrawRenderer(*front);
            context.SetClip(ClipRect{{0, 0}, {50, 160}});
            context.ClearDepth();
            context.DrawRenderer(*behind);
        }
    } panel;
    const Ref<Object> root = Object::Create("Panel");
    panel.front = Box({50, 80, -500}, kRed, "unlit", Vec3(80));
    panel.behind = Box({50, 80, 500}, kGreen, "unlit", Vec3(80));
    for (const Ref<Renderer>& renderer : {panel.front, panel.behind, Ref<Renderer>(Box({0, 0, 7}, kBlue))})
        renderer->Owner().SetParent(root);
    Rendering::AddHost(panel, *root);
    EXPECT_THAT(Seen(-2, 0), LooksLike(kGreen));
    EXPECT_THAT(Seen(2, 0), LooksLike(kRed));
    EXPECT_THAT(Seen(0, 7), LooksLike(Color::Black()));

    // Its right edge now halves a column of pixels.
    panel.front->Owner().SetPosition({50.5f, 80, -500});
    Rendering::Settings().antiAliasing = AntiAliasing::Multisample;
    // The edge lies at 50.5 + 40 = 90.5, so half of column 90 is red on black, and with several
    // samples a pixel that comes to about 0.5.
    EXPECT_NEAR(Rendering::CaptureFrame().At(90, 80).r, 0.5f, 0.1f);
    EXPECT_THAT(Seen(-2, 0), LooksLike(kGreen));

    Rendering::RemoveHost(panel);
    EXPECT_THAT(Seen(0, 7), LooksLike(kBlue));
}

TEST_F(RenderingTest, BloomSpreadsOnlyFromWhatIsBrightAtEveryTierAndAntiAliasing) {
    Box({0, 0, 5}, Color::White(), "unlit", Vec3(2));
    Box({0, 0, -5}, {0.7f, 0.7f, 0.7f}, "unlit", Vec3(2));
    // The white box ends at x = 1, so this point lies a quarter of a metre outside it and is black
    // until the bloom reaches it.
    EXPECT_THAT(Seen(1.25f, 5), LooksLike(Color::Black()));
    Spawn(R"({"Bloom": {"intensity": 2}})");
    for (const auto& [tier, smoothing] :
         {std::pair{1, AntiAliasing::Off}, {2, AntiAliasing::Filter}, {3, AntiAliasing::Multisample}}) {
        Rendering::Settings() = {tier, smoothing};
        EXPECT_GT(Seen(1.25f, 5).r, 0.05f) << tier;
        EXPECT_THAT(Seen(1.25f, -5), LooksLike(Color::Black())) << tier;
    }
}

TEST_F(RenderingTest, ATrailFollowsFadesAndIsForgottenInThePool) {
    const Ref<Object> bullet = Spawn(R"({"TrailRenderer": {"time": 0.5, "width": 1, "colors": "#ff0000"}})");
    const auto fly = [&] {
        for (int x = -4; x <= 4; ++x) {
            bullet->SetPosition({x, 0, 0});
            RunFrames();
        }
    };
    fly();
    EXPECT_THAT(Seen(-2, 0), LooksLike(kRed));
    RunSeconds(0.6);
    EXPECT_THAT(Seen(-2, 0), LooksLike(Color::Black()));
    fly();
    // The second flight is still fresh here. Switching the object off and on, as a pool does, must
    // drop its trail before its time is up.
    bullet->SetActive(false);
    bullet->SetActive(true);
    EXPECT_THAT(Seen(2, 0), LooksLike(Color::Black()));
}

TEST_F(RenderingTest, ALaserShowsOnlyWhileFiringAndStopsAtItsHit) {
    const Ref<LaserBeam> laser =
        Spawn(R"({"LineRenderer": {"width": 1}, "LaserBeam": {"line": "."}})")->GetComponent<LaserBeam>();
    EXPECT_THAT(Seen(0, 2), LooksLike(Color::Black()));
    laser->SetFiring(true);
    EXPECT_THAT(Seen(0, 6), LooksLike(Color::White()));
    laser->SetHit(Vec3(0, 1, 4));
    // No engine frame runs between the hit and the look at it, so the line is redrawn by hand.
    laser->Redraw();
    EXPECT_THAT(Seen(0, 2), LooksLike(Color::White()));
    EXPECT_THAT(Seen(0, 6), LooksLike(Color::Black()));
}

TEST_F(RenderingTest, EveryMaterialsShaderCompilesAndABrokenOneIsNamed) {
    using namespace ShaderVariant;
    // Returns the error's text, or an empty text when the shader compiles, so that a failed
    // expectation shows what the driver said.
    const auto compile = [](const Material& material, unsigned variant) {
        try {
            GlPipeline::Compile(material.GetShader(), variant,
                                {material.Keywords().begin(), material.Keywords().end()});
            return std::string();
        } catch (const std::exception& error) {
            return std::string(error.what());
        }
    };
    for (const std::string& name : Assets::List("materials"))
        EXPECT_EQ(compile(*Assets::Load<Material>(name), Stream | Shadowed | Textured | Dissolve), "") << name;
    WriteAsset("shaders/broken.glsl", "void main() { nonsense; }");
    // The message must name the shader's file, as it is the only hint to where the mistake is.
    EXPECT_THAT(compile(*Material::Create("broken"), Stream), testing::HasSubstr("shaders/broken.glsl"));
}

} // namespace
