/*
 * Checks what the merchant offers at a given level, how his indicator points the way to him, and
 * when a daily reward counts as waiting. Most steps go through a helper that sets the level,
 * switches the indicator on and reads the offer this produced. Asking is not neutral, since an
 * offer may be used up by being made.
 */
#include "core/levels/q_level_manager.h"
#include "economy/daily_rewards/daily_reward_manager.h"
#include "economy/weapons/merchant_indicator.h"
#include "engine/canvas/rect_transform.h"
#include "screens/weapons/weapon_screen_test.h"

namespace {

class MerchantSuggestion : public WeaponScreenTest {
protected:
    using enum MerchentState;

    // Each call makes the merchant decide again. The result is a copy, so a later call does not
    // alter it.
    static ActiveMerchentStateData At(int levelIndex, const Ref<Object>& merchant = nullptr) {
        Shortcuts::LevelManager().SetCurrentLevelIndex(levelIndex);
        Merchant().ToggleMerchantIndicator(true, merchant);
        return Merchant().ActiveMerchentSuggestionData;
    }
};

TEST_F(MerchantSuggestion, TrialsKeepTheirCadenceAndComeBeforeUpgradeDeals) {
    Set(Parameters().WeaponTrialDealEnabled, true);
    // Trials start at level 7. A frequency of 5 brings the next at 7 + 5 = 12, 0 leaves it at the
    // first, and -1 offers one at every level from 7 on.
    for (const auto& [frequency, levels] :
         {std::pair(5, std::vector{7, 12}), {0, {7}}, {-1, {7, 8, 9, 10, 11, 12, 13}}}) {
        Set(Parameters().WeaponTrialDealFrequency, frequency);
        std::vector<int> offered;
        for (int level = 0; level <= 13; ++level) {
            if (At(level).ActiveState == TRIAL_OFFER)
                offered.push_back(level);
        }
        EXPECT_EQ(offered, levels);
    }

    Set(Parameters().WeaponUpgradeDealEnabled, true);
    for (const WeaponType type : {KATANA, SHURIKEN, MINIGUN, GRENADE_LAUNCHER})
        Weapons().UnlockWeapon(type);
    // The frequency is still -1 from the loop above, so level 8 is a trial level. With the other
    // four unlocked, the crossbow is left to try, and it comes before any upgrade deal.
    EXPECT_EQ(At(8).Weapon, CROSSBOW);
    Weapons().UnlockWeapon(CROSSBOW);
    Record(RIFLE).Level = 12;
    EXPECT_EQ(At(8).ActiveState, UPGRADE_OFFER);
    // Level 12 is the highest rifle level that still gets a deal here.
    Record(RIFLE).Level = 13;
    EXPECT_EQ(At(8).ActiveState, NONE);
}

TEST_F(MerchantSuggestion, TheCheapestAffordableWeaponIsSuggestedOnce) {
    Set(Parameters().WeaponUnlockSuggestionEnabled, true);
    SetWallet(0, 10);
    EXPECT_EQ(At(1).ActiveState, NONE);
    SetWallet(0, 120);
    EXPECT_EQ(At(1).Weapon, SHOTGUN);
    // Same level and same wallet, but the suggestion was spent by the call before. The poor wallet
    // above did not spend it.
    EXPECT_EQ(At(1).ActiveState, NONE);
}

TEST_F(MerchantSuggestion, TheArrowPointsFromTheEdgeAndStandsUprightOverHim) {
    Set(Parameters().WeaponTrialDealEnabled, true);
    const Ref<Object> merchant = Object::Create("Merchant");
    At(7, merchant);
    const Ref<Object> arrow = Merchant().GetComponentInChildren<MerchantIndicator>()->Owner();
    const Vec2 half = RectTransform::Of(Merchant().Owner()).Size() / 2.0f;

    // The last is behind the camera.
    for (const Vec2& way : {Vec2(-1, 0), Vec2(1, 0), Vec2(0, -1)}) {
        // The vertical part of the screen direction becomes depth in the world. 60 units are far
        // enough to put him out of view.
        merchant->SetPosition(Player().Position() + Vec3(way.x, 0, way.y) * 60.0f);
        RunFrames(1);
        // 0 is the middle of the canvas and 1 its edge, so the arrow must lie near the edge but
        // inside it.
        const float out = glm::dot(Vec2(arrow->LocalPosition()) / half, way);
        EXPECT_TRUE(out > 0.6f && out < 1) << out;
        // The tip is at the lower end of the arrow, hence the minus sign.
        EXPECT_NEAR(glm::dot(Vec2(-arrow->Up()), way), 1, 0.01);
        EXPECT_FALSE(arrow->Find("Crown")->IsActive());
    }
    merchant->SetPosition(Player().Position());
    RunFrames(1);
    EXPECT_NEAR(arrow->Up().y, 1, 0.001);
    EXPECT_TRUE(arrow->Find("Crown")->IsActive());

    Merchant().ToggleMerchantIndicator(false, merchant);
    EXPECT_EQ(Merchant().Owner().ChildCount(), 0);
}

TEST_F(MerchantSuggestion, TheRewardMarkerWaitsForTodayAndForVipDaysButTheFirst) {
    auto& days = Save().DailyRewardData;
    days.clear();
    EXPECT_FALSE(DailyRewardManager::IsRewardWaiting());
    for (int day = 0; day < 3; ++day)
        days.push_back(std::make_shared<DailyRewardDayData>());
    EXPECT_TRUE(DailyRewardManager::IsRewardWaiting());
    days[0]->ClaimedStandard = true;
    // The VIP reward of the first day is unclaimed, yet it does not count.
    EXPECT_FALSE(DailyRewardManager::IsRewardWaiting());
    Save().DailyRewardDay = 2;
    days[2]->ClaimedStandard = days[2]->ClaimedVIP = true;
    // Day 1 has neither reward claimed. Its VIP reward alone keeps the marker up, for claiming
    // that one clears it although the missed standard reward remains.
    EXPECT_TRUE(DailyRewardManager::IsRewardWaiting());
    days[1]->ClaimedVIP = true;
    EXPECT_FALSE(DailyRewardManager::IsRewardWaiting());
}

} // namespace
