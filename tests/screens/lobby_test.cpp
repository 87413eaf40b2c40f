/*
 * Plays through the lobby by touch, by direct calls and by forced state changes, and checks what
 * the player then sees: the start button, level map, settings, shops, the next world, side rails
 * and floor signs. The tests share one fixture, whose helpers re-enter the lobby at a chosen
 * level, read the button's colour and the marked map slots, and work the settings toggles. The
 * usual order is to change a state, let the game run for a moment and only then look, because
 * views and triggers need frames to follow. Several tests restart and boot the game to see what is
 * kept or how a world begins.
 */
#include "combat/player/player_controller.h"
#include "core/levels/q_level_manager.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "economy/upgrades/upgrade_weapon_merchant_trigger.h"
#include "engine/audio/audio.h"
#include "engine/base/time.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/haptics.h"
#include "engine/platform/network.h"
#include "engine/platform/screen.h"
#include "engine/render/rendering.h"
#include "screens/common/rails.h"
#include "screens/lobby/start_button.h"
#include "screens/screen_test.h"
#include "ui_framework/widgets/input_blocker.h"
#include "ui_framework/widgets/mobile_toggle.h"
#include "world/base/section.h"
#include "world/worlds/world_definition.h"
#include "world/worlds/world_manager.h"

namespace {

class Lobby : public ScreenTest {
protected:
    // Goes through a level first, so that the lobby is really entered again and not just left
    // open. The index is changed while the level runs, before LOBBY is entered, so the lobby sets
    // itself up from the new value. It counts from zero: 9 means the tenth level is next.
    void ComeBackAt(int levelIndex) {
        StartLevel(0);
        RunSeconds(0.5);
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Enter(LOBBY);
        RunSeconds(1);
    }

    static Color StartColour() { return Part("StartButton", "Start")->GetComponent<Image>()->GetColor(); }

    // Collects the numbers of the slots that have an Icon child, in child order, each followed by
    // a space. Marks on levels 8 and 10 give "8 10 ", and no marks give an empty string.
    static std::string MarkedLevels() {
        std::string levels;
        for (const Ref<Object>& slot : Part("TitleScreen", "Slots")->Children()) {
            if (slot->Find("Icon"))
                levels += slot->Find("Number")->GetComponent<Text>()->GetText() + " ";
        }
        return levels;
    }

    // The product switched here is the VIP subscription; the tests set it explicitly both ways, so
    // they do not depend on what a fresh save holds.
    static void HoldNoAds(bool held) { Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, held); }

    // Touches the middle of the toggle on the screen instead of calling it, so layout and input
    // take part. It is used while the settings hold the time scale at 0, so a toggle has to answer
    // without game time.
    void Flip(std::string_view toggle) {
        Touch(RectTransform::Of(*Part("SettingScreen", toggle)).ScreenRect().Centre());
        RunSeconds(0.3);
    }
};

TEST_F(Lobby, TheStartButtonTradesTheLobbyForTheHud) {
    EXPECT_TRUE(Shows("LEVEL 1"));
    EXPECT_FALSE(IsVisible("IngameScreen"));
    Tap("Start");
    EXPECT_EQ(State(), INGAME);
    // The state changes with the tap itself, but the views get a second to swap before they are
    // looked at.
    RunSeconds(1);
    EXPECT_TRUE(IsVisible("IngameScreen"));
    EXPECT_FALSE(IsVisible("StartButton") || IsVisible("TitleScreen"));
    EXPECT_TRUE(IsVisible("CoinScreen"));
    EXPECT_FALSE(Part("CoinScreen", "Tokens")->IsActive());
}

TEST_F(Lobby, TheButtonAndTheMapFollowTheLevelToCome) {
    ComeBackAt(9);
    EXPECT_EQ(StartColour(), Color::Named("alarm")) << "the tenth level is a boss's";
    EXPECT_TRUE(Part("TitleScreen", "LevelMap")->IsActive());
    // Going down from index 9 to 1 shows that colour and map are decided anew on each return: a
    // map switched on for the boss has to go away again.
    ComeBackAt(1);
    EXPECT_EQ(StartColour(), Color::Named("go"));
    EXPECT_FALSE(Part("TitleScreen", "LevelMap")->IsActive());
}

