#pragma once

#include "core/fwd.h"
#include "ui_framework/views/ui_behaviour.h"

inline namespace QuillLib {

/// Keeps the `Text` beside it at the wallet's balance of one currency, and is where that currency's fly-ins land.
class CoinText : public UIBehaviour {
public:
    /// The counter of that currency that showed last, even if it is hidden now. May be empty.
    static Ref<CoinText> CurrentCoinText(const Ref<GCurrency>& currency);

    /// While its view is hidden, this only makes it read the balance at the next showing.
    void RefreshText(int amount, bool preventAnimation = false);

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;

private:
    Ref<GCurrency> m_coinCurrency;
    bool m_dirty = true;
};

/// Makes the `Image` beside it show one of a currency's icons.
class UICurrencyIcon : public Component {
    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnStart() override;

    Ref<GCurrency> m_currency;
    std::string m_iconName = "default";
};

} // namespace QuillLib
