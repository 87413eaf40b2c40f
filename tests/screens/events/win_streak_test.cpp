#include "economy/rewards/currency_rewards.h"
#include "economy/win_streak/win_streak.h"
#include "screens/events/events_test.h"

namespace {

class Streak : public EventsTest {
protected:
    Streak() { Set(Parameters().WinStreakEnabled, true); }

    static WinStreakRewards& Table() { return *Shortcuts::Get<WinStreakRewards>(); }
    static std::shared_ptr<RewardBase> Skin(std::size_t index) {
        return Shortcuts::Get<WinStreakSettings>()->SkinRewards.at(index).RewardBase;
    }
    void ShowVictory() {
        UIViewManager::ShowView("VictoryScreen");
        RunFrames(1);
    }
};

TEST_F(Streak, ItCountsAndBreaksOnlyFromItsFirstLevel) {
    Save().ShownWheelOfFortune = true;
    Win(9);
    EXPECT_EQ(Save().StreakCount, 0);
    Enter(LOBBY);
    Win(10);
    EXPECT_EQ(Save().StreakCount, 1);
    Enter(LOBBY);
    for (const auto& [levelIndex, left] : {std::pair(10, 1), std::pair(11, 0)}) {
        StartLevel(levelIndex);
        Enter(GAMEOVER);
        Enter(LOBBY);
        EXPECT_EQ(Save().StreakCount, left);
    }
}

TEST_F(Streak, TheBreakEventCarriesTheCountThatWasLost) {
    const Ref<WinStreak> streak = Table().GetComponent<WinStreak>();
    for (const char* expected : {"streak_max:4", "streak_broke:4"}) {
        Save().StreakCount = 4;
        StartLevel(11);
        Enter(GAMEOVER);
        std::string sent;
        Referable listener;
        Shortcuts::GameStateManager().RegisterOnExitState(
            GAMEOVER, {&listener, [&](EGameState, EGameState) { sent = streak->BreakEventName(); }});
        RunSeconds(2.5);
        Tap("NoThanks");
        EXPECT_EQ(sent, expected);
    }
}

TEST_F(Streak, APlainWinShowsItsBlockAndLeadsToTheLobby) {
    Save().StreakCount = 6;
    Win(11);
    ShowVictory();
    RunSeconds(1.5);
    EXPECT_TRUE(IsInputBlocked());
    EXPECT_TRUE(!Shows("6") && Shows("7") && Shows("8") && Shows("9"));
    EXPECT_TRUE(RunUntil([] { return State() == LOBBY; }, 3));
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(Streak, AGatePaysOnceHoweverItsScreenEnds) {
    enum class Ending { Crash, Lobby, Claim };
    for (const Ending ending : {Ending::Crash, Ending::Lobby, Ending::Claim}) {
        SCOPED_TRACE(static_cast<int>(ending));
        // The prize is too large to be mistaken for the level's pay.
        RestartWith(R"("WinStreakRewards": "1000", "WofEnabled": false)");
        Save().StreakCount = 2;
        const float before = Gems();
        Win(10);
        ShowVictory();
        ASSERT_TRUE(RunUntil([] { return PressablePoint("Claim").has_value(); }, 5));
        if (ending == Ending::Lobby)
            Enter(LOBBY);
        if (ending == Ending::Claim) {
            Tap("Claim");
            ASSERT_TRUE(RunUntil([] { return State() == LOBBY; }, 3));
        }
        SaveAndCrash();
        SaveAndCrash();
        EXPECT_NEAR(Gems(), before + 1000, 20);
    }
}

TEST_F(Streak, AGateSkipsASkinThatWasGotElsewhereAndLeavesOneForTheNext) {
    const std::shared_ptr<RewardBase> first = Skin(0);
    first->Claim({}, nullptr);
    Save().StreakCount = 14;
    Win(11);
    ShowVictory();
    RunSeconds(3);
    Tap("Claim");
    EXPECT_FALSE(Skin(1)->CanBeRewarded({}));
    EXPECT_EQ(Table().RewardAt(Table().GetRewardIndex(15)), Skin(2));
    EXPECT_TRUE(Shows("16")) << "the next block";
}

TEST_F(Streak, TheTableSurvivesBadParameters) {
    Set(Parameters().WinStreakGates, "2_4_6");
    Set(Parameters().WinStreakRewards, "skin_nonsense");
    Table().RefreshRewards();
    EXPECT_EQ(Table().RewardAt(0), Skin(0));
    const auto& fallback = dynamic_cast<const RewardCurrency&>(*Table().RewardAt(1));
    EXPECT_EQ(std::pair(fallback.Currency(), fallback.Quantity()), std::pair(Shortcuts::HardCurrency(), 100));
    EXPECT_FALSE(Table().IsRewardIndex(6));
    EXPECT_EQ(WinStreakRewards::ClaimContext().Origin, "winStreak");

    Set(Parameters().WinStreakGates, "2_x");
    Table().RefreshRewards();
    EXPECT_FALSE(Table().IsRewardIndex(2));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("COULD NOT PARSE REWARDS")));
}

} // namespace
