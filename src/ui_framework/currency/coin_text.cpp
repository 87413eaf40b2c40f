/*
 * Shows the balance of a currency as text, and the icon of one as an image. A text listens for
 * changes of its currency but writes them only while its view is visible; otherwise it marks
 * itself dirty, and OnShow fetches the balance anew. Shown texts also enter themselves in a map,
 * through which the one for a currency can be found.
 */
#include "ui_framework/currency/coin_text.h"

#include "core/items/inventory.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(CoinText);
REGISTER_COMPONENT(UICurrencyIcon);

namespace {
std::map<std::string, Ref<CoinText>> s_currentCoinText; ///< By the currency's asset name.
} // namespace

Ref<CoinText> CoinText::CurrentCoinText(const Ref<GCurrency>& currency) {
    // Asking for a currency that has no text adds an empty entry and returns it.
    return s_currentCoinText[currency->AssetName()];
}

void CoinText::Describe(Fields& fields) {
    fields.Required("m_coinCurrency", m_coinCurrency);
}

void CoinText::OnCreate() {
    const auto onChange = [this](const Ref<GCurrency>&, float balance, float) {
        // The fraction is dropped: a balance of 12.9 shows as 12.
        RefreshText(Math::TruncateToInt(balance));
    };
    Shortcuts::Inventory().RegisterOnMoneyChange(m_coinCurrency, {this, onChange});
}

void CoinText::OnShow() {
    // The text shown last replaces an earlier one for the same currency.
    s_currentCoinText[m_coinCurrency->AssetName()] = this;
    if (m_dirty)
        RefreshText(Math::TruncateToInt(Shortcuts::Inventory().GetMoney(m_coinCurrency)));
}

void CoinText::RefreshText(int amount, bool /*preventAnimation*/) {
    m_dirty = !GetUIView()->IsVisible();
    if (!m_dirty)
        GetComponent<Text>()->SetText(std::to_string(amount));
}

void UICurrencyIcon::Describe(Fields& fields) {
    fields.Required("m_currency", m_currency);
    fields.Optional("m_iconName", m_iconName);
}

void UICurrencyIcon::OnLoaded() {
    // Checked on loading, so that a wrong name is reported there and not by at() in OnStart.
    if (!m_currency->Icons.contains(m_iconName))
        throw AssetError(fmt::format("the currency has no icon \"{}\"", m_iconName));
}

void UICurrencyIcon::OnStart() {
    GetComponent<Image>()->SetSprite(m_currency->Icons.at(m_iconName));
}
