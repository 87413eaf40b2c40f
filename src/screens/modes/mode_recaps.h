#pragma once

#include "screens/end_of_level/end_level_coin_multiplier_gauge.h"

class BonusLevelCoinMultiplierGauge;
class RecapGauge;

inline namespace QuillLib {
class TranslateTMP;
}

/// What the arena's recap and the run's share: the totals, and that each pays once however often it is tapped.
class ModeRecap : public UIBehaviour {
public:
    bool IsSettled() const { return m_isSettled; }
    /// True for the first to ask since the recap was shown, who is then the one to pay.
    bool TrySettle();

protected:
    void Describe(Fields& fields) override;
    void OnShow() override { m_isSettled = false; }
    void ShowTotals(int kills, int waves) const;
    void ShowGems(int gems) const;
    RecapGauge& Gauge() const;
    /// Shows it exactly while there is something to multiply.
    void RefreshGauge() const;

    Ref<Text> m_gemEarnedCounter;

private:
    Ref<Text> m_zombieKilledCounter;
    Ref<TranslateTMP> m_waveCounter;
    bool m_isSettled = false;
};

/// The end of the arena. Its claim flies the coins and gems into the wallet, and goes home.
class BonusLevelRecap : public ModeRecap {
public:
    void ClaimReward();
    void OnCurrencyFXEnd();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHiding() override { StopListening(); }
    void StopListening();
    void ShowCoins(int coins) const;

    Ref<Text> m_goldEarnedCounter;
    Ref<CurrencyFXUI> m_goldCurrencyFXUI;
    Ref<CurrencyFXUI> m_gemCurrencyFXUI;
    Ref<Object> m_gaugeTransform;
    Ref<CurrencyFXUI> m_gaugeCurrencyFxUI;
    Ref<BonusLevelCoinMultiplierGauge> m_bonusLevelCoinMultiplierGauge;
};

/// The end of a run of infinite mode.
class InfiniteModeRecap : public ModeRecap {
public:
    void ClaimRewardAndReturn();
    /// Pays nothing.
    void ReturnToWorld();

private:
    void Describe(Fields& fields) override;
    void OnShow() override;
    void OnHiding() override;
    void ShowCoins(int coins) const;

    Ref<Text> m_coinEarnedCounter;
    Ref<TranslateTMP> m_title;
};

/// A gauge that comes and goes with the recap that it is part of.
class RecapGauge : public EndLevelCoinMultiplierGauge {
public:
    using EndLevelCoinMultiplierGauge::Stop;

protected:
    void OnStart() override {}
    void OnHidden() override {}
    void ReportReward(const std::string& itemId) const;
};

/// Pays on top of the arena's coins. Its video button also claims the recap, after this.
class BonusLevelCoinMultiplierGauge : public RecapGauge {
public:
    void ClaimReward() override;
    int GetCoinReward(float sectorMultiplier) const override;
};

/// Pays in place of the run's coins, in the currency of its fly-in, adds the run's gems and leaves the recap.
class InfiniteModeWeaponTokenMultiplierGauge : public RecapGauge {
public:
    void ClaimReward() override;
    int GetCoinReward(float sectorMultiplier) const override;

private:
    void Describe(Fields& fields) override;
    void OnPaid();

    Ref<InfiniteModeRecap> m_infiniteModeRecap;
};
