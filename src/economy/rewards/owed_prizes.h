#pragma once

#include "core/save/game_enums.h"
#include "economy/rewards/reward_base.h"

/// Money that the wallet has not had yet.
struct Earnings {
    int Coins = 0;
    int Gems = 0;

    void Pay() const;
    void Describe(Fields& fields);
};

/// What has been won but not handed over yet. It is saved, so that a game that ends in between settles it at its next
/// start. Whoever settles it strikes it out first.
struct OwedPrizes : Described {
    // These follow from the running game. Their owners settle them as they start, and from then on work them out before
    // each save.
    Earnings Unpaid;           ///< Of a level, a visit to the arena or a run, until the lobby or a recap pays.
    int PiggyBankGems = 0;     ///< Of a victory, until they land.
    bool HuntStep = false;     ///< For a victory that the race has not counted.
    bool IsStreakLost = false; ///< By a defeat that the player has not come back from.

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
