/*
 * Drives the "Game Parameters" page of the debug menu through touches and typed text, then
 * compares what it shows with the values in the game's parameter list. Each test narrows the page
 * with the search box first, so that short names such as Reset or 0/Value reach the parameter
 * under test.
 */
#include "core/parameters/game_parameter_list.h"
#include "debug/debug_gui_test.h"
#include "debug/parameters/game_parameter_layout_helper.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

class ParameterEditor : public DebugGuiTest {
protected:
    static GameParameterList& Parameters() { return Shortcuts::GameParameters(); }

    void Search(std::string_view text) {
        OpenPage("Game Parameters");
        TypeInto("Search", text);
    }
};

} // namespace

TEST_F(ParameterEditor, AnEditTakesEffectOutlivesARestartAndCanBeReset) {
    // The search ignores case, so PlayerScale is found while PlayerColor is filtered out.
    Search("playerSCALE");
    const float shipped = Parameters().PlayerScale;
    EXPECT_FALSE(Find("PlayerColor"));
    EXPECT_FALSE(Find("Reset"));
    // "7." counts as 7 at once, yet the field must keep the dot, or the 5 typed next would make 75
    // instead of 7.5.
    TypeInto("PlayerScale", "7.");
    EXPECT_EQ(Parameters().PlayerScale.Value(), 7);
    EXPECT_THAT(Texts(), Contains("7."));
    Type("5");

    OpenPage("Game Parameters");
    EXPECT_EQ(Parameters().PlayerScale.Value(), 7.5f);
    Tap("PlayerScale/Reset");
    EXPECT_EQ(Parameters().PlayerScale.Value(), shipped);
    EXPECT_FALSE(Find("Reset"));
}

TEST_F(ParameterEditor, TextThatIsNoNumberIsSettledWhenTheFieldIsLeft) {
    Search("PlayerScale");
    const float shipped = Parameters().PlayerScale;
    TypeInto("PlayerScale", "4.5x");
    EXPECT_EQ(Parameters().PlayerScale.Value(), shipped);
    // Leaving the field settles the text: "4.5x" changed nothing while it was being typed and is
    // now cut to 4.5.
    Tap("Search");
    EXPECT_EQ(Parameters().PlayerScale.Value(), 4.5f);

    TypeInto("PlayerScale", "6");
    // The value 9 has to replace the typed 6 even in the focused field. The 1 typed next then
    // gives 91, where stale text would give 61.
    Parameters().PlayerScale.SetValue("PlayerScale", 9.0f, false);
    RunFrames(2);
    Type("1");
    EXPECT_EQ(Parameters().PlayerScale.Value(), 91) << "a change from outside did not reach the focused field";
}

TEST_F(ParameterEditor, ForceParseFallsBackOnTheLeadingDigits) {
    // Commas and outer spaces are dropped and exponents are read. "-2x" ends as 0, because its
    // leading sign is not a digit.
    const std::pair<const char*, float> cases[] = {{" -1,250.5 ", -1250.5f}, {"2e2", 200}, {"1.5x", 1.5f},
                                                   {"1.5.7", 1.5f},          {"-2x", 0},   {"", 0}};
    for (const auto& [text, value] : cases)
        EXPECT_EQ(GameParameterLayoutHelper::ForceParse(text), value) << text;
    EXPECT_EQ(GameParameterLayoutHelper::ForceParse(".x"), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre("Could not parse ."));
}

TEST_F(ParameterEditor, ArrayElementsAreEditedMovedRemovedAndAdded) {
    Search("DailyMissionCooldown");
    auto& array = Parameters().DailyMissionCooldown;
    array.SetValue("DailyMissionCooldown", std::vector{1, 2, 3}, false);
    RunFrames(3);
    EXPECT_FALSE(Find("0/U"));
    EXPECT_FALSE(Find("2/D"));
    // The unfinished "12a" is settled as 12 before the move, so 1, 2, 3 becomes 12, 2, 3 and then
    // 2, 12, 3.
    TypeInto("0/Value", "12a");
    Tap("0/D");
    EXPECT_THAT(array.Value(), ElementsAre(2, 12, 3));
    // Moving the 3 up gives 2, 3, 12, removing the first leaves 3, 12, and the added element
    // starts at 0.
    Tap("2/U");
    Tap("0/Remove");
    Tap("Add");
    EXPECT_THAT(array.Value(), ElementsAre(3, 12, 0));
}

TEST_F(ParameterEditor, OneColourPickerIsOpenAtATimeAndOnlyATouchChangesTheColour) {
    Search("FreezeColor");
    Tap("ButcherFreezeColor");
    Tap("ZombieFreezeColor");
    EXPECT_FALSE(Find("ButcherFreezeColor/Picker"));
    // A missing Reset shows that opening a picker has written no value.
    EXPECT_FALSE(Find("Reset"));
    Tap("ZombieFreezeColor/Picker");
    EXPECT_TRUE(Find("ZombieFreezeColor/Reset"));
}

TEST_F(ParameterEditor, LookingAtARemoteArrayDoesNotSaveIt) {
    Search("EvolutiveInterstitialLevels");
    auto& levels = Parameters().EvolutiveInterstitialLevels;
    levels.SetValueFromABTest(std::vector{3, 4});
    // Drawing the page must not write the remote value back as a local override.
    RunFrames(2);
    EXPECT_FALSE(levels.HasOverride("EvolutiveInterstitialLevels"));
    EXPECT_TRUE(levels.IsABTestValue());
}
