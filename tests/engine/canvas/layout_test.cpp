#include "engine/assets/asset.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_test.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/text.h"

class CanvasLayout : public CanvasTest {
protected:
    /// In a box of 1000 x 600 in the screen's bottom left corner.
    void ShowInBox(const std::string& keys, const std::string& children) {
        Show(R"({"name": "Box", "anchor": "bottom-left", "size": [1000, 600], )" + keys + R"("children": [)" +
             children + "]}");
    }
};

TEST_F(CanvasLayout, ShorthandsPlaceARectangle) {
    const std::pair<std::string, Edges> cases[] = {
        {R"("sprite": "plain")", {0, 0, 1000, 600}},
        {R"("size": [200, 100])", {400, 250, 600, 350}},
        {R"("margin": [10, 20, 30, 40])", {10, 40, 970, 580}},
        {R"("anchor": "bottom", "size": 100, "offset": [0, 30])", {450, 30, 550, 130}},
        {R"("anchor": "top-right", "size": 100, "margin": 20)", {880, 480, 980, 580}},
        {R"("anchor": "top-right", "size": 100, "margin": 20, "pivot": "center")", {880, 480, 980, 580}},
        {R"("anchor": "top-stretch", "size": [500, 80], "margin": [50, 10])", {50, 510, 950, 590}},
        {R"("anchor": [0.25, 0.5], "size": 100)", {200, 250, 300, 350}},
        {R"("anchor": [0.5, 0, 1, 0.5], "pivot": [0, 1], "margin": 10)", {510, 10, 990, 290}},
    };
    for (const auto& [keys, edges] : cases) {
        ShowInBox("", R"({"name": "Plain", "children": [{"name": "It", )" + keys + "}]}");
        EXPECT_EQ(EdgesOf("It"), edges) << keys;
        Scenes::Find("Ui")->Destroy();
    }
}

TEST_F(CanvasLayout, TheReferenceSizeFitsEveryShapeOfScreen) {
    Spawn(R"({"name": "Eye", "position": [3, 18, -12], "rotation": [55, 0, 0], "Camera": {}, "children": [
        {"name": "Ui", "Canvas": {"mode": "Camera", "camera": ".."}, "children": [
            {"name": "Corner", "anchor": "top-right", "size": 100}]}]})");
    const std::pair<glm::ivec2, Vec2> cases[] = {
        {{540, 960}, {1370.25f, 2436}}, {{450, 1050}, {1125, 2625}}, {{768, 1024}, {1827, 2436}}};
    for (const auto& [screen, units] : cases) {
        Screen::SetWindowSize(screen);
        RunFrames();
        EXPECT_LT(glm::distance(Get<RectTransform>("Ui").Size(), units), 0.1f);
        EXPECT_EQ(EdgesOf("Corner")[2], screen.x);
        EXPECT_EQ(EdgesOf("Corner")[3], screen.y);
    }
}

TEST_F(CanvasLayout, AMovedObjectKeepsItsOffsetThroughResizingCopyingAndReparenting) {
    ShowInBox("", R"({"name": "It", "anchor": "top-right", "size": 100},
                     {"name": "Other", "anchor": "bottom-left", "size": 300})");
    const auto it = Scenes::Find("It");
    it->SetLocalPosition(it->LocalPosition() - Vec3(50, 0, 0));
    EXPECT_EQ(Get<RectTransform>("It").AnchoredPosition(), Vec2(-50, 0));

    it->SetActive(false);
    Get<RectTransform>("Box").SetWidth(800);
    EXPECT_EQ(EdgesOf("It"), (Edges{650, 500, 750, 600}));

    InstantiateInactive(it, Scenes::Find("Other"))->SetName("Copy");
    EXPECT_EQ(EdgesOf("Copy"), (Edges{150, 200, 250, 300}));

    it->SetActive(true);
    it->SetParent(Scenes::Find("Other"), Keep::World);
    EXPECT_EQ(EdgesOf("It"), (Edges{650, 500, 750, 600}));
    Scenes::Find("Copy", Inactive::Include)->SetParent(Scenes::Find("Box"), Keep::Local);
    EXPECT_EQ(EdgesOf("Copy"), (Edges{650, 500, 750, 600}));
}

