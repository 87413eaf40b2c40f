#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/platform/screen.h"
#include "ui_framework/kit/kit_test.h"
#include "ui_framework/tutorial/ftue_highlight.h"

namespace {

class Highlight : public KitTest {
protected:
    Highlight() {
        // Two canvas units to a pixel.
        Screen::SetWindowSize({563, 1218});
        m_overlay = Place("ui/highlight");
        m_highlight = m_overlay->GetComponent<FTUEHighlight>();
        RunFrames();
    }

    float Alpha() const { return m_overlay->GetComponent<CanvasGroup>()->Alpha(); }

    static inline const Rect kButton{{100, 200}, {300, 280}};
    Ref<Object> m_overlay;
    Ref<FTUEHighlight> m_highlight;
};

TEST_F(Highlight, LeavesAPaddedHoleThatOnlyLetsFingersThroughWhenAsked) {
    for (const bool canClick : {true, false}) {
        m_highlight->ShowAt(kButton, {.left = 10, .top = 20, .right = 30, .bottom = 40}, canClick, "");
        RunSeconds(0.4);
        EXPECT_LT(glm::distance(m_highlight->CurrentRect().min, Vec2(190, 360)), 0.5f);
        EXPECT_LT(glm::distance(m_highlight->CurrentRect().max, Vec2(630, 580)), 0.5f);
        EXPECT_EQ(!Canvases::ObjectAt(kButton.Centre()), canClick);
        for (const Vec2& outside : {Vec2(50, 240), Vec2(400, 240), Vec2(200, 100), Vec2(200, 900)})
            EXPECT_TRUE(Canvases::ObjectAt(outside));
    }
}

TEST_F(Highlight, KeepsItsTextOnTheScreenAndCentresItAgain) {
    RectTransform& words = Part<RectTransform>(m_overlay, "Words");
    for (const float x : {10.0f, 500.0f, 256.0f}) {
        m_highlight->ShowAt({{x, 200}, {x + 50, 250}}, {}, true,
                            "A rather long explanation of what this button is for");
        RunSeconds(0.4);
        EXPECT_EQ(words.Width(), 900);
        EXPECT_GE(words.ScreenRect().min.x, 0);
        EXPECT_LE(words.ScreenRect().max.x, 563);
    }
    EXPECT_NEAR(words.ScreenRect().Centre().x, 281, 1);
}

TEST_F(Highlight, KeepsItsFrameAndItsCaptionsBackingOnTheScreenRoundAButtonInACorner) {
    for (const Vec2& corner : {Vec2(10, 10), Vec2(503, 10)}) {
        m_highlight->ShowAt({corner, corner + 50.0f}, {80, 80, 80, 80}, true, "This weapon is yours!");
        RunSeconds(0.4);
        for (const char* part : {"Frame", "Backing"}) {
            const Rect rect = Part<RectTransform>(m_overlay, part).ScreenRect();
            EXPECT_GT(std::min(rect.min.x, rect.min.y), -0.5f) << part;
            EXPECT_LT(rect.max.x, 563.5f) << part;
        }
        EXPECT_TRUE(Part<RectTransform>(m_overlay, "Frame").ScreenRect().Contains(corner + 1.0f));
    }
}

TEST_F(Highlight, EndsInTheStateLastAskedFor) {
    m_highlight->Hide();
    EXPECT_EQ(Alpha(), 0);

    m_highlight->ShowAt(kButton, {}, true, "");
    RunFrames(3);
    m_highlight->ShowAt(kButton, {}, true, "");
    RunSeconds(0.4);
    EXPECT_EQ(Alpha(), 1);

    m_highlight->Hide();
    RunFrames(10);
    m_highlight->ShowAt(kButton, {}, true, "");
    RunSeconds(1);
    EXPECT_EQ(Alpha(), 1);
    EXPECT_TRUE(Canvases::ObjectAt({5, 5}));

    m_highlight->Hide(true);
    RunSeconds(0.5);
    EXPECT_FALSE(m_overlay);
}

} // namespace
