#pragma once

#include "core/settings_asset.h"
#include "core/states/game_state.h"
#include "economy/rewards/reward_base.h"
#include "engine/scene/component.h"

struct WinStreakRewardDefinition {
    std::string UniqueId;
    std::shared_ptr<::RewardBase> RewardBase;

    void Describe(Fields& fields);
};

/// The skins and weapons that the streak's gates give, in order.
class WinStreakSettings : public SettingsAssetSingleton<WinStreakSettings> {
public:
    std::vector<WinStreakRewardDefinition> SkinRewards;
    std::vector<WinStreakRewardDefinition> WeaponRewards;

private:
    void Describe(Fields& fields) override;
};

/// The streak counts that pay ("gates") and their prizes, from the parameters `WinStreakGates` and `WinStreakRewards`.
class WinStreakRewards : public Component {
public:
    bool IsRewardIndex(int gate) const;
    /// 0 for a number that is no gate.
    int GetRewardIndex(int gate) const;
    /// It is shared, since a claim rebuilds the table.
    std::shared_ptr<RewardBase> RewardAt(int rewardIndex) const;
    /// Builds the table again, so that a skin or weapon that the player has gives way to the next.
    void RefreshRewards();

    static RewardBase::OverrideData ClaimContext();
    /// Strikes that gate out of what is owed; false when it was not owed.
    static bool TakeOwedGate(int gate);
    /// For a gate that was reached, but whose popup was never answered.
    void PayOwedGate();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;

    WinStreakRewardDefinition DefinitionFor(const std::string& token) const;

    Ref<WinStreakSettings> m_winStreakRewardSettungs;
    std::vector<int> winStreakGates;
    std::vector<WinStreakRewardDefinition> winStreakRewards; ///< One for each gate.
};

/// Counts the levels won in a row. Giving a level up breaks the streak; a revive, the arena and infinite mode do not.
class WinStreak : public Component {
public:
    void UpdateStreakCount(EGameState newState, EGameState oldState);
    void ResetStreakCount(EGameState newState, EGameState oldState);
    /// The design event that giving up after the last defeat sends.
    std::string BreakEventName() const;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;
    void OnDefeat();
    void OnBeforeSave() const;
    void Break();

    int m_countAtDefeat = 0; ///< The game-over screen zeroes the saved count before the lobby comes.
    float m_inGameSpentTime = 0;
};
