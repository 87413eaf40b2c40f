/*
 * Moves the clock, edits the save and restarts the game to check the seven-day reward calendar:
 * when the next day opens, how an odd save is mended, how random prizes are drawn and what a claim
 * pays. The current day and the record of each day live in the save. The manager moves the day on
 * while frames run, and it fills the records again when they have been emptied.
 */
#include "core/save/game_save_data.h"
#include "economy/daily_rewards/daily_reward_manager.h"
#include "economy/daily_rewards/daily_reward_settings.h"
#include "economy/products/product_holdings.h"
#include "economy/rewards/free_use_rewards.h"
#include "engine/canvas/image.h"
#include "screens/daily_rewards/daily_reward_screen.h"
#include "screens/screen_test.h"

namespace {

class DailyRewardsTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }
    static DailyRewardSettings& Settings() { return *Shortcuts::Get<DailyRewardSettings>(); }

    int DayAt(DateTime moment) {
        // The calendar moves by a span, so the target is turned into its distance from now. The
        // frame that follows lets the day change before it is read.
        Calendar::Advance(moment - DateTime::Now());
        RunFrames();
        return Save().DailyRewardDay;
    }
    void Restart() {
        RestartGame();
        Boot();
    }
};

TEST_F(DailyRewardsTest, TheNextDayOpensAtTenAfterTheDayOfTheClaimAndSkipsNone) {
    const DateTime midnight = DateTime::Now().Date().AddDays(5);
    EXPECT_EQ(DayAt(midnight), 0);
    Save().DailyRewardData[0]->ClaimedStandard = true;
    // The claim falls at 00:10. The next day opens at ten on the following morning, 34 hours after
    // this midnight, and not 24 hours after the claim.
    Save().LastDailyRewardClaim = midnight.AddMinutes(10);
    EXPECT_EQ(DayAt(midnight.AddHours(33.9)), 0);
    EXPECT_EQ(DayAt(midnight.AddHours(34.1)), 1);
    // Day 1 is still unclaimed, so the calendar stays there however much time passes.
    EXPECT_EQ(DayAt(midnight.AddDays(9)), 1);
}

TEST_F(DailyRewardsTest, TheDayWaitsForVipRewardsOnlyWhileVipIsHeld) {
    Save().DailyRewardDay = 1;
    Save().DailyRewardData[1]->ClaimedStandard = true;
    EXPECT_EQ(DayAt(DateTime::Now()), 1);
    // Only the VIP half of day 1 is open. Once VIP is gone nothing holds the day back.
    Shortcuts::Get<ProductHoldings>()->SetHeld(Products::kVipSubscription, false);
    EXPECT_FALSE(DailyRewardManager::IsRewardWaiting());
    EXPECT_EQ(DayAt(DateTime::Now()), 2);
}

TEST_F(DailyRewardsTest, AnOddSaveIsMendedAtTheStart) {
    // Days run from 0 to 6, so these are the nearest values outside on either side.
    for (const int day : {-1, 7}) {
        Save().DailyRewardDay = day;
        Save().DailyRewardWeek = 1;
        Save().DailyRewardData[3]->RewardVIPId = "gone";
        Restart();
        EXPECT_EQ(Save().DailyRewardDay, 0);
        // Weeks count from zero, so week 1 takes its prizes from the second week's list.
        EXPECT_EQ(Save().DailyRewardData.at(3)->RewardVIPId, Settings().SecondWeekRewardsVIP[3].UniqueId);
    }
}

TEST_F(DailyRewardsTest, APoolLeavesOutWhatIsPointlessUnlessThatIsAll) {
    Save().IsPowerupFree = true;
    Settings().RandomRewards.Clear();
    Settings().RandomRewards.Add({"powerups", std::make_shared<RewardPowerUps>(1)}, 1000);
    Settings().RandomRewardsVIP = Settings().RandomRewards;
    // At 1000 to 1 a plain draw would hardly give spins seven times. They come because free
    // powerups are left out; the standard pool holds nothing else and keeps them.
    Settings().RandomRewardsVIP.Add({"spins", std::make_shared<RewardWheelOfFortuneSpins>(1)}, 1);
    Save().DailyRewardWeek = 2;
    Save().DailyRewardData.clear();
    Shortcuts::Get<DailyRewardManager>()->RefreshReward();
    ASSERT_EQ(Save().DailyRewardData.size(), 7u);
    for (const auto& day : Save().DailyRewardData)
        EXPECT_EQ(day->RewardStandardId + " " + day->RewardVIPId, "powerups spins");
}

TEST_F(DailyRewardsTest, APrizeThatHasBecomeUselessIsPaidInCoins) {
    Save().DailyRewardWeek = 1;
    Save().DailyRewardDay = 2;
    Save().DailyRewardData.clear();
    Restart();
    // Filled only after the restart has set up the week, so the prize loses its use afterwards.
    Save().DroneModulesData[EDroneModuleType::RIFLE].Level = DroneModuleData::MAX_DRONE_MODULE_LEVEL;
    const float coins = Coins();
    UIViewManager::ShowView("DailyMenu");
    RunSeconds(0.5);
    Tap("CalendarTab");
    // Read before the claim, to compare the amount promised with the amount paid.
    const std::vector<std::string> shown = Canvases::VisibleTexts();
    Tap("Day3");
    RunSeconds(4);
    ASSERT_GT(Coins(), coins);
    EXPECT_THAT(shown, testing::Contains(fmt::format("x{}", Coins() - coins)));
}

TEST_F(DailyRewardsTest, AMissedStandardPrizeHasNeitherAButtonNorTheLockedLook) {
    Save().DailyRewardDay = 1;
    UIViewManager::ShowView("DailyMenu");
    RunSeconds(0.5);
    Tap("CalendarTab");
    const auto lookOf = [](std::string_view slot) {
        return Part("DailyMenu", slot)->GetComponent<Image>()->GetSprite();
    };
    // The missed first day looks like the open second one, unlike the third, which is still
    // locked.
    EXPECT_EQ(lookOf("Day1"), lookOf("Day2"));
    EXPECT_NE(lookOf("Day1"), lookOf("Day3"));
    EXPECT_FALSE(Part("DailyMenu", "Day1")->FindDescendant("Take")->IsActiveSelf());
    EXPECT_TRUE(Part("DailyMenu", "VipDay1")->FindDescendant("Take")->IsActiveSelf());
}

TEST_F(DailyRewardsTest, AClaimPaysOnceAndInFullWhenTheGameEndsInIt) {
    const float coins = Coins();
    const int prize = Settings().FirstWeekRewards[0].RewardBase->GetAmount({});
    UIViewManager::ShowView("DailyMenu");
    RunSeconds(0.5);
    Tap("CalendarTab");
    Tap("Day1");
    // Calls the slot directly for a second claim, past any block on touches. The restart follows
    // at once and cuts the payout short.
    Part("DailyMenu", "Day1")->GetComponent<DailyRewardSlot>()->OnClick();
    Restart();
    EXPECT_EQ(Coins(), coins + static_cast<float>(prize));
    EXPECT_TRUE(Save().DailyRewardData[0]->ClaimedStandard);
}

} // namespace
