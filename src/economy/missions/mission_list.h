#pragma once

#include "core/settings_asset.h"

#include <memory>

class MissionHandler;
class RewardBase;

enum class MissionDifficulty { Easy, Medium, Hard };

/// Missions in the order in which they are offered, as a file in `assets/missions/`.
class MissionList : public Asset {
public:
    static constexpr std::string_view kFolder = "missions";

    struct MissionDefinition {
        std::string UniqueId;
        std::shared_ptr<MissionHandler> Type; ///< A prototype, which is never started.
        std::shared_ptr<RewardBase> Reward;
        ::MissionDifficulty MissionDifficulty = ::MissionDifficulty::Easy;

        /// What the parameter `MissionsRewards` gives its difficulty.
        int GetRewardAmount() const;
        void Describe(Fields& fields);
    };

    std::vector<MissionDefinition> MissionDefinitions;
    /// No longer offered. A player who has completed one can still claim it.
    std::vector<MissionDefinition> RetiredDefinitions;

    /// Null for an id that it lacks, retired ones included.
    const MissionDefinition* GetMissionDefinition(std::string_view key) const;
    bool IsRetired(std::string_view key) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};

/// Every achievement, in the order of their cards.
class AchievementList : public SettingsAssetSingleton<AchievementList> {
public:
    using AchievementDefinition = MissionList::MissionDefinition;

    std::vector<AchievementDefinition> AchievementsDefinitions;

    /// Null for an id that it lacks.
    const AchievementDefinition* GetAchievementDefinition(std::string_view key) const;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};