TEST_F(Lobby, TheEighthLevelPromisesAnArenaOnlyWhileThereAreAny) {
    const struct {
        int levelIndex;
        EGameState end;
        bool hasArenas;
    } cases[] = {{6, VICTORY, false}, {7, GAMEOVER, false}, {7, GAMEOVER, true}};
    for (const auto& [levelIndex, end, hasArenas] : cases) {
        SCOPED_TRACE(fmt::format("after level index {}, {} arenas", levelIndex, hasArenas ? "with" : "without"));
        Set(Parameters().EnableBonusLevel, hasArenas);
        StartLevel(levelIndex);
        Enter(end);
        Enter(LOBBY);
        RunSeconds(1);
        EXPECT_EQ(StartColour(), Color::Named(hasArenas ? "gold" : "go"));
        EXPECT_EQ(MarkedLevels(), hasArenas ? "8 10 " : "10 ");
    }
}

TEST_F(Lobby, TheWorldUnderTheSettingsIsNotDrawnAgainUntilTheyClose) {
    // Each call moves the game on and draws one frame before it reports, so the order and number
    // of calls matter.
    const auto drawsWorld = [this] {
        RunFrames();
        Rendering::DrawFrame();
        return Rendering::Statistics().drewWorld;
    };
    EXPECT_TRUE(drawsWorld());
    Tap("Settings");
    RunSeconds(1);
    // With the settings up, the world is still drawn one more time; the five draws after that must
    // leave it out.
    EXPECT_TRUE(drawsWorld());
    for (int frame = 0; frame < 5; ++frame)
        EXPECT_FALSE(drawsWorld()) << frame;
    Tap("Close");
    RunSeconds(0.1f);
    EXPECT_TRUE(drawsWorld());
}

TEST_F(Lobby, ThePlaneModeReminderTakesOneTapOfStartUnlessTheSchedulerDeclines) {
    Set(Parameters().PlaneModeReminderPopupEnabled, true);
    Set(Parameters().EnableBonusLevel, false);
    // The reminder is tested for a player without the product and without a connection; both stay
    // that way to the end of the test.
    HoldNoAds(false);
    Network::Simulate(Reachability::NotReachable);
    RunSeconds(2);
    // With the index equal to ShowAfterLevelIndex no reminder comes, and the first tap starts the
    // level although the network is gone.
    Shortcuts::LevelManager().SetCurrentLevelIndex(Parameters().ShowAfterLevelIndex);
    Tap("Start");
    EXPECT_EQ(State(), INGAME);

    Shortcuts::LevelManager().SetCurrentLevelIndex(2);
    Enter(LOBBY);
    RunSeconds(1);
    Tap("Start");
    EXPECT_TRUE(IsVisible("PlaneModeReminder"));
    EXPECT_EQ(State(), LOBBY);
    // Closing the reminder does not start the level by itself. The next tap does, still offline,
    // so the reminder costs one tap and does not come up a second time.
    Tap("Close");
    RunSeconds(0.5);
    Tap("Start");
    EXPECT_EQ(State(), INGAME);
}

TEST_F(Lobby, WithoutEnergyOnlyAHolderOfNoAdsMayPlayForPay) {
    // A second start button with m_payToPlay set. StartLevel is called on it directly, so the
    // lobby's own button has no part in the result.
    const Ref<Object> paid = Spawn(R"({"template": "views/StartButton", "UIView": {"m_isNameless": true},
                                       "StartButton": {"m_payToPlay": true}})");
    HoldNoAds(false);
    Shortcuts::SaveData().AvailableEnergy = 0;
    paid->GetComponent<StartButton>()->StartLevel();
    EXPECT_EQ(State(), LOBBY);
    EXPECT_TRUE(IsVisible("EnergyPopupScreen"));

    // Energy is still 0 here; the product is the one thing changed between the refused start and
    // the accepted one.
    HoldNoAds(true);
    paid->GetComponent<StartButton>()->StartLevel();
    EXPECT_EQ(State(), INGAME);
}

