#pragma once

#include "core/settings_asset.h"
#include "economy/rewards/reward_base.h"
#include "engine/scene/component.h"

struct WheelOfFortuneRewardDefinition {
    std::string UniqueId;
    std::shared_ptr<::RewardBase> RewardBase;

    void Describe(Fields& fields);
};

/// What the wheel can give. Skins and weapons come in the order of their lists.
class WheelOfFortuneSettings : public SettingsAssetSingleton<WheelOfFortuneSettings> {
public:
    using Definitions = std::vector<WheelOfFortuneRewardDefinition>;

    Definitions GemRewards;
    Definitions SkinRewards;
    Definitions WeaponRewards;
    Definitions PlayerUpgradeReward;
    WheelOfFortuneRewardDefinition WeaponTokenReward; ///< Stands in for what the player has no use for.

private:
    void Describe(Fields& fields) override;
};

/// Says what each slot of the wheel holds just now, and sees to it that a spin is paid exactly once.
class WheelOfFortuneManager : public Component {
public:
    /// An id is "Gem", "Skin", "Weapon" or "PlayerUpgrade", then "_" and a number that only gems look at.
    WheelOfFortuneRewardDefinition GetRewardForId(std::string_view id) const;
    /// Drops the skins and weapons that the player has by now.
    void RefreshRewards();

    static RewardBase::OverrideData ClaimContext();
    /// From the start of a spin until `TakeOwedPrize`, the save remembers its prize.
    static void OwePrize(std::string rewardId);
    /// False when there is none to pay.
    static bool TakeOwedPrize();
    /// For a spin that did not get as far as its card.
    void PayOwedPrize();

private:
    using Definitions = WheelOfFortuneSettings::Definitions;

    void OnCreate() override;
    void OnStart() override;

    void SetGemAmounts();
    void SetBestReward();
    const WheelOfFortuneRewardDefinition& FirstOrToken(const Definitions& list) const;

    Definitions gemRewards;
    Definitions skinRewards;
    Definitions weaponRewards;
    Definitions playerUpgradeReward;
    WheelOfFortuneRewardDefinition weaponTokenReward;
    WheelOfFortuneRewardDefinition BestReward;
};
