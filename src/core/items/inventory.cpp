/*
 * Keeps money and item counts in maps keyed by asset name, and refuses requests that break its
 * rules. Changes of money end in `CallWalletChangeEvent`, with the new and the old balance;
 * changes of items raise no event. Adding items rests on `HasRoomForItem`, and using them on the
 * item's own `Use`, followed by `RemoveItem` for consumable ones.
 */
#include "core/items/inventory.h"

#include "core/items/item.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"

void GItemStack::Describe(Fields& fields) {
    fields.Optional("Item", Item);
    fields.Optional("Quantity", Quantity);
}

float GInventory::GetMoney(const Ref<GCurrency>& currency) const {
    // `HasCurrency` also tests for null, so both a null currency and one that was never added give
    // 0.
    return HasCurrency(currency) ? m_wallet.at(currency->AssetName()) : 0;
}

void GInventory::AddMoney(const Ref<GCurrency>& currency, float amount) {
    const std::string& name = currency->AssetName();
    if (currency->IsIndependent())
        return Log::Warning("Trying to store currency {} but it is independant!", name);
    if (amount < 0)
        return Log::Warning("Trying to store currency {} with a negative amount!", name);
    // NaN passes the test above, since comparisons with it are false, and is caught here together
    // with infinity.
    if (!std::isfinite(amount))
        return Log::Warning("Trying to store currency {} with an invalid amount!", name);
    // Creates the entry at 0 if there is none, so adding 0 is enough for `HasCurrency`.
    float& balance = m_wallet[name];
    // An infinite balance could not be saved.
    const float old = std::exchange(balance, std::min(balance + amount, std::numeric_limits<float>::max()));
    CallWalletChangeEvent(currency, balance, old);
}

void GInventory::RemoveMoney(const Ref<GCurrency>& currency, float amount) {
    const std::string& name = currency->AssetName();
    if (currency->IsIndependent())
        return Log::Warning("Trying to remove currency {} but it is independant!", name);
    if (amount <= 0)
        return Log::Warning("Trying to remove currency {} with a negative amount!", name);
    // Needed as a test of its own, because NaN is not caught by `<= 0`.
    if (std::isnan(amount))
        return Log::Warning("Trying to remove currency {} with an invalid amount!", name);
    if (!HasCurrency(currency))
        return Log::Warning("Trying to remove currency {} but it is not in wallet!", name);
    float& balance = m_wallet[name];
    // Taking 50 from 30 leaves 0, and listeners get the new amount 0 and the old amount 30.
    const float old = std::exchange(balance, std::max(balance - amount, 0.0f));
    CallWalletChangeEvent(currency, balance, old);
}

bool GInventory::HasCurrency(const Ref<GCurrency>& currency) const {
    return currency && m_wallet.contains(currency->AssetName());
}

bool GInventory::CanAfford(const GCurrencyAmount& cost) const {
    return HasCurrency(cost.Currency) && cost.Amount <= GetMoney(cost.Currency);
}

void GInventory::RegisterOnMoneyChange(const Ref<GCurrency>& currency, WalletEvent::Listener callback) {
    // The entry is created on demand, so a listener can register before the currency is ever in
    // the wallet.
    m_onWalletUpdated[currency->AssetName()].Add(std::move(callback));
}

void GInventory::UnregisterOnMoneyChange(const Ref<GCurrency>& currency, const WalletEvent::Listener& callback) {
    m_onWalletUpdated[currency->AssetName()].Remove(callback);
}

void GInventory::CallWalletChangeEvent(const Ref<GCurrency>& currency, float newAmount, float oldAmount) {
    m_onWalletUpdated[currency->AssetName()](currency, newAmount, oldAmount);
    OnGlobalWalletUpdated(currency, newAmount, oldAmount);
}

GInventory::EAddItemResult GInventory::AddItem(const Ref<GItem>& item, int quantity,
                                               bool storeIfExceedMaximumQuantity) {
    if (item->IsSpentOnPurchase()) {
        Log::Warning("Tried to add {} in inventory but this item is marked as AutoUse & Consumable!", item->Name);
        return EAddItemResult::INVALID_ITEM;
    }
    const bool fits = HasRoomForItem(item, quantity);
    if (!fits && !storeIfExceedMaximumQuantity) {
        Log::Warning("Can't store {} in inventory because quantity exceeds maximum quantity", item->Name);
        return EAddItemResult::CANT_STORE;
    }
    // With a maximum of 10 and 8 held, adding 5 stores 10 when excess is allowed; the other 3 are
    // not kept.
    m_items[item->AssetName()] = {item, fits ? GetItemQuantity(item) + quantity : item->MaxQuantity};
    return EAddItemResult::VALID;
}

bool GInventory::HasRoomForItem(const Ref<GItem>& item, int quantity) const {
    // The sum is taken in 64 bits, because two large `int` values could overflow. With a maximum
    // of 10 and 8 held, 2 fit and 3 do not.
    return quantity <= item->MaxQuantity && std::int64_t{GetItemQuantity(item)} + quantity <= item->MaxQuantity;
}

bool GInventory::CanStoreItem(const Ref<GItem>& item, int quantity) const {
    // Makes the same tests as `AddItem` does without excess, but logs nothing.
    return !item->IsSpentOnPurchase() && HasRoomForItem(item, quantity);
}

int GInventory::GetItemQuantity(const Ref<GItem>& item) const {
    return HasItem(item) ? GetItem(item).Quantity : 0;
}

const GItemStack& GInventory::GetItem(const Ref<GItem>& item) const {
    return m_items.at(item->AssetName());
}

bool GInventory::HasItem(const Ref<GItem>& item) const {
    return m_items.contains(item->AssetName());
}

bool GInventory::RemoveItem(const Ref<GItem>& item, int quantity) {
    const auto stack = m_items.find(item->AssetName());
    if (stack == m_items.end())
        return false;
    // Taking all or more drops the stack, so no entry of 0 stays behind and `HasItem` turns false.
    if (quantity >= stack->second.Quantity)
        m_items.erase(stack);
    else
        stack->second.Quantity -= quantity;
    return true;
}

bool GInventory::UseItem(const Ref<GItem>& item, int quantity) {
    if (!HasItem(item)) {
        Log::Warning("Trying to use {} but have none in inventory", item->Name);
        return false;
    }
    // Items are taken only after `Use` succeeds, so a failed use removes nothing from the stack.
    if (!item->Use(quantity))
        return false;
    if (item->Consumable)
        RemoveItem(item, quantity);
    return true;
}

void GInventory::Describe(Fields& fields) {
    fields.Optional("m_items", m_items);
    fields.Optional("m_wallet", m_wallet);
}
