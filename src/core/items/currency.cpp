/*
 * Loads currencies and the list of them from asset fields, and pays in wallet money by way of the
 * inventory.
 */
#include "core/items/currency.h"

#include "core/items/inventory.h"
#include "engine/assets/fields.h"

REGISTER_ASSET(GSoftCurrency);
REGISTER_SETTINGS(GCurrencyList, "currencies");

void GCurrency::Describe(Fields& fields) {
    fields.Required("CurrencyName", CurrencyName);
    fields.Optional("Icons", Icons);
}

void GSoftCurrency::HandleTransaction(const std::function<void(bool)>& resultCallback, float price) {
    // The callback runs while the wallet has not yet been charged, and the wallet's listeners hear
    // of the payment after it.
    resultCallback(true);
    QuillLibShortcuts::Inventory().RemoveMoney(this, price);
}

void GCurrencyAmount::Describe(Fields& fields) {
    fields.Optional("Currency", Currency);
    fields.Optional("Amount", Amount);
}

void GCurrencyList::Describe(Fields& fields) {
    fields.Optional("Currencies", Currencies);
    fields.Required("MainCurrency", MainCurrency);
    fields.Required("HardCurrency", HardCurrency);
    fields.Required("WeaponTokenCurrency", WeaponTokenCurrency);
}
