/*
 * Keeps one standing offer for the focused weapon card and carries it out on a click. Card events
 * lead to SetButton, which picks the offer or hides the button, and SetOffer stores its currency,
 * cost and handler together. Wallet changes only recolour the price. A click runs the stored
 * handler, which must get a yes from TakePayment before it changes the weapon.
 */
#include "screens/weapons/weapon_upgrade_button.h"

#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/merchant_indicator_handler.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/weapons/gold_gun_animation.h"
#include "screens/weapons/weapon_card.h"
#include "screens/weapons/weapon_upgrade_controller.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(WeaponUpgradeButton);

using WeaponSale::Payment;

void WeaponUpgradeButton::Describe(Fields& fields) {
    fields.Required("m_upgradeCostText", m_upgradeCostText);
    fields.Required("m_ButtonTitle", m_ButtonTitle);
    fields.Required("m_coinSprite", m_coinSprite);
    fields.Required("m_gemSprite", m_gemSprite);
    fields.Required("m_currencyImage", m_currencyImage);
    fields.Required("m_button", m_button);
    fields.Required("m_foregroundImage", m_foregroundImage);
    fields.Required("m_normalButtonSprite", m_normalButtonSprite);
    fields.Required("m_goldenButtonSprite", m_goldenButtonSprite);
    fields.Required("m_upgradePossibleTextColor", m_upgradePossibleTextColor);
    fields.Required("m_upgradeNotPossibleTextColor", m_upgradeNotPossibleTextColor);
    fields.Required("glowEffect", glowEffect);
}

void WeaponUpgradeButton::OnCreate() {
    m_button->OnClick.Add(this, &WeaponUpgradeButton::OnClick);
    WeaponCard::OnFocusChanged.Add(this, &WeaponUpgradeButton::OnFocusChanged);
    // Shares the focus handler, so that an upgraded card has its level and price read afresh.
    WeaponCard::OnWeaponUpgraded.Add(this, &WeaponUpgradeButton::OnFocusChanged);
    // A video can make the offer affordable while it stands.
    Shortcuts::Inventory().OnGlobalWalletUpdated.Add(this, &WeaponUpgradeButton::RefreshCostColor);
}

void WeaponUpgradeButton::OnClick() {
    // The handler can replace m_onClick while it runs: OnBuy ends in SetButton(true), which puts
    // OnUpgrade in its place. The copy shows whether that happened. SetButton leaves m_onClick
    // alone when it hides the button, so the active state has to be tested as well.
    const auto offer = m_onClick;
    (this->*m_onClick)();
    // A quick finger on the last upgrade is not after gold paint.
    if (m_onClick == offer && Owner().IsActiveSelf())
        return;
    UIButton::RestAll(*Owner().Parent());
}

void WeaponUpgradeButton::OnFocusChanged(WeaponCard& card) {
    m_focusedWeaponCard = card;
    SetButton(card.IsUnlocked());
}

// Needs m_focusedWeaponCard to be set. A locked weapon always shows its purchase. An unlocked one
// hides the button at the top level once it is golden, and below the top when the next level comes
// from a video.
void WeaponUpgradeButton::SetButton(bool isUnlocked) {
    const WeaponCard& card = *m_focusedWeaponCard;
    const bool atTop = card.Level() >= WeaponManager::kMaxLevel;
    const bool hidden = isUnlocked && (atTop ? Shortcuts::SaveData().AllWeaponData[card.Type()].IsGolden
                                             : card.IsNextUpgradeOnlyFromRV() || WeaponCard::IsRVUpgradeProbabilityMet);
    // Put out before each decision, so that a glow lit for one card does not stay on for the next.
    glowEffect->SetActive(false);
    if (hidden)
        return Owner().SetActive(false);
    if (!Owner().IsActiveSelf()) {
        Owner().SetActive(true);
        Owner().SetLocalScale(1);
    }

    if (!isUnlocked) {
        SetOffer("ui_buy", Payment::Gems, card.GetBuyCost(), m_normalButtonSprite, &WeaponUpgradeButton::OnBuy);
        MerchantIndicatorHandler& merchant = *Shortcuts::Get<MerchantIndicatorHandler>();
        // The suggestion is used up as it lights the glow, so it has to be read before
        // ClearMerchantState.
        if (merchant.ActiveMerchentSuggestionData.GetActiveState() == MerchentState::BUY_OFFER) {
            glowEffect->SetActive(true);
            merchant.ClearMerchantState();
        }
    } else if (atTop) {
        SetOffer("ui_golden", Payment::Gems, Shortcuts::Get<WeaponManager>()->GetGoldenCost(card.Type()),
                 m_goldenButtonSprite, &WeaponUpgradeButton::OnGolden);
    } else {
        SetOffer("ui_upgrade", Payment::Coins, card.GetUpgradeCost(), m_normalButtonSprite,
                 &WeaponUpgradeButton::OnUpgrade);
    }
}

void WeaponUpgradeButton::SetOffer(std::string_view titleKey, Payment currency, int cost, const Sprite& look,
                                   void (WeaponUpgradeButton::*onClick)()) {
    m_currency = currency;
    m_Cost = cost;
    m_ButtonTitle->SetTextFast(titleKey);
    m_upgradeCostText->SetText(std::to_string(cost));
    m_currencyImage->SetSprite(currency == Payment::Gems ? m_gemSprite : m_coinSprite);
    m_foregroundImage->SetSprite(look);
    // Reads m_currency and m_Cost, so it must follow their assignment above.
    RefreshCostColor();
    m_onClick = onClick;
}

void WeaponUpgradeButton::RefreshCostColor() {
    const bool affordable = WeaponSale::CanAfford(m_currency, m_Cost);
    m_upgradeCostText->SetColor(affordable ? m_upgradePossibleTextColor : m_upgradeNotPossibleTextColor);
}

// Makes the same test as the price colour, so a press answers in agreement with what the player
// sees.
UIButton::FeedbackType WeaponUpgradeButton::GetFeedback() {
    return UIButton::FeedbackFor(WeaponSale::CanAfford(m_currency, m_Cost));
}

// The order matters: the payment comes last, so nothing is charged unless a focused card is there
// to receive the goods. On false the callers deliver nothing.
bool WeaponUpgradeButton::TakePayment() {
    // The offer outlives its card when the screen closes.
    return m_focusedWeaponCard && m_focusedWeaponCard->IsFocused() && WeaponSale::PayOrOfferVideo(m_currency, m_Cost);
}

// Does not call SetButton as the other two handlers do. The next offer relies on the
// OnWeaponUpgraded subscription made in OnCreate.
void WeaponUpgradeButton::OnUpgrade() {
    if (TakePayment())
        m_focusedWeaponCard->OnUpgrade();
}

void WeaponUpgradeButton::OnBuy() {
    if (!TakePayment())
        return;
    m_focusedWeaponCard->OnBuy();
    // Moves straight on from the gem purchase: below the top level the button now asks coins for
    // the next level, or hides if that one comes from a video.
    SetButton(true);
}

void WeaponUpgradeButton::OnGolden() {
    if (!TakePayment())
        return;
    const WeaponType type = m_focusedWeaponCard->Type();
    Shortcuts::Get<WeaponManager>()->GoldenUpWeapon(type);
    // Reported before SetButton, which can overwrite the currency and cost that were just paid.
    WeaponSale::Report(m_currency, m_Cost, "goldenWeapon", type);
    m_focusedWeaponCard->UpdateWeaponTexture();
    SetButton(true);
    // Last, since closing the screen destroys the card.
    GoldGunAnimation::Present(type, WeaponUpgradeController::kViewName);
}
