
/*
 * Wins a level while popups and guides are due and checks how the lobby that follows hands out
 * turns. The table from All() tells how to make each speaker due, how to see it and how to answer
 * it; the pair test runs through its pairs and asks ShareALobby whether the second speaker follows
 * at once or waits for another victory. The remaining tests look at the start button's colour
 * before a screen, at two fingers lifted at once, and at the highlight when the window or its view
 * changes.
 */
#include "economy/piggy_bank/piggy_bank_manager.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/canvas/graphic.h"
#include "engine/platform/screen.h"
#include "screens/popups/popup_test.h"
#include "screens/zombie_hunt/zombie_hunt_race.h"
#include "ui_framework/tutorial/ftue_highlight.h"

namespace {

/// What shares a lobby with others.
enum class Role {
    Link,  ///< One of a chain.
    Offer, ///< A link, of which a lobby has one.
    Alone,
};

/// One thing that can be due after a victory, in the order of their turns.
struct Speaker {
    const char* name;
    std::function<void()> makeDue; ///< Before the level is won.
    const char* view;              ///< Null for a guide.
    const char* answer;            ///< A button that closes it.
    Role role = Role::Alone;
    bool isHunt = false; ///< Of these, one can be due at a time.
};

class LobbySpeakers : public PopupTest {
protected:
    /// Neither it nor the next one has an event of its own.
    static constexpr int kLevel = 14;

    static GameSaveData& Saved() { return Shortcuts::SaveData(); }

    // The order of the entries is itself under test: the pair test takes its first speaker from
    // above its second and expects it to appear first.
    static std::vector<Speaker> All() {
        return {
            {"the wheel", [] { Saved().ShownWheelOfFortune = false; }, "WheelOfFortune", "Close", Role::Link},
            {"the hunt's announcement",
             [] {
                 // Puts the hunt's start exactly the announcing distance ahead. With a distance of
                 // 3, say, the start would be level 14 + 3 = 17, and the announcement falls due at
                 // level 14.
                 Saved().ZombieHuntSaveData.NextZombieHuntStartLevel =
                     kLevel + Shortcuts::Get<ZombieHuntManager>()->Configuration().zombieHuntAnnounce;
             },
             "ZombieHuntAnnounceScreen", "Continue", Role::Link, true},
            {"the hunt's start", [] { Saved().ZombieHuntSaveData.NextZombieHuntStartLevel = kLevel; },
             "ZombieHuntStartScreen", "Continue", Role::Offer, true},
            {"a video event",
             [] { Deliver("rewarded_video_popup", R"({"item_rewards": [{"item_type": "gem", "item_amount": 7}]})"); },
             "AdaptiveRvPopup", "NoThanks", Role::Offer},
            {"a timed offer",
             [] {
                 Deliver("iap_vs_rv", R"({"items": {"item_type": "gem", "item_amount": 9}, "offer_time": 2,
                                          "reward_video_count": 3, "real_price": {}})");
             },
             "AdaptiveIAPVSRVPopup", "Close", Role::Offer},
            {"the hunt's end",
             [] {
                 // Leaves the hunt one win short of its goal, so that the coming victory ends it;
                 // with a goal of 5, say, the progress is 4. The controller gets the same numbers
                 // as the record, because the game is already running by now.
                 const int goal = Shortcuts::Get<ZombieHuntManager>()->Configuration().levelGoal;
                 Saved().ZombieHuntSaveData.IsZombieHuntStarted = true;
                 Saved().ZombieHuntSaveData.CurrentZombieHuntLevel = goal - 1;
                 Shortcuts::Get<ZombieHuntController>()->Initialize(goal - 1, goal);
             },
             "ZombieHuntEndScreen", "Claim", Role::Link, true},
            {"the piggy bank",
             [] {
                 // The bank is filled to its limit and the flag for this level cleared before the
                 // screen is asked for. The request comes while the level is still being played,
                 // yet the screen has to wait for its turn in the lobby.
                 PiggyBankManager& bank = *Shortcuts::Get<PiggyBankManager>();
                 bank.AddGemsInPiggyBank(bank.GetMaxGemsStorage());
                 Saved().PiggyBankScreenShownForCurrentLevel = false;
                 bank.ShowPiggyBankScreen();
             },
             "PiggyBankFullscreen", "Close"},
            {"the inventory's guide", [] { Saved().FirstInventoryFTUE = false; }, nullptr, "OpenInventory"},
        };
    }

    /// It has several steps of its own.
    static void EndGuide() {
        // The flag keeps the guide from falling due again in a later lobby. Hiding the highlight
        // matters because IsUp tells from it alone whether the guide is showing.
        Saved().FirstInventoryFTUE = true;
        UIViewManager::HideView("Inventory", true);
        Shortcuts::Get<FTUEHighlight>()->Hide();
    }

    // Two links share, and so do a link and an offer: the wheel and the timed offer come in one
    // lobby. Two offers, such as the video event and the timed offer, do not, and the piggy bank
    // and the guide share with nobody.
    static bool ShareALobby(const Speaker& first, const Speaker& second) {
        return first.role != Role::Alone && second.role != Role::Alone &&
               !(first.role == Role::Offer && second.role == Role::Offer);
    }

    static bool IsUp(const Speaker& speaker) {
        return speaker.view ? IsVisible(speaker.view) : Shortcuts::Get<FTUEHighlight>()->IsVisible();
    }
};

