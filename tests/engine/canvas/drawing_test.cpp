#include "engine/assets/asset.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_test.h"
#include "engine/canvas/image.h"
#include "engine/render/rendering.h"
#include "engine/render/texture.h"

class CanvasDrawing : public CanvasTest {
protected:
    CanvasDrawing() { Screen::SetWindowSize({540, 960}); }

    /// Whether the picture has that colour at a point of an object, in units from its pivot.
    testing::AssertionResult Shows(std::string_view path, Vec2 point, std::string_view color) const {
        const Vec3 pixel = Scenes::Find(path)->TransformPoint({point, 0});
        const Color seen = m_picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
        if (glm::distance(seen.ToVec4(), Color::Named(color).ToVec4()) < 0.08f)
            return testing::AssertionSuccess();
        return testing::AssertionFailure() << path << " shows " << seen.ToHex() << ", not " << color;
    }

    Picture m_picture;
};

TEST_F(CanvasDrawing, AWholeScreenComesOutInOrderInAFewDraws) {
    Rendering::DrawFrame();
    const int drawsWithout = Rendering::Statistics().drawCalls;
    Instantiate(Assets::Template("canvas/upgrades"));
    RunFrames();
    m_picture = Rendering::CaptureFrame();
    EXPECT_LE(Rendering::Statistics().drawCalls - drawsWithout, 8);

    EXPECT_TRUE(Shows("Start", {-260, 100}, "go"));
    EXPECT_TRUE(Shows("Start", {0, 17}, "go.lip"));
    EXPECT_TRUE(Shows("Start", {0, 222}, "ink"));
    EXPECT_TRUE(Shows("Card4", {80, 90}, "cream"));
    EXPECT_TRUE(Shows("Card1/Bar/Fill", {-100, 0}, "sky"));
    EXPECT_TRUE(Shows("Card1/Bar/Fill", {100, 0}, "panel.lip"));
    EXPECT_TRUE(Shows("Close/Cross", {0, 0}, "white"));
    EXPECT_TRUE(Shows("Card3/Tile/Icon", {0, 0}, "#f44336"));
}

TEST_F(CanvasDrawing, FillsGradientsGroupsAndOutlinesReachThePicture) {
    Show(R"({"name": "Back", "Image": {"color": "sky"}},
        {"name": "Pie", "size": 300, "offset": [0, 900], "Image": {"sprite": "circle:go", "fill": "Clockwise", "fillAmount": 0.75}},
        {"name": "Fade", "size": 300, "offset": [0, 500], "Image": {"gradient": ["white", "black"]}},
        {"name": "Letter", "size": 0, "Text": {"text": "I", "size": 400}},
        {"name": "Ghost", "size": 300, "offset": [0, -500], "CanvasGroup": {"alpha": 0.5}, "sprite": "plain:black"},
        {"name": "Still", "size": 300, "offset": [0, -900], "sprite": "models/box:silhouette:alarm"})");
    m_picture = Rendering::CaptureFrame();
    EXPECT_TRUE(Shows("Pie", {-60, -60}, "go"));
    EXPECT_TRUE(Shows("Pie", {-60, 60}, "sky"));
    EXPECT_TRUE(Shows("Pie", {140, 140}, "sky"));
    EXPECT_TRUE(Shows("Fade", {0, 75}, "white*0.75"));
    EXPECT_TRUE(Shows("Letter", {0, 0}, "white"));
    EXPECT_TRUE(Shows("Letter", {0, -185}, "ink"));
    EXPECT_TRUE(Shows("Letter", {0, 195}, "sky"));
    EXPECT_TRUE(Shows("Ghost", {0, 0}, "sky*0.5"));
    EXPECT_TRUE(Shows("Still", {0, 0}, "alarm"));
}

TEST_F(CanvasDrawing, AModelSortsAndIsClippedAmongImagesOnEitherKindOfScreenCanvas) {
    for (const std::string mode : {"Overlay", "Camera"}) {
        const auto eye = Spawn(R"({"name": "Eye", "Camera": {}, "children": [
            {"name": "Wall", "position": [0, 0, 2], "scale": [9, 9, 1], "model": "box"},
            {"name": "Ui", "Canvas": {"camera": "..", "mode": ")" +
                               mode + R"("}, "sprite": "plain:sky", "children": [
                {"name": "Window", "size": 400, "RectClip": {}, "children": [
                    {"name": "Model", "scale": [900, 900, 50], "ModelRenderer": {"model": "ball", "material": "unlit", "color": "alarm"}},
                    {"name": "Badge", "size": 100, "sprite": "plain:gold"}]}]}]})");
        RunFrames();
        const Picture picture = Rendering::CaptureFrame();
        const auto at = [&](int x) { return picture.At(270 + x, 480).ToHex(); };
        EXPECT_EQ(at(0), Color::Named("gold").ToHex()) << mode;
        EXPECT_EQ(at(60), Color::Named("alarm").ToHex()) << mode;
        EXPECT_EQ(at(100), Color::Named("sky").ToHex()) << mode;

        Scenes::Find("Window")->GetOrAddComponent<CanvasGroup>()->SetAlpha(0.4f);
        const Color faded = Rendering::CaptureFrame().At(330, 480);
        EXPECT_EQ(faded.ToHex(), Color::Named("sky").ToHex()) << mode << ": it cannot fade, so it has gone";
        eye->Destroy();
    }
}

