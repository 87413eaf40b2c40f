#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "support/game_test.h"
#include "ui_framework/transitions/screen_transition_handler.h"

namespace {

using ScreenTransition = GameTest;

TEST_F(ScreenTransition, KeepsItsTimelineInAPausedGameAndRefusesASecond) {
    const auto handler = Shortcuts::Get<ScreenTransitionHandler>();
    Time::SetScale(0);
    RunFrames();
    const float start = Time::UnscaledNow();
    std::vector<float> moments;
    const auto note = [&] { moments.push_back(Time::UnscaledNow() - start); };

    ASSERT_TRUE(handler->Show(0.5f, 1, 0.5f, {}, note, note));
    EXPECT_FALSE(handler->Show(0, 0, 0, {}, note, note));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::StartsWith("Trying to play multiple screen transitions")));
    RunSeconds(1);
    handler->PauseScreenTransition();
    RunSeconds(3);
    EXPECT_TRUE(handler->IsVisible());
    handler->ResumeScreenTransition();
    ASSERT_TRUE(RunUntil([&] { return !handler->GetComponent<Canvas>()->IsEnabled(); }, 3));
    note();
    EXPECT_THAT(moments, testing::Pointwise(testing::FloatNear(0.04f), std::vector{0.5f, 4.5f, 5.0f}));
}

TEST_F(ScreenTransition, UncoversEvenWhenACallbackThrows) {
    const auto handler = Shortcuts::Get<ScreenTransitionHandler>();
    bool uncovered = false;
    handler->Show(0, 0, 0, {}, [&] { uncovered = true; }, [] { throw std::runtime_error("no world"); });
    RunFrames(3);
    EXPECT_TRUE(uncovered);
    EXPECT_FALSE(handler->GetComponent<Canvas>()->IsEnabled());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

} // namespace
