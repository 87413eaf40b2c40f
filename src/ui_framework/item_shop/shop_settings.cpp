/*
 * Describes the shop's pages, prices their random unlocks and checks the start page on loading.
 */
#include "ui_framework/item_shop/shop_settings.h"

#include "engine/assets/fields.h"
#include "ui_framework/item_shop/shop_ui_item_slot.h"
#include "ui_framework/item_shop/ui_shop_page.h"
#include "ui_framework/preview/ui_3d_camera.h"

REGISTER_ASSET(ShopSettings);

int ShopPage::RandomUnlockPrice(int unlockedItems) const {
    // With a base of 100 and an increment of 50, the prices after 0, 1, 2 and 3 unlocks are 100,
    // 150, 250 and 400. A negative increment counts as 0, so the price does not fall.
    return Math::TruncateToInt(RandomItemCost.Amount) +
           std::max(RandomItemPriceIncrement, 0) * unlockedItems * (unlockedItems + 1) / 2;
}

void ShopPage::Describe(Fields& fields) {
    fields.Required("PageName", PageName);
    fields.Required("RandomItemCost", RandomItemCost);
    fields.Optional("RandomItemPriceIncrement", RandomItemPriceIncrement);
    fields.Required("PageTemplate", PageTemplate);
    fields.Optional("BottomTemplate", BottomTemplate);
    fields.Required("ItemSlotTemplate", ItemSlotTemplate);
    fields.Optional("Items", Items);
}

void ShopSettings::Describe(Fields& fields) {
    fields.Optional("StartPage", StartPage);
    fields.Optional("AdReward", AdReward);
    fields.Required("ShopPage", ShopPage);
    fields.Optional("Icon3DRendererTemplate", Icon3DRendererTemplate);
}

void ShopSettings::OnLoaded() {
    // An empty list of pages fails too, as 0 is then out of range. The shop can thus index its
    // pages with `StartPage` unchecked.
    if (StartPage < 0 || StartPage >= std::ssize(ShopPage))
        throw AssetError("StartPage is not one of the pages");
}
