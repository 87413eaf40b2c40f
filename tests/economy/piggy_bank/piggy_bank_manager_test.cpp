#include "economy/piggy_bank/piggy_bank_manager.h"

#include "support/player_test.h"
#include "ui_framework/views/ui_view_manager.h"

class PiggyBankManagerTest : public PlayerTest {
protected:
    static PiggyBankManager& Bank() { return *Shortcuts::Get<PiggyBankManager>(); }
};

TEST_F(PiggyBankManagerTest, ALevelYieldsThreeTimesItsGemsWithinBounds) {
    for (const auto& [dropped, yield] : {std::pair{0, 1}, {4, 12}, {7, 30}}) {
        Bank().AddGemsEarnedInThisLevel(dropped);
        EXPECT_EQ(Bank().GetEarnedGemsThisLevel(), yield);
    }
    EnterState(EGameState::INGAME);
    EXPECT_EQ(Bank().GetEarnedGemsThisLevelRaw(), 0);

    Bank().AddGemsEarnedInThisLevel(4);
    EnterState(EGameState::GAMEOVER);
    EnterState(EGameState::INGAME);
    EXPECT_EQ(Bank().GetEarnedGemsThisLevelRaw(), 4) << "a revive goes on with the same level";
}

TEST_F(PiggyBankManagerTest, ItOffersItselfNearlyFullAndFullAndThenGrows) {
    RestartGame();
    BootGame();
    EXPECT_EQ(Bank().GetStoredGems(), 100) << "the first gems are put in once";
    Bank().AddGemsInPiggyBank(139);
    EXPECT_FALSE(Bank().IsPiggyBankScreenAvailable());
    Bank().AddGemsInPiggyBank(1);
    EXPECT_TRUE(Bank().IsPiggyBankScreenAvailable());
    Bank().ShowPiggyBankScreen();
    RunFrames();
    EXPECT_FALSE(Bank().IsPiggyBankScreenAvailable());

    for (const int capacity : {300, 800, 2000, 2000}) {
        Bank().AddGemsInPiggyBank(5000);
        EXPECT_EQ(Bank().GetStoredGems(), capacity);
        EXPECT_TRUE(Bank().IsPiggyBankScreenAvailable());
        EXPECT_FALSE(Save().PiggyBankScreenShownForCurrentLevel);
        UIViewManager::HideView(PiggyBankManager::kViewName, true);
        EnterState(EGameState::INGAME);
        EnterState(EGameState::LOBBY);
        Bank().CheckPiggyBankScreenShownForLevel();
        RunFrames();
        EXPECT_TRUE(Save().PiggyBankScreenShownForCurrentLevel);
        Bank().LevelUp();
        EXPECT_EQ(Bank().GetStoredGems(), 0);
    }
}