TEST_F(Lobby, TheNextWorldIsOfferedInPlaceOfItsFirstLevelUntilThePlayerIsThere) {
    // The asset has to be written before it can be loaded, and entry 4 has to be replaced before
    // the lobby is entered at index 4. Otherwise the lobby would not find this world as the one to
    // come.
    WriteAsset("worlds/elsewhere.json", R"({"WorldTemplate": "@worlds/one", "WorldTheme": "one"})");
    const auto elsewhere = Assets::Load<WorldDefinition>("elsewhere");
    Shortcuts::Get<WorldList>()->WorldDefinitions[4] = elsewhere;
    ComeBackAt(4);
    EXPECT_FALSE(IsVisible("StartButton"));

    Tap("NextWorld");
    // Waits for the recap instead of a fixed time, and asserts it, because the tap on Continue
    // needs something to hit.
    ASSERT_TRUE(RunUntil([] { return IsVisible("WorldRecap"); }));
    Tap("Continue");
    ASSERT_TRUE(RunUntil([&] { return Shortcuts::Get<WorldManager>()->CurrentWorldDefinition() == elsewhere; }));
    RunSeconds(3);
    EXPECT_TRUE(IsVisible("StartButton"));
    EXPECT_FALSE(IsVisible("NextWorldButton"));
}

TEST_F(Lobby, TheBlockerSwallowsTouchesUntilTheFirstUnblock) {
    RunSeconds(1);
    // Found before the blocker goes up and used for both touches, so that only the blocker differs
    // between them.
    const Vec2 start = PressablePoint("Start").value();
    InputBlocker& blocker = *Shortcuts::Get<InputBlocker>();
    blocker.SetInputBlocked(true);
    // Blocks are not counted: after two of them a single unblock lets touches through again.
    blocker.SetInputBlocked(true);
    Touch(start);
    EXPECT_EQ(State(), LOBBY);
    blocker.SetInputBlocked(false);
    Touch(start);
    EXPECT_EQ(State(), INGAME);
}

TEST_F(Lobby, SettingsPauseTheGameTakeEffectAtOnceAndSurviveARestart) {
    Tap("Settings");
    RunSeconds(1);
    EXPECT_EQ(Time::Scale(), 0);
    Flip("SoundToggle");
    EXPECT_EQ(Audio::MasterVolume(), 0);

    // Switching haptics off must play nothing, so the count stays at pulses; switching them on
    // again confirms with one Success pulse, giving pulses + 1.
    const int pulses = Haptics::PlayCount();
    Flip("HapticToggle");
    EXPECT_FALSE(Haptics::Enabled());
    EXPECT_EQ(Haptics::PlayCount(), pulses);
    Flip("HapticToggle");
    EXPECT_EQ(Haptics::PlayCount(), pulses + 1);
    EXPECT_EQ(Haptics::LastPlayed(), HapticPreset::Success);
    Tap("Close");
    EXPECT_EQ(Time::Scale(), 1);

    // Sound was left off and haptics on. Two different states have to come back, so a default
    // shared by both toggles could not pass.
    RestartGame();
    Boot();
    Tap("Settings");
    EXPECT_FALSE(Part("SettingScreen", "SoundToggle")->GetComponent<MobileToggle>()->IsOn());
    EXPECT_TRUE(Part("SettingScreen", "HapticToggle")->GetComponent<MobileToggle>()->IsOn());
}

TEST_F(Lobby, WhoeverStandsOnTheRimOfTheStartDiscStarts) {
    const Object& base = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    const Vec3 disc = base.FindDescendant("StartZone")->Position();
    // Two points 1.25 from the middle of the disc, one along z and one along negative x, so that
    // the reach is checked in more than one direction.
    for (const Vec3& rim : {Vec3(0, 0, 1.25f), Vec3(-1.25f, 0, 0)}) {
        RunSeconds(1);
        Player().Owner().SetPosition(disc + rim);
        EXPECT_TRUE(RunUntil([] { return Shortcuts::GameStateManager().State() == INGAME; }, 2));
        // Takes the player off the disc before the lobby returns, so the second rim point is a new
        // arrival.
        Player().Owner().SetPosition(Vec3(0));
        Enter(LOBBY);
    }
}

