/*
 * Declares a button whose price, currency and click handler change together with the focused card,
 * so that what is charged is what was last shown.
 */
#pragma once

#include "engine/canvas/sprite.h"
#include "screens/weapons/weapon_display.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Text;
class WeaponCard;

inline namespace QuillLib {
class TranslateTMP;
}

/// The merchant's paid button. For the focused card it sells the weapon, its next level, or at the top its golden look.
class WeaponUpgradeButton : public Component, public IButtonFeedbackProvider {
public:
    void OnFocusChanged(WeaponCard& card);
    // Dereferences the focused card, so OnFocusChanged must have run first.
    void SetButton(bool isUnlocked);
    UIButton::FeedbackType GetFeedback() override;

    void OnBuy();
    void OnUpgrade();
    void OnGolden();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void OnClick();
    void SetOffer(std::string_view titleKey, WeaponSale::Payment currency, int cost, const Sprite& look,
                  void (WeaponUpgradeButton::*onClick)());
    void RefreshCostColor();
    // True once the price is paid and a focused card can take the goods.
    bool TakePayment();

    Ref<Text> m_upgradeCostText;
    Ref<TranslateTMP> m_ButtonTitle;
    Sprite m_coinSprite;
    Sprite m_gemSprite;
    Ref<Image> m_currencyImage;
    Ref<Button> m_button;
    Ref<Image> m_foregroundImage;
    Sprite m_normalButtonSprite;
    Sprite m_goldenButtonSprite;
    Color m_upgradePossibleTextColor;
    Color m_upgradeNotPossibleTextColor;
    Ref<Object> glowEffect;

    Ref<WeaponCard> m_focusedWeaponCard;
    // Never null, so a click before the first offer still has a handler to call. TakePayment then
    // refuses it, as there is no card yet.
    void (WeaponUpgradeButton::*m_onClick)() = &WeaponUpgradeButton::OnUpgrade;
    int m_Cost = 0;
    WeaponSale::Payment m_currency = WeaponSale::Payment::Coins;
};
