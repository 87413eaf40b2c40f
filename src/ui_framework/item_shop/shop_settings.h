#pragma once

#include "core/items/item.h"

inline namespace QuillLib {

class ShopUIItemSlot;
class UI3DCamera;
class UIShopPage;

/// One page of the item shop.
struct ShopPage {
    std::string PageName; ///< Its title has the key "shop_page_name_" and this.
    GCurrencyAmount RandomItemCost;
    int RandomItemPriceIncrement = 0;
    Ref<UIShopPage> PageTemplate;
    Ref<Object> BottomTemplate; ///< Pages with the same one share its instance.
    Ref<ShopUIItemSlot> ItemSlotTemplate;
    std::vector<Ref<GItem>> Items;

    /// Each unlock raises the price by one increment more than the last did.
    int RandomUnlockPrice(int unlockedItems) const;
    void Describe(Fields& fields);
};

class ShopSettings : public Asset {
public:
    static constexpr std::string_view kFolder = "settings";

    int StartPage = 0;
    GCurrencyAmount AdReward;
    std::vector<QuillLib::ShopPage> ShopPage;
    Ref<UI3DCamera> Icon3DRendererTemplate;

private:
    void Describe(Fields& fields) override;
    void OnLoaded() override;
};

} // namespace QuillLib
