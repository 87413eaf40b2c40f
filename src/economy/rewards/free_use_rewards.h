#pragma once

#include "economy/rewards/reward_base.h"

/// Something that would otherwise cost a video or a purchase. These kinds cannot be drawn for, so they fit no mission,
/// achievement or fixed week of the calendar.
class FreeUseReward : public InstantReward {
public:
    bool GenerateRandomValue(RewardRandomData& output) const final;

protected:
    using InstantReward::InstantReward;
};

/// A number of free uses.
class CountedReward : public FreeUseReward {
public:
    int GetAmount(const OverrideData&) const override { return m_count; }
    void SetAmount(const OverrideData&, int amount) override { m_count = amount; }
    bool DisplayAmount(const OverrideData&) const override { return true; }
    bool CanBeRewarded(const OverrideData&) const override { return true; }

protected:
    CountedReward(RewardType type, int count) : FreeUseReward(type), m_count(count) {}

    int m_count;
};

/// Entries to the arena.
class RewardArenaLevel : public CountedReward {
public:
    explicit RewardArenaLevel(int freeAccessCount = 0) : CountedReward(RewardType::ARENALEVELS, freeAccessCount) {}

    Sprite GetTexture(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

private:
    void Grant() override;
};

/// Powerups without a video. More than `kMostCounted` makes them free for good.
class RewardPowerUps : public CountedReward {
public:
    static constexpr int kMostCounted = 100;

    explicit RewardPowerUps(int freePowerupsCount = 0) : CountedReward(RewardType::POWERUPS, freePowerupsCount) {}

    Sprite GetTexture(const OverrideData& overrideData) const override;
    bool DisplayAmount(const OverrideData&) const override { return m_count <= kMostCounted; }
    bool CanBeRewarded(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

private:
    void Grant() override;
};

/// Spins of the wheel of fortune.
class RewardWheelOfFortuneSpins : public CountedReward {
public:
    explicit RewardWheelOfFortuneSpins(int numberOfSpins = 0) : CountedReward(RewardType::WOFSPINS, numberOfSpins) {}

    Sprite GetTexture(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

private:
    void Grant() override;
};

/// Can be shown but never granted, so no pool or offer keeps it. Claiming it throws `std::logic_error`.
class RewardNoAds : public FreeUseReward {
public:
    RewardNoAds() : FreeUseReward(RewardType::NOADS) {}

    Sprite GetTexture(const OverrideData& overrideData) const override;
    bool DisplayAmount(const OverrideData&) const override { return false; }
    bool CanBeRewarded(const OverrideData&) const override { return false; }
    std::string GetName(const OverrideData& overrideData, bool translation) const override;

private:
    void Grant() override;
};

/// The ally, free for good.
class RewardP2Bot : public FreeUseReward {
public:
    RewardP2Bot() : FreeUseReward(RewardType::P2BOT) {}

    Sprite GetTexture(const OverrideData& overrideData) const override;
    bool DisplayAmount(const OverrideData&) const override { return false; }
    bool CanBeRewarded(const OverrideData& overrideData) const override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;

private:
    void Grant() override;
};