TEST_F(CanvasLayout, ARowSharesItsRoomAndFollowsItsChildren) {
    ShowInBox(R"("RowLayout": {"padding": 20, "spacing": 10, "honourScale": true},)",
              R"({"name": "A", "size": 100}, {"name": "B", "sprite": "plain"}, {"name": "C", "size": [200, 0]},
                 {"name": "Free", "size": 50, "LayoutElement": {"ignore": true}})");
    EXPECT_EQ(EdgesOf("A"), (Edges{20, 250, 120, 350}));
    EXPECT_EQ(EdgesOf("B"), (Edges{130, 20, 770, 580}));
    EXPECT_EQ(EdgesOf("C"), (Edges{780, 20, 980, 580}));
    EXPECT_EQ(EdgesOf("Free"), (Edges{475, 275, 525, 325}));

    Scenes::Find("B")->SetActive(false);
    Scenes::Find("C")->SetSiblingIndex(0);
    RunFrames();
    EXPECT_EQ(EdgesOf("A"), (Edges{555, 250, 655, 350}));
    Scenes::Find("C")->SetLocalScale(0.5f);
    RunFrames();
    EXPECT_EQ(EdgesOf("A"), (Edges{505, 250, 605, 350}));

    // An animation's offset outlives a rebuild that leaves the slot where it was.
    Scenes::Find("A")->SetLocalPosition(Scenes::Find("A")->LocalPosition() + Vec3(0, 30, 0));
    Layouts::RebuildNow(*Scenes::Find("Box"));
    EXPECT_EQ(EdgesOf("A"), (Edges{505, 280, 605, 380}));
}

TEST_F(CanvasLayout, AFittedColumnGrowsWithWrappedTextAndNewCellsAlsoWhileHidden) {
    ShowInBox("", R"({"name": "Column", "anchor": "top", "size": [400, 0], "fit": "Height", "ColumnLayout": {},
        "children": [{"name": "Words", "Text": {"text": "Short", "size": 40}},
                     {"name": "Grid", "GridLayout": {"cell": 100, "spacing": 20},
                      "children": [{"repeat": 3, "name": "Cell${n}", "sprite": "plain"}]}]})");
    EXPECT_EQ(EdgesOf("Column"), (Edges{300, 460, 700, 600}));
    EXPECT_EQ(EdgesOf("Cell3"), (Edges{570, 460, 670, 560}));

    Get<Canvas>("Ui").SetEnabled(false);
    Instantiate(Scenes::Find("Cell1"), Scenes::Find("Grid"))->SetName("Cell4");
    RunFrames();
    EXPECT_EQ(EdgesOf("Cell4"), (Edges{330, 340, 430, 440}));

    Get<Text>("Words").SetText("A text that needs a second line");
    Layouts::RebuildNow(*Scenes::Find("Words"));
    EXPECT_EQ(Get<Text>("Words").Layout().lineCount, 2);
    EXPECT_EQ(Get<Text>("Words").Layout().fontSize, 40);
    EXPECT_EQ(EdgesOf("Column")[1], EdgesOf("Cell4")[1]);
    EXPECT_LT(EdgesOf("Column")[1], 300);
}

TEST_F(CanvasLayout, MistakesInDataAreNamed) {
    const std::pair<std::string, std::string> cases[] = {{R"("anchor": "middle")", "middle"},
                                                         {R"("sprite": "buton")", "buton"},
                                                         {R"("sprite": "button:pinkish")", "pinkish"},
                                                         {R"("sprite": "🧟🧟")", "single icon"},
                                                         {R"("sprite": {"like": "card", "radios": 3})", "radios"},
                                                         {R"("ScrollView": {})", "content"}};
    for (const auto& [keys, word] : cases)
        EXPECT_THAT([&] { Spawn("{" + keys + "}"); }, testing::ThrowsMessage<AssetError>(testing::HasSubstr(word)));
}
