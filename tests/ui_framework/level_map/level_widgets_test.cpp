#include "core/levels/q_level_manager.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "ui_framework/kit/kit_test.h"
#include "ui_framework/level_map/level_map_settings.h"
#include "ui_framework/views/ui_view.h"

namespace {

using testing::ElementsAre;

struct ScriptedLevel : BaseLevel {
    float completion = 0;

    float GetCompletionPercent() const override { return completion; }
};

class LevelWidgets : public KitTest {
protected:
    static QLevelManager& Levels() { return Shortcuts::LevelManager(); }

    /// In a view that grows from nothing.
    Ref<Object> Show(const std::string& children) {
        const Ref<Object> screen = Spawn(R"({"template": "ui/view", "children": [)" + children + R"(],
            "with": {"nameless": true, "show": [{"template": "ui/anim/pop_in"}]}})");
        RunFrames(3);
        screen->GetComponent<UIView>()->Show();
        return screen;
    }
};

TEST_F(LevelWidgets, TheMapShowsThePageOfTheCurrentLevel) {
    const struct {
        int level;
        bool passed;
        const char* slots;
        float fill;
    } cases[] = {{5, false, "Done5 Current6 Todo7 Todo8 ", 0.382f},
                 {5, true, "Done5 Done6 Todo7 Todo8 ", 0.382f},
                 {4, true, "Done1 Done2 Done3 Done4 ", 1}};
    Shortcuts::Get<LevelMapSettings>()->LevelCount = 4;
    for (const auto& page : cases) {
        Levels().SetCurrentLevelIndex(page.level);
        const auto map = Show(fmt::format(R"({{"template": "kit/level_map", "with": {{"passed": {}}}}})", page.passed));
        RunFrames();
        std::string slots;
        for (const Ref<Object>& slot : map->FindDescendant("Slots")->Children()) {
            const std::string number = Part<Text>(slot, "Number").GetText();
            slots += slot->Name() + number + " ";
            const bool isTagged = !Levels().GetLevelForIndex(std::stoi(number) - 1)->LevelTag().empty();
            EXPECT_EQ(bool(slot->Find("Icon")), isTagged) << number;
        }
        EXPECT_EQ(slots, page.slots);
        EXPECT_NEAR(Part<Image>(map, "Fill").FillAmount(), page.fill, 0.01f);
    }
}

TEST_F(LevelWidgets, TheBarFollowsTheLevelAndHidesItsMarkerNearTheEnds) {
    const auto screen = Show(R"({"name": "Fill", "size": [1000, 50], "Image": {},
        "LevelProgressBar": {"m_progressMask": ".", "m_marker": "Marker"},
        "children": [{"name": "Marker", "anchor": [0, 0.5], "size": 50}]})");
    ScriptedLevel level;
    Levels().SetCurrentLevel(&level);
    const RectTransform& marker = Part<RectTransform>(screen, "Marker");
    const std::tuple<float, float, float> stops[] = {{0.1f, 0, 100}, {0.5f, 1, 500}, {1, 0, 850}};
    for (const auto& [completion, scale, x] : stops) {
        level.completion = completion;
        RunSeconds(1);
        EXPECT_EQ(marker.Owner().LocalScale().x, scale);
        EXPECT_NEAR(marker.AnchoredPosition().x, x, 1);
    }
    Levels().OnLevelLoad.Invoke(&level);
    EXPECT_EQ(Part<Image>(screen, "Fill").FillAmount(), 0);
}

TEST_F(LevelWidgets, TextsNameTheLevelAndCountUpItsEarnings) {
    RunFrames();
    Levels().AddMoney(Shortcuts::MainCurrency(), 37.5f);
    Show(R"({"template": "ui/label", "LevelText": {}},
            {"template": "ui/label", "LevelText": {"m_offset": 1, "m_displayPrefix": false}},
            {"template": "ui/label", "UILevelRewardMoney": {"m_currency": "coins"}})");
    RunSeconds(0.35);
    EXPECT_THAT(Canvases::VisibleTexts(), ElementsAre("LEVEL 1", "2", "+ 0"));
    RunSeconds(0.8);
    EXPECT_THAT(Canvases::VisibleTexts(), ElementsAre("LEVEL 1", "2", "+ 37"));
}

} // namespace
