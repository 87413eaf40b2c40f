#pragma once

// The screens of energy and lives. Each is authored with the start button's two flags: `m_payToPlay`, whether a stock
// gates play at all, and `m_enableLifeSystem`, whether that stock is lives rather than energy.

#include "ui_framework/views/ui_behaviour.h"

class Text;

inline namespace QuillLib {
class TranslateTMP;
}

enum class Stock { Energy, Lives };

/// The lobby's counter: the stock, or the time to the next unit when there is none. A player who holds no-ads plays
/// without it, and sees an infinity sign.
class StockWidget : public UIBehaviour {
public:
    void RefreshText(int amount);
    void RefillTimeChanged(float newTime);
    void OnNoAdsOwned();

protected:
    explicit StockWidget(Stock stock) : m_stock(stock) {}

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;

    Stock m_stock;
    Ref<Text> m_text;
    Ref<Object> m_infinity;
    bool m_enableLifeSystem = false;
    bool m_payToPlay = false;
    bool m_dirty = true; ///< The text waits for the next showing.
};

class LifeWidget : public StockWidget {
public:
    LifeWidget() : StockWidget(Stock::Lives) {}
    void LifeChanged(int newAmount) { RefreshText(newAmount); }

private:
    void OnStart() override;
};

class EnergyWidget : public StockWidget {
public:
    EnergyWidget() : StockWidget(Stock::Energy) {}
    void EnergyChanged(int newAmount) { RefreshText(newAmount); }

private:
    void OnStart() override;
};

/// What the start button opens when the stock is empty: a refill for a video, which also starts the level.
class RefillPopup : public UIBehaviour {
public:
    void RefreshText();

protected:
    explicit RefillPopup(Stock stock) : m_stock(stock) {}

    void Describe(Fields& fields) override;
    void StartLevel();

private:
    void OnCreate() override;
    void OnShow() override { RefreshText(); }
    void VisibleUpdate() override;

    Stock m_stock;
    Ref<TranslateTMP> m_descriptionText;
    Ref<Text> m_buttonText;
    std::string m_descriptionKey;
    float m_lastRefreshTime = 0; ///< Unscaled.
};

class LifePopup : public RefillPopup {
public:
    LifePopup() : RefillPopup(Stock::Lives) {}
    void AddLife();

private:
    void Describe(Fields& fields) override;
};

class EnergyPopup : public RefillPopup {
public:
    EnergyPopup() : RefillPopup(Stock::Energy) {}
    void AddEnergy();

private:
    void Describe(Fields& fields) override;
};

/// Switches its object off unless its stock is the one that gates play.
class DisableObjectEnergyLife : public Component {
public:
    bool IsLifeRelatedObject = false;
    bool UseNoAds = false; ///< Also off for a player who holds no-ads.

    void OnNoAdsOwned() { Owner().SetActive(false); }

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    bool m_enableLifeSystem = false;
    bool m_payToPlay = false;
};
