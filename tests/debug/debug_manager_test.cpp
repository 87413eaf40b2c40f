/*
 * Checks the debug menu from outside its pages: the ways to open and unlock it, moving between its
 * levels, zooming, and what it does to the game beneath. The tests drive it through the fixture's
 * taps and keys and read the result from the manager, the visible controls or the static state of
 * BetterGUI.
 */
#include "debug/debug_gui_test.h"
#include "debug/gui/better_gui.h"
#include "debug/menu/debug_manager_settings.h"
#include "engine/canvas/button.h"

using DebugMenu = DebugGuiTest;

TEST_F(DebugMenu, NineTapsOpenItAndAWrongOneStartsTheCountAgain) {
    // The letters sit where a keyboard has them, one in each corner, with y growing upwards: q is
    // top left and m bottom right.
    const std::map<char, Vec2> quarters{{'q', {10, 600}}, {'p', {500, 600}}, {'m', {500, 10}}, {'z', {10, 10}}};
    // The order is q, p, m, z, round and round. In the third case the second q is wrong but counts
    // as the first tap of a new run, so nine right ones follow. In the fourth the extra z starts
    // nothing, and the five taps after it are too few.
    const std::pair<std::string, bool> cases[] = {
        {"qpmzqpmzq", true}, {"qpmzqpmz", false}, {"qpqpmzqpmzq", true}, {"qpmzzqpmzq", false}};
    for (const auto& [taps, opens] : cases) {
        Manager().CloseDebugManager();
        for (const char tap : taps)
            TapAt(quarters.at(tap));
        EXPECT_EQ(Manager().ShouldShow(), opens) << taps;
    }
}

TEST_F(DebugMenu, OnlyTheSettingsPasswordUnlocksItAndThatLastsForTheSave) {
    EXPECT_EQ(DebugManagerSettings().DebugManagerPassword, "");
    Press(Key::D);
    // Differs from the right one only in its capitals.
    TypeInto("Password", "quirkyhelmo");
    EXPECT_FALSE(Find("Tools"));
    Tap("CloseMenu");
    EXPECT_FALSE(Manager().ShouldShow());

    Press(Key::D);
    TypeInto("Password", "QuirkyHelmo");
    EXPECT_TRUE(Find("Tools"));
    RestartGame();
    Press(Key::D);
    EXPECT_TRUE(Find("Tools"));
}

TEST_F(DebugMenu, AnEmptyPasswordKeepsItLocked) {
    WriteAsset("settings/debug_manager.json", R"({"$type": "DebugManagerSettings"})");
    CrashAndRestartGame();
    Press(Key::D);
    Tap("Password");
    Press(Key::Backspace);
    EXPECT_TRUE(Find("Password"));
    EXPECT_FALSE(Find("Tools"));
}

TEST_F(DebugMenu, BackClimbsOneLevelAndReopeningReturnsToThePage) {
    OpenPage("Performance");
    Tap("CloseMenu");
    // The menu was closed on a page, not at its top, and comes back there.
    Press(Key::D);
    EXPECT_THAT(Texts(), testing::Contains("Performance:"));
    Tap("Back");
    EXPECT_THAT(Texts(), testing::Contains("Tools:"));
    Tap("Back");
    EXPECT_THAT(Texts(), testing::Contains("Debug Menu:"));
    EXPECT_FALSE(Find("Back"));
}

TEST_F(DebugMenu, ZoomGoesOnOffTheButtonUpToItsLimitAndIsSaved) {
    OpenPage("Performance");
    Input::PressFinger(0, *Find("ZoomOut"));
    Input::MoveFinger(0, {10, 10});
    RunSeconds(0.5);
    // Half a second adds 0.3 although the finger has left the button. Another full second would
    // lead to 1.9, but the factor stops at 1.7 and the button goes away.
    EXPECT_NEAR(BetterGUI::UISizeFactor, 1.3f, 0.02f);
    RunSeconds(1);
    Input::ReleaseFinger(0, {10, 10});
    RunFrames(2);
    EXPECT_FALSE(Find("ZoomOut"));

    // Resets the static value, so that 1.7 can only come back from what was saved.
    BetterGUI::UISizeFactor = 1;
    RestartGame();
    RunFrames();
    EXPECT_EQ(BetterGUI::UISizeFactor, 1.7f);
    Screen::SetWindowSize({1080, 1920});
    // 544 is 320 * 1.7, so a larger factor draws everything smaller.
    EXPECT_FLOAT_EQ(BetterGUI::ScaleFactor(), 1080.0f / 544);
}

TEST_F(DebugMenu, ThePanelSwallowsTouchesAndClosedRunsNoGui) {
    int presses = 0;
    Spawn(R"({"Canvas": {}, "children": [{"Button": {}, "sprite": "plain"}]})")
        ->GetComponentInChildren<Button>()
        ->OnClick.Add([&] { ++presses; });
    Press(Key::D);
    // The panel covers the top left corner but not the bottom left one, so only the second tap
    // gets through to the game's button.
    TapAt({2, Screen::Height() - 2});
    EXPECT_EQ(presses, 0);
    TapAt({2, 2});
    EXPECT_EQ(presses, 1);

    Tap("CloseMenu");
    TapAt({2, Screen::Height() - 2});
    EXPECT_EQ(presses, 2);
    EXPECT_FALSE(Scenes::FindFirst<OnGUICaller>());
}

TEST_F(DebugMenu, APageThatThrowsLeavesTheNextFrameWhole) {
    const auto fail = [] { throw std::runtime_error("A page failed"); };
    // The throw comes from inside three nested scopes, a panel, a list and a disabled part. Each
    // has to be closed on the way out, or the next frame would begin within them.
    const auto showList = [&] { BetterGUI::ScrollView("List", [&] { BetterGUI::Enabled(false, fail); }); };
    EXPECT_THROW(BetterGUI::RunFrame([&] { BetterGUI::Panel(showList); }), std::runtime_error);
    BetterGUI::RunFrame([] { BetterGUI::Panel([] { BetterGUI::Button("Next", 50); }); });
    EXPECT_TRUE(Find("Next"));
}

TEST_F(DebugMenu, ItsButtonAppearsOnceItIsUnlocked) {
    Spawn(R"({"Canvas": {}, "children": [{"template": "debug/button"}]})");
    const Vec2 centre = Vec2(Screen::Size()) / 2.0f;
    RunFrames();
    // The button's template is in the scene already, but a tap on its place does nothing before
    // the password is given.
    TapAt(centre);
    EXPECT_FALSE(Manager().ShouldShow());

    Press(Key::D);
    TypeInto("Password", "QuirkyHelmo");
    Tap("CloseMenu");
    TapAt(centre);
    EXPECT_TRUE(Manager().ShouldShow());
}
