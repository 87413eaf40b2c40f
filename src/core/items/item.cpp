/*
 * Looks up an item's prices in its Worth list and maps the item's fields to their names in the
 * asset. A missing price is logged and answered with an empty amount, so callers have to test its
 * Currency.
 */
#include "core/items/item.h"

#include "engine/assets/fields.h"
#include "engine/base/log.h"

GCurrencyAmount GItem::GetDefaultWorth() const {
    if (!Worth.empty())
        return Worth.front();
    Log::Warning("Trying to get worth of item {} but this item has no worth", AssetName());
    return {};
}

GCurrencyAmount GItem::GetWorthForCurrency(const Ref<GCurrency>& currency) const {
    // The first entry in a currency wins, so a second price in the same currency is not reached.
    for (const GCurrencyAmount& price : Worth) {
        if (price.Currency == currency)
            return price;
    }
    Log::Warning("Trying to get {} worth of item {} but this item has no such worth",
                 currency ? currency->AssetName() : "", AssetName());
    return {};
}

void GItem::Describe(Fields& fields) {
    fields.Optional("Name", Name);
    fields.Optional("Icon", Icon);
    fields.Optional("Worth", Worth);
    fields.Optional("MaxQuantity", MaxQuantity);
    fields.Optional("Consumable", Consumable);
    fields.Optional("AutoUse", AutoUse);
    fields.Optional("ItemRarity", ItemRarity);
    fields.Optional("PreviewObject", PreviewObject);
}