// Eight speakers make 28 pairs; the three pairs made of two hunt speakers are skipped, which
// leaves 25 runs.
TEST_F(LobbySpeakers, OfAnyTwoEachGetsItsTurnInOrderAndCanBeAnswered) {
    const std::vector<Speaker> speakers = All();
    for (std::size_t first = 0; first < speakers.size(); ++first) {
        for (std::size_t second = first + 1; second < speakers.size(); ++second) {
            if (speakers[first].isHunt && speakers[second].isHunt)
                continue;
            SCOPED_TRACE(fmt::format("{} and {}", speakers[first].name, speakers[second].name));
            // The saved record outlives a restart, so what an earlier pair left in it is put back
            // by hand below. Otherwise a third speaker could take a turn.
            RestartGame();
            BootGame();
            Set(Parameters().SurveyPopupEnabled, false);
            Set(Parameters().RatingPopupEnabled, false);
            Saved().FirstInventoryFTUE = Saved().ShownWheelOfFortune = true;
            Saved().MissionFTUEShown = true;
            Saved().ZombieHuntSaveData = {};
            // Far beyond the levels played here, so a hunt is due only if one of the pair makes it
            // so.
            Saved().ZombieHuntSaveData.NextZombieHuntStartLevel = 1000;
            Play(kLevel);
            speakers[first].makeDue();
            speakers[second].makeDue();
            Enter(VICTORY);
            Enter(LOBBY);
            for (const Speaker* speaker : {&speakers[first], &speakers[second]}) {
                ASSERT_TRUE(RunUntil([&] { return IsUp(*speaker); }, 4)) << speaker->name;
                EXPECT_FALSE(IsGaugeUp());
                // The two answers add up as 0 or 1 each, so this fails when both are showing as
                // well as when neither is.
                EXPECT_EQ(IsUp(speakers[first]) + IsUp(speakers[second]), 1);
                Tap(speaker->answer);
                if (!speaker->view)
                    EndGuide();
                // No level is won in between, so the next round of the loop has to find the second
                // speaker in this same lobby.
                if (speaker == &speakers[first] && ShareALobby(*speaker, speakers[second]))
                    continue;
                // The lobby is through with its speakers once the gauge is up. After the first
                // speaker this shows that the second holds back until the next victory; after the
                // second, that it does not come twice.
                ASSERT_TRUE(RunUntil([] { return IsGaugeUp(); }, 6)) << "after " << speaker->name;
                EXPECT_FALSE(RunUntil([&] { return IsUp(speakers[second]); }, 6)) << "it waits for a later lobby";
                Win(kLevel + 1);
            }
        }
    }
}

TEST_F(LobbySpeakers, StartIsGreyForAsLongAsItCanDoNothingBeforeAScreen) {
    const Graphic& start = *Part("StartButton", "Start")->GetComponent<Graphic>();
    Deliver("rewarded_video_popup", R"({"item_rewards": [{"item_type": "gem", "item_amount": 7}]})");
    Win();
    RunFrames();
    // Taken as the lobby opens, before any screen. The last check of the test proves that this was
    // not the button's usual colour.
    const Color grey = start.GetColor();
    // Eighteen steps of 0.1 s cover 1.8 s without the popup, and the wait after them allows 0.4 s
    // more, so it has to appear about two seconds in.
    for (int tenth = 0; tenth < 18; ++tenth) {
        RunSeconds(0.1);
        EXPECT_EQ(start.GetColor(), grey) << tenth;
        EXPECT_FALSE(IsVisible("AdaptiveRvPopup"));
    }
    ASSERT_TRUE(RunUntil([] { return IsVisible("AdaptiveRvPopup"); }, 0.4));
    Tap("NoThanks");
    RunSeconds(0.5);
    EXPECT_NE(start.GetColor(), grey);
}

TEST_F(LobbySpeakers, TwoFingersThatLiftTogetherPressOnlyTheButtonThatLeavesTheLobby) {
    Set(Parameters().PowerupsEnabled, true);
    Win();
    RunSeconds(1);
    const std::optional<Vec2> start = PressablePoint("Start"), missions = PressablePoint("OpenMissions");
    ASSERT_TRUE(start && missions);
    Input::PressFinger(0, *start);
    Input::PressFinger(1, *missions);
    RunFrames(2);
    // Both lifts arrive before another frame runs, so the game has to choose between two presses
    // that are complete at the same time.
    Input::ReleaseFinger(0, *start);
    Input::ReleaseFinger(1, *missions);
    RunFrames(3);
    EXPECT_EQ(State(), INGAME);
    EXPECT_FALSE(IsVisible("DailyMenu"));
}

TEST_F(LobbySpeakers, AHighlightStaysOnItsButtonInAWindowOfAnotherSizeAndEndsWithItsView) {
    Saved().FirstInventoryFTUE = false;
    Win();
    FTUEHighlight& highlight = *Shortcuts::Get<FTUEHighlight>();
    ASSERT_TRUE(RunUntil([&] { return highlight.IsVisible(); }, 10));
    RunSeconds(1);
    // This window is 3:4, while the one set at the end is 9:16, so the layout changes under the
    // highlight. The button must stay pressable through it and the shop beside it must stay
    // blocked.
    Screen::SetWindowSize({720, 960});
    RunFrames(2);
    EXPECT_TRUE(PressablePoint("OpenInventory"));
    EXPECT_FALSE(PressablePoint("OpenShop"));
    UIViewManager::HideView("InventoryButton", true);
    EXPECT_TRUE(RunUntil([&] { return !highlight.IsVisible(); }, 1));
    Screen::SetWindowSize({540, 960});
}

} // namespace