TEST_F(Lobby, WhoeverTouchesAShopsRingIsServed) {
    for (const char* room : {"Z1-2", "Z1-3", "Z1-4"})
        Section::Find(room)->UnlockSection();
    Shortcuts::SaveData().FTUETags = {"BoughtUpgrade"};
    RunSeconds(1);
    const Object& base = Shortcuts::Get<WorldManager>()->CurrentWorldInstance()->Owner();
    // The ring value scales the steps towards each shop, and the text is what must show while that
    // shop serves the player.
    const struct {
        const char* shop;
        float ring;
        const char* text;
    } cases[] = {{"WeaponMerchant", 1.2f, "RIFLE"}, {"UpgradeMerchant", 1.2f, "HEALTH"}, {"Pedestal_UZI", 0.9f, "UZI"}};
    for (const auto& each : cases) {
        const Vec3 middle = base.FindDescendant(each.shop)->Position();
        // From the camera's side his body hides the ring even before his feet are there.
        for (const Vec3& way : {Vec3(0, 0, -1.35f), Vec3(1.1f, 0, 0), Vec3(-1.1f, 0, 0)}) {
            // All the factors are above 1, so he stands a little outside the ring value: for 1.2
            // that is 1.62 on the camera's side and 1.32 to the left and right, for 0.9 it is
            // 1.215 and 0.99.
            Player().Owner().SetPosition(middle + way * each.ring);
            RunSeconds(0.6);
            EXPECT_TRUE(Shows(each.text)) << each.shop << way.x;
            // Clears the view and sends the player away, so that each approach begins unserved.
            // The assertion below stops the test if the text stays, since the next approach would
            // then pass without being served.
            UIViewManager::HideView("NewWeaponUpgrades", true);
            Player().Owner().SetPosition(Vec3(0));
            RunSeconds(0.6);
            ASSERT_FALSE(Shows(each.text));
        }
    }
}

TEST_F(Lobby, ANewButtonInTheRailsGoesAndComesWithTheLobbyByItself) {
    Spawn(R"json({"template": "ui/view", "with": {"nameless": true, "startsHidden": false}, "children": [
        {"template": "ui/rail_button", "with": {"side": "right", "place": 6, "button": "OpenGift"}}]})json");
    RunSeconds(0.5f);
    EXPECT_TRUE(PressablePoint("OpenGift"));
    // The test never hides the spawned view itself; the button has to leave with the lobby and
    // return with it. PressablePoint is empty while the button cannot be pressed.
    StartLevel(kFreeLevelIndex);
    RunSeconds(0.5f);
    EXPECT_FALSE(PressablePoint("OpenGift"));
    Enter(VICTORY);
    Enter(LOBBY);
    EXPECT_TRUE(RunUntil([] { return PressablePoint("OpenGift").has_value(); }, 3));
}

TEST_F(Lobby, AFloorSignGrowsFaintOnlyWhereAButtonOrASheetLiesOnIt) {
    Spawn(R"json({"template": "ui/view", "with": {"nameless": true, "startsHidden": false}, "children": [
        {"template": "ui/rail_button", "with": {"side": "right", "place": 2}},
        {"name": "Sheet", "anchor": "top", "size": 300, "OverFloor": {}}]})json");
    // Covered lies under the rail button and UnderSheet under the sheet marked OverFloor, while
    // Free has nothing above it. An alpha below 0.5 counts as faint, but the free sign must stay
    // at exactly 1.
    const Ref<Object> floor = Spawn(R"json({"Canvas": {}, "children": [
        {"name": "Covered", "anchor": "bottom-right", "size": 600, "CanvasGroup": {}, "FloorSign": {}},
        {"name": "UnderSheet", "anchor": "top", "size": 200, "CanvasGroup": {}, "FloorSign": {}},
        {"name": "Free", "size": 200, "CanvasGroup": {}, "FloorSign": {}}]})json");
    RunSeconds(0.5f);
    EXPECT_LT(floor->Find("Covered")->GetComponent<CanvasGroup>()->Alpha(), 0.5f);
    EXPECT_LT(floor->Find("UnderSheet")->GetComponent<CanvasGroup>()->Alpha(), 0.5f);
    EXPECT_EQ(floor->Find("Free")->GetComponent<CanvasGroup>()->Alpha(), 1);
}

