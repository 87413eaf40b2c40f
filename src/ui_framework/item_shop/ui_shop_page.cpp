/*
 * Builds a page of the shop from its settings: a title, then a near-square grid with one slot for
 * each item. Init sizes the grid before it fills it, and OnShow passes the show on to the slots
 * that Init made.
 */
#include "ui_framework/item_shop/ui_shop_page.h"

#include "engine/assets/fields.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/rect_transform.h"
#include "ui_framework/item_shop/shop_settings.h"
#include "ui_framework/item_shop/shop_ui_item_slot.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(ShopPageGridPanel);

void ShopPageGridPanel::Describe(Fields& fields) {
    fields.Required("m_gridLayout", m_gridLayout);
    fields.Required("m_categoryTitle", m_categoryTitle);
    fields.Required("m_maxCellSize", m_maxCellSize);
}

void ShopPageGridPanel::Init(const ShopPage& page) {
    m_categoryTitle->SetTextFast("shop_page_name_" + page.PageName);

    const int count = static_cast<int>(page.Items.size());
    // Rounding the root up leaves room for every item: 7 items give 3 columns. The minimum of 1
    // keeps an empty page from dividing by zero below.
    const int columns = std::max(static_cast<int>(std::ceil(std::sqrt(count))), 1);
    const auto across = static_cast<float>(columns);
    const float cell = RectTransform::Of(*Owner().Parent()).Width() / across - m_gridLayout->Spacing().x * across;
    // Cells shrink to fit many columns, but a page with few items stops at the maximum size.
    m_gridLayout->SetCellSize(Vec2(std::min(cell, static_cast<float>(m_maxCellSize))));
    m_gridLayout->SetColumns(columns);

    // With 3 columns, item 5 sits in row 1 and column 2, so its Init gets 3.
    for (int i = 0; i < count; ++i) {
        m_itemSlots.push_back(Instantiate(page.ItemSlotTemplate, m_gridLayout->Owner()));
        // Row plus column, so that the slots appear in diagonal waves.
        m_itemSlots.back()->Init(this, page.Items[i], i / columns + i % columns);
    }
}

void ShopPageGridPanel::OnShow() {
    for (const Ref<ShopUIItemSlot>& slot : m_itemSlots)
        slot->OnShow();
}
