#pragma once

#include "core/fwd.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class Image;

inline namespace QuillLib {

class UI3DImage;
class UIShopPage;

/// One item on a page: a lock until the inventory holds it, and then a button that uses it.
class ShopUIItemSlot : public Component {
public:
    void Init(const Ref<UIShopPage>& page, const Ref<GItem>& item, int animationOrder);
    void OnShow();
    void RefreshSlot();
    void OnClick();
    /// Lights up, calls back, and fades again.
    void Flash(std::function<void()> highlightComplete);
    /// Grows from nothing.
    void PopIn(float seconds, float delay = 0);

    const Ref<GItem>& Item() const { return m_item; }
    bool UnlockedItem() const { return m_unlockedItem; }

protected:
    void Describe(Fields& fields) override;
    virtual void OnItemSet(const GItem&) {}

private:
    Tween FadeHighlight(float alpha);

    Ref<Image> m_backgroundImage;
    Ref<Image> m_lockedIcon;
    Ref<Object> m_itemIconObject;
    Ref<Image> m_highlightImage;
    bool m_animate = true;

    Ref<GItem> m_item;
    bool m_unlockedItem = false;
    Ref<UIShopPage> m_page;
    int m_animationOrder = 0;
    Tween m_lastScaleTweener;
    Tween m_highlightTweener;
};

/// Shows the item's model.
class ShopUIItemSlot3D final : public ShopUIItemSlot {
    void Describe(Fields& fields) override;
    void OnItemSet(const GItem& item) override;

    Ref<UI3DImage> m_ui3DImage;
    std::string m_previewInfoKey = "shop";
};

/// Shows the item's icon.
class ShopUIItemSlotSprite final : public ShopUIItemSlot {
    void Describe(Fields& fields) override;
    void OnItemSet(const GItem& item) override;

    Ref<Image> m_iconImage;
};

} // namespace QuillLib
