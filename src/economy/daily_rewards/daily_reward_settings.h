#pragma once

#include "core/settings_asset.h"
#include "core/util/weighted_pool.h"

class RewardBase;

/// The prizes of the calendar's two tracks: two fixed weeks, and the pools from which every later week is drawn.
class DailyRewardSettings : public SettingsAssetSingleton<DailyRewardSettings> {
public:
    static constexpr int kDaysInWeek = 7;

    struct DailyRewardDefinition {
        std::string UniqueId; ///< Across all six lists.
        std::shared_ptr<::RewardBase> RewardBase;

        void Describe(Fields& fields);
    };
    using Week = std::vector<DailyRewardDefinition>;

    Week FirstWeekRewards;
    Week FirstWeekRewardsVIP;
    Week SecondWeekRewards;
    Week SecondWeekRewardsVIP;
    WeightedPool<DailyRewardDefinition> RandomRewards;
    WeightedPool<DailyRewardDefinition> RandomRewardsVIP;

    /// Null for an id that no list has.
    const DailyRewardDefinition* GetRewardForId(std::string_view id) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;

    std::map<std::string, const DailyRewardDefinition*, std::less<>> m_rewardDictionary;
};
