/*
 * Shows one item of a page as locked or usable and animates its slot. `Init` binds the item, has
 * the subclass fill in the picture through `OnItemSet`, and then applies the lock. Ownership is
 * cached in `m_unlockedItem`, so `RefreshSlot` has to follow a change of the inventory. Scale and
 * highlight each have one tween, which is killed before the next begins.
 */
#include "ui_framework/item_shop/shop_ui_item_slot.h"

#include "core/items/inventory.h"
#include "core/items/item.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "ui_framework/item_shop/ui_shop_page.h"
#include "ui_framework/preview/ui_3d_image.h"

REGISTER_COMPONENT(ShopUIItemSlot);
REGISTER_COMPONENT(ShopUIItemSlot3D);
REGISTER_COMPONENT(ShopUIItemSlotSprite);

namespace {
constexpr float kFlashSeconds = 0.2f;
constexpr float kAppearSeconds = 0.2f;
constexpr float kFirstWaveDelay = 0.4f;
constexpr float kWaveInterval = 0.1f;
} // namespace

void ShopUIItemSlot::Describe(Fields& fields) {
    fields.Optional("m_backgroundImage", m_backgroundImage);
    fields.Required("m_lockedIcon", m_lockedIcon);
    fields.Required("m_itemIconObject", m_itemIconObject);
    fields.Required("m_highlightImage", m_highlightImage);
    fields.Optional("m_animate", m_animate);
    fields.Operation("OnClick", this, &ShopUIItemSlot::OnClick);
}

void ShopUIItemSlot::Init(const Ref<UIShopPage>& page, const Ref<GItem>& item, int animationOrder) {
    m_page = page;
    m_item = item;
    m_animationOrder = animationOrder;
    OnItemSet(*item);
    RefreshSlot();
}

void ShopUIItemSlot::RefreshSlot() {
    m_unlockedItem = Shortcuts::Inventory().HasItem(m_item);
    m_itemIconObject->SetActive(m_unlockedItem);
    m_lockedIcon->SetEnabled(!m_unlockedItem);
}

void ShopUIItemSlot::OnShow() {
    // The slots appear one after another: the one of order 3 waits 0.4 + 3 * 0.1 = 0.7 s.
    if (m_animate)
        PopIn(kAppearSeconds, kFirstWaveDelay + static_cast<float>(m_animationOrder) * kWaveInterval);
    // The item may have been unlocked since the slot was last refreshed.
    RefreshSlot();
}

void ShopUIItemSlot::PopIn(float seconds, float delay) {
    m_lastScaleTweener.Kill();
    m_lastScaleTweener = Tween::Scale(Owner(), 1, seconds).From(0).Delay(delay).Ease(Ease::OutBack);
}

void ShopUIItemSlot::OnClick() {
    m_lastScaleTweener.Kill();
    // The killed tween may have been growing the slot from 0; the punch needs the full size to
    // return to.
    Owner().SetLocalScale(1);
    m_lastScaleTweener = Tween::PunchScale(Owner(), {0.1f, 0.1f, 0}, 0.3f, 1);
    // A locked slot answers with the punch alone.
    if (m_unlockedItem)
        m_item->Use(1);
}

void ShopUIItemSlot::Flash(std::function<void()> highlightComplete) {
    // The callback runs when the highlight is fully lit, 0.2 s after a start from dark, and not
    // after it has faded.
    FadeHighlight(1).OnComplete([this, highlightComplete = std::move(highlightComplete)] {
        // First, because the callback may flash this very slot again.
        FadeHighlight(0);
        highlightComplete();
    });
}

Tween ShopUIItemSlot::FadeHighlight(float alpha) {
    m_highlightTweener.Kill();
    // The member lets the next fade kill this one, while the returned tween lets `Flash` attach
    // its completion.
    return m_highlightTweener =
               Tween::Property(m_highlightImage, &Image::Alpha, &Image::SetAlpha, alpha, kFlashSeconds);
}

void ShopUIItemSlot3D::Describe(Fields& fields) {
    ShopUIItemSlot::Describe(fields);
    fields.Required("m_ui3DImage", m_ui3DImage);
    fields.Optional("m_previewInfoKey", m_previewInfoKey);
}

// Runs within `Init`, before `RefreshSlot` applies the lock, so the picture is set for locked
// items too.
void ShopUIItemSlot3D::OnItemSet(const GItem& item) {
    m_ui3DImage->ChangePreviewObject(item.PreviewObject, m_previewInfoKey);
}

void ShopUIItemSlotSprite::Describe(Fields& fields) {
    ShopUIItemSlot::Describe(fields);
    fields.Required("m_iconImage", m_iconImage);
}

void ShopUIItemSlotSprite::OnItemSet(const GItem& item) {
    m_iconImage->SetSprite(item.Icon);
}
