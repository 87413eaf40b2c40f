#include "economy/daily_rewards/daily_reward_manager.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "economy/daily_rewards/daily_reward_settings.h"
#include "economy/products/product_holdings.h"
#include "economy/rewards/reward_base.h"

REGISTER_COMPONENT(DailyRewardManager);

namespace {

constexpr int kDaysInWeek = DailyRewardSettings::kDaysInWeek;
constexpr int kOpeningHour = 10;

const DailyRewardSettings& Settings() {
    return *Shortcuts::Get<DailyRewardSettings>();
}

bool IsKnown(const std::shared_ptr<DailyRewardDayData>& day) {
    return day && Settings().GetRewardForId(day->RewardStandardId) && Settings().GetRewardForId(day->RewardVIPId);
}

void FillFixedWeek(const DailyRewardSettings::Week& standard, const DailyRewardSettings::Week& vip) {
    for (std::size_t i = 0; i < kDaysInWeek; ++i) {
        DailyRewardDayData& day = *Shortcuts::SaveData().DailyRewardData[i];
        day.RewardStandardId = standard[i].UniqueId;
        day.RewardVIPId = vip[i].UniqueId;
        standard[i].RewardBase->GenerateRandomValue(day.RandomDataStandard);
        vip[i].RewardBase->GenerateRandomValue(day.RandomDataVIP);
    }
}

} // namespace

bool DailyRewardManager::HoldsVip() {
    return Shortcuts::Get<ProductHoldings>()->Holds(Products::kVipSubscription);
}

bool DailyRewardManager::IsRewardWaiting() {
    const auto& days = Shortcuts::SaveData().DailyRewardData;
    const int today = Shortcuts::SaveData().DailyRewardDay;
    if (today < 0 || today >= std::ssize(days) || !days[today])
        return false;
    const auto isVipUnclaimed = [](const auto& day) { return day && !day->ClaimedVIP; };
    return !days[today]->ClaimedStandard ||
           (HoldsVip() && std::any_of(days.begin() + 1, days.begin() + today + 1, isVipUnclaimed));
}

DateTime DailyRewardManager::NextDayOpening() {
    const DateTime lastClaim =
        IsRewardWaiting() ? DateTime::Now() : StoredMoment(Shortcuts::SaveData().LastDailyRewardClaim);
    return lastClaim.Date().AddDays(1).AddHours(kOpeningHour);
}

void DailyRewardManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    if (auto& days = Shortcuts::SaveData().DailyRewardData; !std::ranges::all_of(days, IsKnown))
        days.clear();
    RefreshReward();
}

void DailyRewardManager::OnUpdate() {
    if (RefreshTimer())
        RefreshReward();
}

void DailyRewardManager::RefreshReward() {
    GameSaveData& save = Shortcuts::SaveData();
    if (save.DailyRewardDay < 0 || save.DailyRewardDay >= kDaysInWeek)
        save.DailyRewardDay = 0;
    if (std::ssize(save.DailyRewardData) == kDaysInWeek)
        return;

    save.DailyRewardData.resize(kDaysInWeek);
    std::ranges::generate(save.DailyRewardData, [] { return std::make_shared<DailyRewardDayData>(); });
    if (save.DailyRewardWeek <= 0) {
        FillFixedWeek(Settings().FirstWeekRewards, Settings().FirstWeekRewardsVIP);
    } else if (save.DailyRewardWeek == 1) {
        FillFixedWeek(Settings().SecondWeekRewards, Settings().SecondWeekRewardsVIP);
    } else {
        GenerateRandomReward(false);
        GenerateRandomReward(true);
    }
}

void DailyRewardManager::GenerateRandomReward(bool vip) {
    const auto& authored = vip ? Settings().RandomRewardsVIP : Settings().RandomRewards;
    WeightedPool<std::size_t> whole;
    WeightedPool<std::size_t> rewardable;
    for (std::size_t i = 0; i < authored.Data().size(); ++i) {
        whole.Add(i, authored.Weights()[i]);
        if (authored.Data()[i].RewardBase->CanBeRewarded({}))
            rewardable.Add(i, authored.Weights()[i]);
    }
    const WeightedPool<std::size_t>& pool = rewardable.Count() > 0 ? rewardable : whole;
    for (const auto& day : Shortcuts::SaveData().DailyRewardData)
        (vip ? day->RewardVIPId : day->RewardStandardId) = authored.Data()[pool.PickRandom()].UniqueId;
}

bool DailyRewardManager::RefreshTimer() {
    GameSaveData& save = Shortcuts::SaveData();
    if (std::ssize(save.DailyRewardData) != kDaysInWeek || IsRewardWaiting() || DateTime::Now() <= NextDayOpening())
        return false;
    if (++save.DailyRewardDay >= kDaysInWeek) {
        save.DailyRewardDay = 0;
        ++save.DailyRewardWeek;
        save.DailyRewardData.clear();
    }
    return true;
}
