#pragma once

#include <string>

/// A prize that is an object of its own, which a chest can hold, name and hand over.
class IReward {
public:
    virtual ~IReward() = default;

    virtual void ClaimReward() = 0;
    /// A translation key.
    virtual std::string RewardName() const = 0;
};
