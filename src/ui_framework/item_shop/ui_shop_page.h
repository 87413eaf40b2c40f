#pragma once

#include "engine/scene/component.h"

class GridLayout;

inline namespace QuillLib {

class ShopUIItemSlot;
class TranslateTMP;
struct ShopPage;

/// One page on the item shop's strip.
class UIShopPage : public Component {
public:
    virtual void Init(const ShopPage& page) = 0;
    virtual void OnShow() = 0;
    virtual std::vector<Ref<ShopUIItemSlot>> GetItemSlots() const = 0;
};

/// A title over a square grid of items.
class ShopPageGridPanel final : public UIShopPage {
public:
    void Init(const ShopPage& page) override;
    void OnShow() override;
    std::vector<Ref<ShopUIItemSlot>> GetItemSlots() const override { return m_itemSlots; }

private:
    void Describe(Fields& fields) override;

    Ref<GridLayout> m_gridLayout;
    Ref<TranslateTMP> m_categoryTitle;
    int m_maxCellSize = 0;
    std::vector<Ref<ShopUIItemSlot>> m_itemSlots;
};

} // namespace QuillLib
