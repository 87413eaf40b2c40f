/*
 * Decides whether an item can be bought and carries out the purchase. PurchaseItem asks
 * CanPurchase first, then gives the price to the currency's HandleTransaction along with a
 * callback that delivers the item and reports the outcome. The overloads without a currency fill
 * in the item's default one.
 */
#include "core/items/shop.h"

#include "core/items/inventory.h"

namespace {

float Price(const GItem& item, const Ref<GCurrency>& currency, int quantity) {
    return static_cast<float>(quantity) * item.GetWorthForCurrency(currency).Amount;
}

void Deliver(const Ref<GItem>& item, int quantity) {
    if (item->AutoUse)
        item->Use(quantity);
    // An item with AutoUse but not Consumable is both used and stored.
    if (!item->IsSpentOnPurchase())
        QuillLibShortcuts::Inventory().AddItem(item, quantity, false);
}

} // namespace

GShop::EPurchaseResult GShop::CanPurchase(const Ref<GItem>& item, int quantity) {
    return CanPurchase(item, item->GetDefaultWorth().Currency, quantity);
}

GShop::EPurchaseResult GShop::CanPurchase(const Ref<GItem>& item, const Ref<GCurrency>& currency, int quantity) {
    const GInventory& inventory = QuillLibShortcuts::Inventory();
    // Room is checked before money, so a player who lacks both gets CANT_STORE.
    if (!item->IsSpentOnPurchase() && !inventory.HasRoomForItem(item, quantity))
        return EPurchaseResult::CANT_STORE;
    // For an independent currency neither price, quantity nor balance is checked here; the outcome
    // is left to its transaction.
    if (currency && currency->IsIndependent())
        return EPurchaseResult::VALID;
    // An item is not for sale in a currency that it has no price in, nor at a price that is not a number.
    const bool affordable = item->GetWorthForCurrency(currency).Currency && quantity > 0 &&
                            inventory.GetMoney(currency) >= Price(*item, currency, quantity);
    return affordable ? EPurchaseResult::VALID : EPurchaseResult::CANT_AFFORD;
}

void GShop::PurchaseItem(const Ref<GItem>& item, Callback onPurchaseResult, int quantity) {
    PurchaseItem(item, item->GetDefaultWorth().Currency, std::move(onPurchaseResult), quantity);
}

void GShop::PurchaseItem(const Ref<GItem>& item, const Ref<GCurrency>& currency, Callback onPurchaseResult,
                         int quantity) {
    // Settle keeps its own copy of this, so the callback survives a transaction that ends after
    // this call.
    const auto report = [callback = std::move(onPurchaseResult)](EPurchaseResult result) {
        if (callback)
            callback(result);
    };
    // A null currency never passes as VALID, which lets the code below dereference it.
    if (const EPurchaseResult verdict = CanPurchase(item, currency, quantity); verdict != EPurchaseResult::VALID)
        return report(verdict);
    const auto settle = [item, quantity, report](bool success) {
        if (success)
            Deliver(item, quantity);
        report(success ? EPurchaseResult::VALID : EPurchaseResult::TRANSACTION_FAILED);
    };
    currency->HandleTransaction(settle, Price(*item, currency, quantity));
}