TEST_F(Lobby, NoPlaceInTheRailsLiesOnTheGunsmithsCircleAsAWorldBegins) {
    for (const int start : {10, 20, 30, 40, 50, 60}) {
        // Set before the restart, so that the game boots into the world belonging to this index.
        Shortcuts::LevelManager().SetCurrentLevelIndex(start);
        RestartGame();
        Boot();
        // Fills six places on each side, twelve in all, so that a clash with any of them is found
        // in one pass.
        const Ref<Object> rails = Spawn(R"json({
            "template": "ui/view", "with": {"name": "Rails", "nameless": true, "startsHidden": false}, "children": [
            {"repeat": 6, "name": "Left${n}", "template": "ui/rail_button", "with": {"side": "left", "place": "$n"}},
            {"repeat": 6, "name": "Right${n}", "template": "ui/rail_button", "with": {"side": "right", "place": "$n"}}]})json");
        RunSeconds(1);
        const WorldManager& worlds = *Shortcuts::Get<WorldManager>();
        const Ref<FloorSign> circle = worlds.CurrentWorldInstance()
                                          ->GetComponentInChildren<UpgradeWeaponMerchantTrigger>()
                                          ->GetComponentInChildren<FloorSign>();
        for (const glm::ivec2& size : {glm::ivec2(412, 915), {360, 800}, {412, 960}, {540, 960}}) {
            Screen::SetWindowSize(size);
            RunFrames(2);
            // Makes sure that the rail buttons do count as covers at this window size; without it,
            // the circle could seem free merely because nothing was found anywhere.
            ASSERT_TRUE(OverFloor::FindOn(RectTransform::Of(*rails->Find("Right6")).ScreenRect()));
            const Ref<OverFloor> button = circle->Cover();
            // The message is put together only if the check fails, and then button is set, so
            // calling Owner on it there is allowed.
            EXPECT_FALSE(button) << "in world " << worlds.CurrentWorldDefinition()->AssetName() << ", at " << size.x
                                 << "x" << size.y << ", under " << button->Owner().Path();
        }
    }
}

TEST_F(Lobby, StartGivesWayToASignOnlyWhileThePlayerWalks) {
    const Ref<Object> start = Part("StartButton", "Holder");
    const Ref<Object> floor = Spawn(R"json({"Canvas": {}, "children": [
        {"name": "Price", "anchor": "bottom", "size": 200, "offset": [0, 230], "CanvasGroup": {}, "FloorSign": {}}]})json");
    const auto alpha = [](const Ref<Object>& object) { return object->GetComponent<CanvasGroup>()->Alpha(); };
    RunSeconds(0.5f);
    EXPECT_EQ(alpha(start), 1);
    EXPECT_LT(alpha(floor->Find("Price")), 0.5f);

    // The finger goes down, moves 60 units two frames later and stays down, which keeps the player
    // walking. While it is held the roles swap: Start turns faint and the sign under it becomes
    // fully visible.
    Input::PressFinger(0, {300, 400});
    RunFrames(2);
    Input::MoveFinger(0, {300, 460});
    RunSeconds(0.5f);
    EXPECT_LT(alpha(start), 0.5f);
    EXPECT_EQ(alpha(floor->Find("Price")), 1);
    Input::ReleaseFinger(0, {300, 460});
    RunSeconds(0.5f);
    EXPECT_EQ(alpha(start), 1);
}

TEST_F(Lobby, TheNotificationQuestionGoesAwayWhateverTheAnswer) {
    for (const char* answer : {"Confirm", "NoThanks"}) {
        // Shown again in each round, because the answer before has closed it.
        UIViewManager::ShowView("MissionNotificationPopup", true);
        Tap(answer);
        RunSeconds(1);
        EXPECT_FALSE(IsVisible("MissionNotificationPopup")) << answer;
    }
}

} // namespace
