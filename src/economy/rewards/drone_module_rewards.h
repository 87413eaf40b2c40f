#pragma once

#include "economy/rewards/reward_base.h"

/// Parts of a drone module, which the progress bar counts in one by one.
class DroneModuleRewardBase : public RewardBase {
public:
    Sprite GetTexture(const OverrideData& overrideData) const override;
    int GetAmount(const OverrideData& overrideData) const override { return Loot(overrideData).Quantity; }
    bool DisplayAmount(const OverrideData&) const override { return true; }
    void Claim(const OverrideData& overrideData, std::function<void()> onEnd) override;
    /// False once the module that they are for is full.
    bool CanBeRewarded(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

protected:
    explicit DroneModuleRewardBase(EDroneModuleType type)
        : RewardBase(RewardType::DRONEMODULE), m_droneModuleType(type) {}

    EDroneModuleType m_droneModuleType;

private:
    virtual DroneLoot Loot(const OverrideData& overrideData) const = 0;
};

/// So many parts of one module.
class RewardDroneModule : public DroneModuleRewardBase {
public:
    explicit RewardDroneModule(EDroneModuleType type = EDroneModuleType::RIFLE, int quantity = 0)
        : DroneModuleRewardBase(type), m_quantity(quantity) {}

    void Describe(Fields& fields) override;

private:
    DroneLoot Loot(const OverrideData&) const override { return {m_droneModuleType, m_quantity}; }

    int m_quantity;
};

/// Loot that its owner draws once. Without a draw it is a few parts of the authored module.
class RewardDroneModuleRandom : public DroneModuleRewardBase {
public:
    using DroneLoot = ::DroneLoot;

    explicit RewardDroneModuleRandom(EDroneModuleType type = EDroneModuleType::RIFLE) : DroneModuleRewardBase(type) {}

    bool CanBeRewarded(const OverrideData& overrideData) const override;
    bool GenerateRandomValue(RewardRandomData& output) const override;

private:
    DroneLoot Loot(const OverrideData& overrideData) const override;
};
