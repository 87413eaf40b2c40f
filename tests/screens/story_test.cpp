#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/text.h"
#include "screen_test.h"
#include "screens/story/narrator_dialogue_screen.h"
#include "screens/story/story_panel_screen.h"
#include "world/worlds/story_board_manager.h"

namespace {

using Story = ScreenTest;

TEST_F(Story, APanelPausesTypesItsCaptionAndCallsBackOnATap) {
    int closed = 0;
    const auto show = [&] { Shortcuts::Get<StoryBoardManager>()->ShowFirstWorldEndStoryBoard([&] { ++closed; }); };
    const Ref<Text> caption = Part("StoryPanel", "Caption")->GetComponent<Text>();
    show();
    RunFrames(30);
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_GT(caption->VisibleCharacters(), 5);
    EXPECT_FALSE(Shows("Tap to continue"));
    EXPECT_TRUE(RunUntil([] { return Shows("Tap to continue"); }, 5));
    show();
    EXPECT_EQ(caption->VisibleCharacters(), 1);

    const Vec2 point = *PressablePoint("Continue");
    Touch(point);
    EXPECT_EQ(Audio::PlayingCount("UI_Button_OK"), 1);
    Touch(point);
    EXPECT_TRUE(RunUntil([] { return !IsVisible("StoryPanel") && Time::Scale() == 1; }, 1));
    EXPECT_EQ(closed, 1);

    Set(Parameters().EnableStoryBoards, false);
    show();
    EXPECT_FALSE(IsVisible("StoryPanel"));
    EXPECT_EQ(closed, 1);
}

TEST_F(Story, APanelOutlastsASecondTapOnTheButtonThatBroughtIt) {
    StartLevel(9);
    Enter(VICTORY);
    Enter(LOBBY);
    ASSERT_TRUE(RunUntil([] { return PressablePoint("NextWorld").has_value(); }, 5));
    const Vec2 nextWorld = *PressablePoint("NextWorld");
    Touch(nextWorld);
    RunFrames(10);
    Touch(nextWorld);
    RunSeconds(1);
    EXPECT_TRUE(IsVisible("StoryPanel"));

    Touch(nextWorld);
    RunSeconds(1);
    EXPECT_FALSE(IsVisible("StoryPanel"));
}

TEST_F(Story, TheNarratorStandsAtItsAnchorAndTypesOnGameTime) {
    const Ref<NarratorDialogueScreen> narrator = Shortcuts::Get<NarratorDialogueScreen>();
    Time::SetScale(0);
    for (const auto& [position, anchor] : {std::pair{NarratorPosition::Top, "Top"},
                                           {NarratorPosition::Bottom, "Bottom"},
                                           {static_cast<NarratorPosition>(7), "Middle"}}) {
        narrator->ShowDialogue("Hold the gate", position);
        RunFrames(20);
        EXPECT_NEAR(Part("Narrator", "Speech")->Position().y, Part("Narrator", anchor)->Position().y, 0.5f) << anchor;
    }
    const Ref<Text> words = Part("Narrator", "Words")->GetComponent<Text>();
    EXPECT_EQ(words->VisibleCharacters(), 1);
    Time::SetScale(1);
    EXPECT_TRUE(RunUntil([&] { return words->VisibleCharacters() >= 13; }, 1));
}

TEST_F(Story, TheNarratorsCardComesInAnewOnlyAtAnotherPlace) {
    const Ref<NarratorDialogueScreen> narrator = Shortcuts::Get<NarratorDialogueScreen>();
    for (const auto& [position, isNew] :
         {std::pair{NarratorPosition::Bottom, true}, {NarratorPosition::Top, true}, {NarratorPosition::Top, false}}) {
        narrator->HideDialogue();
        RunFrames(2);
        narrator->ShowDialogue("Hold the gate", position);
        RunFrames(2);
        EXPECT_EQ(Part("Narrator", "Body")->LocalScale().x < 0.8f, isNew);
        RunSeconds(1);
    }
}

} // namespace
