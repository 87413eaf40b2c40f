#pragma once

#include <string>

/// An item that a chest shows and then grants.
class IReward {
public:
    virtual ~IReward() = default;

    /// Grants one unit.
    virtual void ClaimReward() = 0;
    /// A translation key.
    virtual std::string RewardName() const = 0;
};
