#pragma once

#include "core/items/item.h"

inline namespace QuillLib {

/// Sells items to the player. Without a currency, an item is sold at its default price.
class GShop {
public:
    enum class EPurchaseResult { VALID, CANT_AFFORD, CANT_STORE, TRANSACTION_FAILED };
    using Callback = std::function<void(EPurchaseResult)>;

    static EPurchaseResult CanPurchase(const Ref<GItem>& item, int quantity = 1);
    static EPurchaseResult CanPurchase(const Ref<GItem>& item, const Ref<GCurrency>& currency, int quantity = 1);

    /// With a soft currency, the callback comes after the item has arrived and before the money has left.
    static void PurchaseItem(const Ref<GItem>& item, Callback onPurchaseResult, int quantity = 1);
    static void PurchaseItem(const Ref<GItem>& item, const Ref<GCurrency>& currency, Callback onPurchaseResult,
                             int quantity = 1);
};

} // namespace QuillLib
