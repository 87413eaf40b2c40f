/*
 * Checks that moments kept in the save cannot stretch a wait when the clock is changed. One test
 * stores moments a year ahead and restarts the game on them; the other turns the clock back while
 * the game runs. Both then advance the calendar by ordinary amounts and expect chests, missions,
 * rewards and offers to come due as usual.
 */
#include "core/save/game_save_data.h"
#include "economy/chests/treasure_chest_object.h"
#include "economy/missions/mission_manager.h"
#include "screens/chests/chest_canvas.h"
#include "screens/drone/drone_module_merchant_trigger.h"
#include "screens/screen_test.h"
#include "screens/shop/daily_deals.h"
#include "world/base/section.h"

namespace {

class StoredMomentTest : public ScreenTest {
protected:
    static GameSaveData& Save() { return Shortcuts::SaveData(); }
};

TEST_F(StoredMomentTest, AClockThatWasAYearAheadMakesNoWaitLonger) {
    const DateTime ahead = DateTime::Now().AddDays(365);
    Section::Find("Z1-3")->UnlockSection();
    Save().AllChestData.at("C1-1") = {.IsChestTimerStarted = true, .ChestOpenEndTime = ahead};
    Save().ActiveMissions.clear();
    // With no mission active, all three have to come from these times.
    Save().NextMissionTimes = {ahead, ahead, ahead};
    Save().DailyRewardData.at(0)->ClaimedStandard = true;
    for (DateTime* start : {&Save().LastDailyRewardClaim, &Save().LastDroneModuleSellableRefresh,
                            &Save().LastDailyDealRefreshTime, &Save().LastDailyMissionTodayTime})
        *start = ahead;
    RestartGame();
    Boot();
    EXPECT_LE(DroneModuleMerchantTrigger::TimeUntilRefresh().TotalHours(), 6);
    const auto deals = UIViewManager::GetView("IAPShopScreen")->GetComponentInChildren<DailyDealGenerator>();
    EXPECT_LE(deals->GetTimeUntilNextDeal().TotalHours(), 24);

    // Two days outlast the waits of 6 and 24 hours checked above but are nowhere near 365, so what
    // follows can only happen if the stored moments were cut short.
    Calendar::Advance(TimeSpan::FromDays(2));
    RunSeconds(1);
    EXPECT_GT(DateTime::Now(), Save().AllChestData.at("C1-1").ChestOpenEndTime);
    EXPECT_EQ(Save().ActiveMissions.size(), 3u);
    EXPECT_EQ(Save().DailyRewardDay, 1);
}

TEST_F(StoredMomentTest, NorDoesOneThatGoesBackWhileTheGameIsOpen) {
    Section::Find("Z1-3")->UnlockSection();
    const Ref<Object> chest = Section::Find("Z1-3")->GetComponentInChildren<TreasureChestObject>()->Owner();
    UIViewManager::ShowView("ChestUnlock")->GetComponent<ChestCanvas>()->Setup("C1-1", 3, 10);
    RunSeconds(1);
    Tap("StartTimer");
    MissionManager& missions = *Shortcuts::Get<MissionManager>();
    // Finishing a mission changes the list, so its front is fetched anew each time. One mission
    // stays active and two are left to wait for.
    while (Save().ActiveMissions.size() > 1)
        missions.FinishQuest(missions.MissionDataToHandler().Handlers().front());
    Save().IAPUserWiseData = std::make_shared<AdaptiveIAPUserWiseData>(
        AdaptiveIAPUserWiseData{.OfferTime = 2, .PopupEndTime = DateTime::Now().AddDays(2)});

    // Left alone, the offer would now have 2 + 30 = 32 days to run, or 768 hours, against the 48
    // it was given.
    Calendar::Advance(TimeSpan::FromDays(-30));
    RunSeconds(2);
    EXPECT_LE((Save().IAPUserWiseData->PopupEndTime - DateTime::Now()).TotalHours(), 48);
    // From here the checks fall about 3, 5 and 60 minutes after the jump: the chest first, then
    // the second mission, then the third.
    Calendar::Advance(TimeSpan::FromMinutes(3));
    RunSeconds(2);
    EXPECT_TRUE(chest->FindDescendant("OpenReady")->IsActive());
    Calendar::Advance(TimeSpan::FromMinutes(2));
    RunSeconds(1);
    EXPECT_EQ(Save().ActiveMissions.size(), 2u);
    Calendar::Advance(TimeSpan::FromMinutes(55));
    RunSeconds(1);
    EXPECT_EQ(Save().ActiveMissions.size(), 3u);
}

} // namespace
