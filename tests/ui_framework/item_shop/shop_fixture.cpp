#include "ui_framework/item_shop/shop_fixture.h"

#include "engine/assets/fields.h"

REGISTER_ASSET(ShopTrinket);

ShopFixture::ShopFixture() {
    for (int hero = 0; hero < 7; ++hero)
        WriteAsset(fmt::format("items/hero{}.json", hero), R"({"$type": "ShopTrinket", "PreviewObject": "@kit/hero"})");
    WriteAsset("items/clover.json", R"({"$type": "ShopTrinket", "Icon": "🍀"})");
    WriteAsset("items/bell.json", R"({"$type": "ShopTrinket", "Icon": "🔔"})");
    WriteAsset("templates/kit/other_bottom.json", R"({"template": "kit/shop_bottom", "name": "CharmOffers"})");
    WriteAsset("settings/kit_shop.json", R"({
        "$type": "ShopSettings", "AdReward": {"Currency": "coins", "Amount": 150},
        "ShopPage": [
            {"PageName": "heroes", "RandomItemCost": {"Currency": "coins", "Amount": 100}, "RandomItemPriceIncrement": 50,
             "PageTemplate": "@kit/shop_page", "BottomTemplate": "@kit/shop_bottom", "ItemSlotTemplate": "@kit/shop_model_slot",
             "Items": ["hero0", "hero1", "hero2", "hero3", "hero4", "hero5", "hero6"]},
            {"PageName": "charms", "RandomItemCost": {"Currency": "coins", "Amount": 30}, "PageTemplate": "@kit/shop_page",
             "BottomTemplate": "@kit/other_bottom", "ItemSlotTemplate": "@kit/shop_icon_slot", "Items": ["clover", "bell"]},
            {"PageName": "charms", "RandomItemCost": {"Currency": "coins"}, "PageTemplate": "@kit/shop_page",
             "ItemSlotTemplate": "@kit/shop_icon_slot"}]})");
}
