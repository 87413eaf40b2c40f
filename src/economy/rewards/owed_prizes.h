#pragma once

#include "core/save/game_enums.h"
#include "economy/rewards/reward_base.h"

/// Prizes that are won before they are handed over. They are saved, so that a game that ends in between pays them at
/// its next start. Whoever pays one strikes it out first.
struct OwedPrizes : Described {
    std::string WheelRewardId; ///< The id of the slot that the wheel is heading for; empty for none.
    std::optional<int> StreakGate;
    /// A trial that was a prize is handed over level by level. Other trials end with the game.
    WeaponType TrialWeapon = WeaponType::RIFLE;
    int TrialGames = 0; ///< The level starts that it still covers.

    static std::shared_ptr<OwedPrizes> Load();
    /// The context in which the wheel and the streak pay, short of its fly-ins.
    static RewardBase::OverrideData Context(std::string origin);
    /// Grants a prize whose screen has gone, so without a fly-in.
    static void PayUnseen(RewardBase& reward, const RewardBase::OverrideData& overrideData);

    void Describe(Fields& fields) override;
};
