#include "economy/daily_rewards/daily_reward_settings.h"

#include "economy/rewards/reward_base.h"

REGISTER_SETTINGS(DailyRewardSettings, "daily_rewards");

void DailyRewardSettings::DailyRewardDefinition::Describe(Fields& fields) {
    fields.Required("UniqueId", UniqueId);
    fields.Required("RewardBase", RewardBase);
}

void DailyRewardSettings::Describe(Fields& fields) {
    fields.Required("FirstWeekRewards", FirstWeekRewards);
    fields.Required("FirstWeekRewardsVIP", FirstWeekRewardsVIP);
    fields.Required("SecondWeekRewards", SecondWeekRewards);
    fields.Required("SecondWeekRewardsVIP", SecondWeekRewardsVIP);
    fields.Required("RandomRewards", RandomRewards);
    fields.Required("RandomRewardsVIP", RandomRewardsVIP);
}

void DailyRewardSettings::OnLoaded() {
    const auto index = [this](const std::vector<DailyRewardDefinition>& list) {
        for (const DailyRewardDefinition& definition : list) {
            if (!m_rewardDictionary.emplace(definition.UniqueId, &definition).second)
                throw AssetError("the id \"" + definition.UniqueId + "\" is used twice");
        }
    };
    for (const Week* week : {&FirstWeekRewards, &FirstWeekRewardsVIP, &SecondWeekRewards, &SecondWeekRewardsVIP}) {
        // A shorter week would never advance.
        if (std::ssize(*week) != kDaysInWeek)
            throw AssetError("a week has seven rewards");
        index(*week);
    }
    for (const auto* pool : {&RandomRewards, &RandomRewardsVIP}) {
        if (pool->Count() == 0)
            throw AssetError("a pool is empty");
        index(pool->Data());
    }
    SettingsAssetSingleton::OnLoaded();
}

const DailyRewardSettings::DailyRewardDefinition* DailyRewardSettings::GetRewardForId(std::string_view id) const {
    const auto found = m_rewardDictionary.find(id);
    return found == m_rewardDictionary.end() ? nullptr : found->second;
}
