#pragma once

#include "core/items/item.h"
#include "ui_framework/kit/kit_test.h"

/// An item that counts its uses.
class ShopTrinket final : public GItem {
public:
    bool Use(int quantity) override {
        uses += quantity;
        return true;
    }

    int uses = 0;
};

/// A kit test with a shop of three pages: seven heroes in 3D, two charms, and a page with nothing below it.
class ShopFixture : public KitTest {
protected:
    ShopFixture();

    static Ref<ShopTrinket> Item(std::string_view name) { return Assets::Load<ShopTrinket>(name); }
};
