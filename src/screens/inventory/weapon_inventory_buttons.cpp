/*
 * Turns popup buttons into purchases: an upgrade for coins, and gilding for either gems or watched
 * videos. Setup stores the weapon that later clicks act on, and for coins and gems its price too,
 * so it has to run before a purchase; until then the weapon is the rifle and those prices are 0.
 * The coin and gem buttons check and report through WeaponSale, while the video button keeps its
 * count in the save data. Both ways of gilding end in MakeGolden.
 */
#include "screens/inventory/weapon_inventory_buttons.h"

#include "core/items/currency.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/inventory/inventory_tab.h"
#include "screens/weapons/gold_gun_animation.h"
#include "screens/weapons/weapon_display.h"

REGISTER_COMPONENT(UpgradeWeaponButton);
REGISTER_COMPONENT(GoldenWeaponButton);
REGISTER_COMPONENT(GoldenRVWeaponButton);

namespace {

using enum WeaponSale::Payment;

// Takes no payment: callers settle the price first. The weapon is gilded before the animation is
// presented.
void MakeGolden(WeaponType type) {
    Shortcuts::Get<WeaponManager>()->GoldenUpWeapon(type);
    GoldGunAnimation::Present(type, std::string(InventoryTab::kViewName));
}

} // namespace

void UpgradeWeaponButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Required("m_notEnoughCoinsColor", m_notEnoughCoinsColor);
    fields.Required("m_backgroundImage", m_backgroundImage);
    fields.Required("m_icon", m_icon);
    fields.Required("m_lockedContainer", m_lockedContainer);
    fields.Required("m_unlockedContainer", m_unlockedContainer);
    fields.Operation("UpgradeWeapon", this, &UpgradeWeaponButton::UpgradeWeapon);
}

void UpgradeWeaponButton::OnCreate() {
    // Not left to the first frame, which may come after the first `Setup`.
    m_originalColor = m_backgroundImage->GetColor();
    // Assigned before the loop, which reads it for its second entry. Setup takes the icon from it
    // as well, so OnCreate has to come first.
    m_currency = Shortcuts::MainCurrency();
    for (const Ref<GCurrency>& currency : {Shortcuts::WeaponTokenCurrency(), m_currency})
        Shortcuts::Inventory().RegisterOnMoneyChange(currency, {this, &UpgradeWeaponButton::OnMoneyChanged});
}

void UpgradeWeaponButton::Setup(WeaponType type) {
    m_weaponType = type;
    m_cost = Shortcuts::Get<WeaponManager>()->GetUpgradeCost(type);
    m_costText->SetText(std::to_string(m_cost));
    m_lockedContainer->SetActive(false);
    m_unlockedContainer->SetActive(true);
    m_backgroundImage->SetColor(m_originalColor);
    m_icon->SetSprite(m_currency->DefaultIcon());
    // Comes after the new cost is stored, because the colour is worked out from it.
    RefreshTextColor();
}

// The text colour, the button feedback and the purchase share this test against the stored price,
// so they agree with each other.
bool UpgradeWeaponButton::CanAfford() const {
    return WeaponSale::CanAfford(Coins, m_cost);
}

UIButton::FeedbackType UpgradeWeaponButton::GetFeedback() {
    return UIButton::FeedbackFor(CanAfford());
}

void UpgradeWeaponButton::RefreshTextColor() {
    m_costText->SetColor(CanAfford() ? Color::White() : m_notEnoughCoinsColor);
}

void UpgradeWeaponButton::UpgradeWeapon() {
    // The result of RemoveMoney is not looked at, so this test is what stops a purchase that the
    // player cannot pay for.
    if (!CanAfford())
        return;
    // The upgrade sets this button up again, with the price of the level after.
    const int paid = m_cost;
    Shortcuts::Inventory().RemoveMoney(m_currency, static_cast<float>(paid));
    Shortcuts::Get<WeaponManager>()->UpgradeWeapon(m_weaponType);
    WeaponSale::Report(Coins, paid, "weaponUpgrade", m_weaponType);
}

void GoldenWeaponButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Operation("GoldenUpWeapon", this, &GoldenWeaponButton::GoldenUpWeapon);
}

void GoldenWeaponButton::Setup(WeaponType type) {
    m_weaponType = type;
    m_cost = Shortcuts::Get<WeaponManager>()->GetGoldenCost(type);
    m_costText->SetText(std::to_string(m_cost));
}

UIButton::FeedbackType GoldenWeaponButton::GetFeedback() {
    return UIButton::FeedbackFor(WeaponSale::CanAfford(Gems, m_cost));
}

void GoldenWeaponButton::GoldenUpWeapon() {
    // Payment comes first. When it returns false, nothing is gilded or reported.
    if (!WeaponSale::PayOrOfferVideo(Gems, m_cost))
        return;
    MakeGolden(m_weaponType);
    WeaponSale::Report(Gems, m_cost, "goldenWeapon", m_weaponType);
}

void GoldenRVWeaponButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Operation("OnReward", this, &GoldenRVWeaponButton::OnReward);
}

// The price does not depend on the weapon and stays at m_cost. Progress is read from the save for
// each weapon, so after two videos the label reads "2 / 3".
void GoldenRVWeaponButton::Setup(WeaponType type) {
    m_weaponType = type;
    m_costText->SetText(fmt::format("{0} / {1}", Shortcuts::SaveData().AllWeaponData.at(type).RVWatchedToGold, m_cost));
}

// The count is raised before Setup, which reads it back for the label. With 2 saved it becomes 3,
// the label reads "3 / 3" and the weapon is gilded; with 0 saved it becomes 1 and just the label
// changes.
void GoldenRVWeaponButton::OnReward() {
    const int watched = ++Shortcuts::SaveData().AllWeaponData.at(m_weaponType).RVWatchedToGold;
    Setup(m_weaponType);
    if (watched >= m_cost)
        GoldenUpWeapon();
}

// Does not look at the count; OnReward has compared it before calling this.
void GoldenRVWeaponButton::GoldenUpWeapon() {
    MakeGolden(m_weaponType);
}
