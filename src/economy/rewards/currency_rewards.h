/*
 * Declares the rewards that pay in a currency, one with a set quantity and one with a range. Both
 * store unscaled numbers and apply the factor from OverrideData only when the amount is asked for,
 * so one reward can be worth different sums in different places. The fly-in and the choice by
 * currency are shared in the base class.
 */
#pragma once

#include "economy/rewards/reward_base.h"

/// Coins, gems or weapon tokens, which reach the wallet as their fly-in lands.
class CurrencyRewardBase : public RewardBase {
public:
    const Ref<GCurrency>& Currency() const { return m_currency; }

    Sprite GetTexture(const OverrideData& overrideData) const override;
    bool DisplayAmount(const OverrideData&) const override { return true; }
    bool CanBeRewarded(const OverrideData&) const override { return true; }
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    void Describe(Fields& fields) override;

protected:
    // For rewards that are filled in afterwards: the currency comes from the required field in
    // Describe, or from a setter where the subclass has one.
    CurrencyRewardBase() : RewardBase(RewardType::COIN) {}
    /// Tagged GEM for gems, and otherwise COIN.
    explicit CurrencyRewardBase(const Ref<GCurrency>& currency);

    // Returns the argument that matches m_currency, with tokens for whatever is neither coins nor
    // gems.
    template <class T>
    T ByCurrency(T coins, T gems, T tokens) const;
    // Multiplies by the factor for this currency and rounds to a whole number.
    int Scaled(int quantity, const OverrideData& overrideData) const;
    // Plays the effect with GetAmount as its sum; onEnd is handed on to the effect.
    void FlyIn(const OverrideData& overrideData, std::function<void()> onEnd, float speedFactor) const;

    Ref<GCurrency> m_currency;
};

/// A fixed amount.
class RewardCurrency : public CurrencyRewardBase {
public:
    RewardCurrency() = default;
    RewardCurrency(const Ref<GCurrency>& currency, int quantity) : CurrencyRewardBase(currency), m_quantity(quantity) {}

    // Replaces the currency alone. The reward type that the constructor chose stays as it was.
    void SetCurrency(const Ref<GCurrency>& currency) { m_currency = currency; }
    // The stored number before scaling; GetAmount gives what is paid.
    int Quantity() const { return m_quantity; }
    void SetQuantity(int quantity) { m_quantity = quantity; }

    int GetAmount(const OverrideData& overrideData) const override { return Scaled(m_quantity, overrideData); }
    // Takes the unscaled amount. After setting 10, GetAmount returns 20 where the factor is 2.
    void SetAmount(const OverrideData&, int amount) override { m_quantity = amount; }
    void Claim(const OverrideData& overrideData, std::function<void()> onEnd) override;
    std::string GetName(const OverrideData& overrideData, bool translation) const override;
    // Takes over the currency named in the data and leaves the quantity alone.
    void SetOther(const OverrideData& overrideData) override { m_currency = overrideData.CurrencyType; }
    void Describe(Fields& fields) override;

private:
    int m_quantity = 0;
};

/// An amount that its owner draws once. Until then it is the least.
class RewardCurrencyRandom : public CurrencyRewardBase {
public:
    RewardCurrencyRandom() = default;
    RewardCurrencyRandom(const Ref<GCurrency>& currency, int minQuantity, int maxQuantity)
        : CurrencyRewardBase(currency), m_minQuantity(minQuantity), m_maxQuantity(maxQuantity) {}

    // Scales the drawn number from OverrideData, or m_minQuantity when there is none.
    int GetAmount(const OverrideData& overrideData) const override;
    void Claim(const OverrideData& overrideData, std::function<void()> onEnd) override;
    // Leaves this object unchanged. The caller keeps the output and must pass it back as
    // RandomData, or later calls will see the reward as undrawn.
    bool GenerateRandomValue(RewardRandomData& output) const override;
    void Describe(Fields& fields) override;

private:
    // The lower bound, which can be drawn, and also the amount shown before a draw.
    int m_minQuantity = 0;
    int m_maxQuantity = 0; ///< Never drawn.
};
