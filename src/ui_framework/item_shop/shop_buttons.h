#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"
#include "ui_framework/item_shop/ui_random_unlock.h"
#include "ui_framework/localisation/text_format.h"

class Image;
class Text;

inline namespace QuillLib {

class ShopUIManager;

/// What the buttons below the shop's pages share. The authored text of `m_costText` is the format of their number.
class ShopUIButton : public Component {
public:
    virtual void OnClick() = 0;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void ShowAmount(const TextArgument& amount);
    void Punch(float seconds);
    void Refuse();

    Ref<ShopUIManager> m_shopUIManager;

private:
    Ref<Text> m_costText;
    std::string m_textFormat;
    Tween m_tweener;
};

/// Sells one locked item of the current page, chosen by a roulette.
class ShopRandomUnlockButton final : public ShopUIButton {
public:
    void OnClick() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void Refresh(int page);
    void OnItemPicked(const Ref<GItem>& item, ShopUIItemSlot& slot);

    Ref<Image> m_currencyIcon;
    int m_cost = 0;
    std::unique_ptr<UIRandomUnlock> m_randomUnlock;
};

/// Grants the shop's ad reward. Showing the ad first is up to whatever calls `OnClick`.
class ShopUIAdButton final : public ShopUIButton {
public:
    void OnClick() override;

private:
    void OnStart() override;
};

} // namespace QuillLib
