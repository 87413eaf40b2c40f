#include "combat/player/player_controller.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/canvas/canvas_walk.h"
#include "engine/canvas/text.h"
#include "screens/events/events_test.h"
#include "screens/zombie_hunt/zombie_hunt_race.h"
#include "screens/zombie_hunt/zombie_hunt_screens.h"

namespace {

class Hunt : public EventsTest {
protected:
    static ZombieHuntData& Record() { return Save().ZombieHuntSaveData; }
    static ZombieHuntManager& Manager() { return *Shortcuts::Get<ZombieHuntManager>(); }
    static ZombieHuntController& Race() { return *Shortcuts::Get<ZombieHuntController>(); }
    static void SetLevel(int index) { Shortcuts::LevelManager().SetCurrentLevelIndex(index); }
    static bool IsBarShown() {
        const Object& bar = *Part("ZombieHuntLobby", "Race");
        return bar.IsActive() && CanvasWalk::StateOf(bar, CanvasWalk::For::Picture).alpha > 0;
    }

    /// Changes members of the shipped configuration.
    void Configure(std::string_view members) {
        RestartWith(fmt::format(R"("WofEnabled": false, "WinStreakEnabled": false, "ZombieHuntConfiguration": {{{}}})",
                                members));
    }
    void RaceFrom(int step, std::string_view members = "") {
        Record().IsZombieHuntStarted = true;
        Record().CurrentZombieHuntLevel = step;
        Configure(members);
    }
};

TEST_F(Hunt, OnlyAHuntWithoutConditionsWaitsForALatePlayer) {
    struct Case {
        int rvWatched, failRate, videos, fails, levelIndex;
        bool starts;
    };
    Record().NextZombieHuntStartLevel = 8;
    for (const Case& c : std::initializer_list<Case>{{-1, -1, 0, 0, 7, false},
                                                     {-1, -1, 0, 0, 8, true},
                                                     {-1, -1, 0, 0, 30, true},
                                                     {3, 2, 9, 5, 8, true},
                                                     {3, 2, 0, 5, 8, true},
                                                     {3, 2, 0, 1, 8, false},
                                                     {3, -1, 3, 0, 8, true},
                                                     {3, -1, 4, 0, 8, false},
                                                     {-1, 2, 0, 2, 8, true},
                                                     {-1, 2, 0, 2, 9, false}}) {
        ZombieHuntConfiguration hunt;
        hunt.conditions = {8, c.rvWatched, c.failRate};
        Save().LevelFailTimes = c.fails;
        SetLevel(c.levelIndex);
        EXPECT_EQ(hunt.CheckConditions(c.videos), c.starts)
            << c.rvWatched << " " << c.failRate << " " << c.videos << " " << c.fails << " " << c.levelIndex;
    }
}

TEST_F(Hunt, NoneComesWithoutARelaunchAGoalOrAConfiguration) {
    RaceFrom(3, R"("zombieHuntRelaunch": 0)");
    Race().EndZombieHunt();
    SetLevel(20);
    EXPECT_FALSE(Manager().CheckForConditions());

    Record() = {};
    RaceFrom(0, R"("levelGoal": 0)");
    EXPECT_FALSE(IsBarShown());
    Record().IsZombieHuntStarted = false;
    EXPECT_FALSE(Manager().CheckForConditions());

    RestartWith(R"("ZombieHuntConfiguration": "{oops")");
    EXPECT_FALSE(Manager().Configuration().zombieHuntEnabled);
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_THAT(TakeWarnings(), testing::Contains("Disabling Zombie Hunt..."));
}

TEST_F(Hunt, OnlyAWinMovesTheRaceAlsoWhenTheGameIsLeftAtOnce) {
    RaceFrom(2);
    StartLevel(3);
    Enter(GAMEOVER);
    Enter(LOBBY);
    RunSeconds(1.5);
    EXPECT_EQ(Record().CurrentZombieHuntLevel, 2);
    Win(3);
    Configure("");
    EXPECT_EQ(Race().GetPlayer()->GetCurrentStep(), 3);
}

TEST_F(Hunt, RivalsNeverFinishAndTheWinnerRanksFirst) {
    RaceFrom(0);
    const auto rivals = Race().Owner().GetComponentsInChildren<ZombieHuntOpponent>();
    ASSERT_EQ(rivals.size(), 3u);
    Race().GetPlayer()->MoveToStep(10);
    for (int turn = 0; turn < 150; ++turn) {
        RunFrames(1);
        for (const Ref<ZombieHuntOpponent>& rival : rivals)
            rival->MoveToNextStep();
    }
    for (const Ref<ZombieHuntOpponent>& rival : rivals)
        EXPECT_EQ(rival->GetCurrentStep(), 9);
    EXPECT_EQ(Part("ZombieHuntLobby", "You")->FindDescendant("Place")->GetComponent<Text>()->PlainText(), "1");
}

TEST_F(Hunt, RacersOnOneStepCanBeToldApart) {
    RaceFrom(9);
    for (const Ref<ZombieHuntOpponent>& rival : Race().Owner().GetComponentsInChildren<ZombieHuntOpponent>())
        rival->MoveToStep(9);
    RunSeconds(3);
    std::vector<float> places;
    for (const char* racer : {"Rival1", "Rival2", "Rival3", "You"}) {
        const Object& face = *Part("ZombieHuntLobby", racer)->FindDescendant("Head");
        places.push_back(face.Position().x / face.WorldScale().x);
    }
    std::ranges::sort(places);
    for (std::size_t i = 1; i < places.size(); ++i)
        EXPECT_GT(places[i] - places[i - 1], 70) << i;
}

TEST_F(Hunt, TheBarAndTheEndScreenWaitForTheEndOfALevel) {
    RaceFrom(9);
    Win(3);
    Enter(LOBBY);
    StartLevel(4);
    EXPECT_FALSE(RunUntil([] { return IsBarShown() || IsVisible("ZombieHuntEndScreen"); }, 5));
    Enter(GAMEOVER);
    Enter(LOBBY);
    EXPECT_TRUE(IsBarShown());
    EXPECT_TRUE(RunUntil([] { return IsVisible("ZombieHuntEndScreen"); }, 3));
}

TEST_F(Hunt, TheyWaitForTheEndOfAFlightToo) {
    RaceFrom(5);
    Win(9);
    Enter(LOBBY);
    Set(Parameters().EnableStoryBoards, false);
    RunSeconds(0.6);
    Tap("NextWorld");
    ASSERT_TRUE(Player().IsTravelling());
    Race().GetPlayer()->MoveToStep(10);
    RunSeconds(0.3);
    EXPECT_FALSE(RunUntil([] { return IsBarShown() || IsVisible("ZombieHuntEndScreen"); }, 8));
    EXPECT_FALSE(PressablePoint("OpenInventory"));
    ASSERT_TRUE(RunUntil([] { return PressablePoint("Continue").has_value(); }));
    Tap("Continue");
    EXPECT_TRUE(RunUntil([] { return IsVisible("ZombieHuntEndScreen"); }));
    EXPECT_TRUE(!Player().IsTravelling() && IsBarShown());
    EXPECT_FALSE(Part("ZombieHuntLobby", "Holder")->IsActive());
    EXPECT_FALSE(Part("WheelOfFortuneButton", "Holder")->IsActive()) << "the wheel is off";
}

TEST_F(Hunt, TheEarlyStartIsPaidOnceAndOnlyByThoseWhoCan) {
    SetLevel(12);
    Configure("");
    Tap("OpenHunt");
    const auto screen = UIViewManager::GetView("ZombieHuntAnnounceScreen")->GetComponent<ZombieHuntAnnounceScreen>();
    Shortcuts::Inventory().RemoveMoney(Shortcuts::HardCurrency(), Gems() - 19);
    screen->OnGemButtonClicked();
    EXPECT_FALSE(Record().IsZombieHuntStarted);
    Shortcuts::Inventory().AddMoney(Shortcuts::HardCurrency(), 31);
    screen->OnGemButtonClicked();
    screen->OnGemButtonClicked();
    EXPECT_TRUE(Record().IsZombieHuntStarted);
    EXPECT_EQ(Gems(), 30);
}

TEST_F(Hunt, AnUnclaimedWinComesBackAndClosesAlsoWithNothingToPay) {
    RaceFrom(10, R"("coinRewardWeight": 0)");
    ASSERT_TRUE(RunUntil([] { return IsVisible("ZombieHuntEndScreen"); }, 4));
    Tap("Claim");
    RunSeconds(0.5);
    EXPECT_FALSE(IsVisible("ZombieHuntEndScreen") || IsInputBlocked() || Record().IsZombieHuntStarted);
    Configure("");
    EXPECT_EQ(Record().NextZombieHuntStartLevel, 5) << "the relaunch outlives a restart";
}

} // namespace
