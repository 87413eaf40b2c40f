#pragma once

#include "economy/rewards/reward_base.h"

/// Prizes that are won before they are handed over. They are saved, so that a game that ends in between pays them at
/// its next start. Whoever pays one strikes it out first.
struct OwedPrizes : Described {
    std::string WheelRewardId; ///< The id of the slot that the wheel is heading for; empty for none.
    std::optional<int> StreakGate;

    static std::shared_ptr<OwedPrizes> Load();
    /// The context in which the wheel and the streak pay, short of its fly-ins.
    static RewardBase::OverrideData Context(std::string origin);
    /// Grants a prize whose screen has gone, so without a fly-in.
    static void PayUnseen(RewardBase& reward, const RewardBase::OverrideData& overrideData);

    void Describe(Fields& fields) override;
};