TEST_F(CanvasDrawing, TheWorldHidesAWorldCanvasUnlessItIsAlwaysOnTop) {
    Spawn(R"({"name": "Eye", "Camera": {}})");
    Spawn(
        R"({"position": [0, 0, 5], "scale": 2, "ModelRenderer": {"model": "ball", "material": "unlit", "color": "alarm"}})");
    for (const auto& [onTop, color] : {std::pair("false", "alarm"), std::pair("true", "go")}) {
        Spawn(std::string(R"({"position": [0, 0, 9], "size": 9, "sprite": "plain:go",
                              "Canvas": {"mode": "World", "alwaysOnTop": )") +
              onTop + "}}");
        const Picture picture = Rendering::CaptureFrame();
        EXPECT_EQ(picture.At(270, 480).ToHex(), Color::Named(color).ToHex());
        EXPECT_EQ(picture.At(10, 480).ToHex(), Color::Named("go").ToHex());
    }
}

TEST_F(CanvasDrawing, AnOwnMaterialWorksOnWhatTheElementWouldDraw) {
    Instantiate(Assets::Template("canvas/gallery"));
    RunFrames();
    m_picture = Rendering::CaptureFrame();
    EXPECT_TRUE(Shows("Shining", {-55, 0}, "violet"));
    EXPECT_TRUE(Shows("Shining", {0, 0}, "#dbc2fb"));
}

TEST_F(CanvasDrawing, ASlicedTextureKeepsItsBorderAndAMissingOneShowsNothing) {
    constexpr int kSide = 32, kBorder = 12;
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < kSide * kSide; ++i) {
        const std::uint8_t light = i % kSide < kBorder ? 0 : 255;
        pixels.insert(pixels.end(), {light, light, light, 255});
    }
    const auto texture = Texture::Create({kSide, kSide});
    texture->SetPixels(pixels);
    Show(R"({"sprite": "plain:sky"},
            {"name": "Frame", "anchor": "left", "size": 600, "sprite": {"like": "texture", "border": 14}})");
    Get<Image>("Frame").SetTexture(texture);
    m_picture = Rendering::CaptureFrame();
    EXPECT_TRUE(Shows("Frame", {5, 0}, "black"));
    EXPECT_TRUE(Shows("Frame", {40, 0}, "white"));

    texture->Release();
    RunFrames();
    m_picture = Rendering::CaptureFrame();
    EXPECT_TRUE(Shows("Frame", {40, 0}, "sky"));
}

TEST_F(CanvasDrawing, TheWorldIsNotDrawnUnderAWallNorAgainUnderAVeilWhileTimeStandsStill) {
    Spawn(R"({"name": "Eye", "Camera": {"background": "black"}, "children": [
        {"name": "Ball", "position": [0, 0, 5], "ModelRenderer": {"model": "ball", "material": "unlit", "color": "alarm"}}]})");
    const auto drawsWorld = [this] {
        m_picture = Rendering::CaptureFrame();
        return Rendering::Statistics().drewWorld;
    };
    const std::pair<std::string, bool> covers[] = {
        {R"("color": "sky")", false},
        {R"("gradient": ["sky", "panel"])", false},
        {R"("color": "sky@0.99")", true},
        {R"("gradient": ["sky", "panel@0.9"])", true},
        {R"("sprite": "panel")", true},
        {R"("sprite": "coin")", true},
        {R"("fill": "FromLeft", "fillAmount": 0.9)", true},
    };
    for (const auto& [cover, shows] : covers) {
        const auto root = Show(R"({"name": "Cover", "anchor": "stretch", "Image": {)" + cover + "}}");
        EXPECT_EQ(drawsWorld(), shows) << cover;
        Get<RectTransform>("Cover").Owner().SetLocalRotation(Math::Euler({0, 0, 1}));
        EXPECT_TRUE(drawsWorld()) << cover;
        root->Destroy();
    }

    Show(R"({"name": "Veil", "anchor": "stretch", "Image": {"color": "white@0.8"}})");
    const auto seen = [&] { return m_picture.At(270, 480).ToHex(); };
    EXPECT_TRUE(drawsWorld() && drawsWorld()) << "time runs";
    const std::string dimmed = seen();
    Time::SetScale(0);
    RunFrames();
    EXPECT_TRUE(drawsWorld());
    RunFrames(10);
    EXPECT_FALSE(drawsWorld());
    EXPECT_EQ(seen(), dimmed);

    const auto ball = Scenes::Find("Ball");
    ball->SetActive(false);
    EXPECT_TRUE(drawsWorld()) << "something has gone";
    EXPECT_NE(seen(), dimmed);
    ball->SetActive(true);
    EXPECT_TRUE(drawsWorld() && !drawsWorld());
    Scenes::Find("Eye")->Rotate({0, 90, 0});
    EXPECT_TRUE(drawsWorld()) << "the camera has turned";
}
