#pragma once

#include "core/items/currency.h"
#include "core/shortcuts.h"
#include "engine/base/event.h"

inline namespace QuillLib {

struct GItemStack {
    Ref<GItem> Item;
    int Quantity = 0;

    void Describe(Fields& fields);
};

/// The player's wallet and items, reached through `Shortcuts::Inventory()`. Every payment and reward goes through it.
/// What it refuses, it refuses with a warning.
class GInventory {
public:
    enum class EAddItemResult { VALID, CANT_STORE, INVALID_ITEM };

    /// The currency, its new amount and its old amount.
    using WalletEvent = Event<const Ref<GCurrency>&, float, float>;

    /// Raised for every currency, after that currency's own listeners.
    WalletEvent OnGlobalWalletUpdated;

    float GetMoney(const Ref<GCurrency>& currency) const;
    void AddMoney(const Ref<GCurrency>& currency, float amount);
    /// A short balance is not refused, but stops at 0: ask `CanAfford` first.
    void RemoveMoney(const Ref<GCurrency>& currency, float amount);
    /// Whether any of it, even 0, was ever added.
    bool HasCurrency(const Ref<GCurrency>& currency) const;
    bool CanAfford(const GCurrencyAmount& cost) const;

    void RegisterOnMoneyChange(const Ref<GCurrency>& currency, WalletEvent::Listener callback);
    void UnregisterOnMoneyChange(const Ref<GCurrency>& currency, const WalletEvent::Listener& callback);
    void CallWalletChangeEvent(const Ref<GCurrency>& currency, float newAmount, float oldAmount);

    /// With `storeIfExceedMaximumQuantity`, too many items fill the stack instead of being refused.
    EAddItemResult AddItem(const Ref<GItem>& item, int quantity = 1, bool storeIfExceedMaximumQuantity = false);
    bool HasRoomForItem(const Ref<GItem>& item, int quantity = 1) const;
    bool CanStoreItem(const Ref<GItem>& item, int quantity = 1) const;
    int GetItemQuantity(const Ref<GItem>& item) const;
    /// Throws for an item that is not held.
    const GItemStack& GetItem(const Ref<GItem>& item) const;
    bool HasItem(const Ref<GItem>& item) const;
    bool RemoveItem(const Ref<GItem>& item, int quantity = 1);
    bool UseItem(const Ref<GItem>& item, int quantity = 1);

    void Describe(Fields& fields);

private:
    // Keyed by asset name, so that a save keeps what this build of the game does not know.
    std::map<std::string, GItemStack> m_items;
    std::map<std::string, float> m_wallet;
    std::map<std::string, WalletEvent> m_onWalletUpdated;
};

} // namespace QuillLib
