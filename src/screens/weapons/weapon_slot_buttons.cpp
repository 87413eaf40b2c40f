/*
 * Runs the buttons that unlock a weapon for gems or equip it. Setup gives each button its weapon;
 * the unlock button also stores the price, which then serves the label, the click feedback and the
 * charge alike. A paid click unlocks, equips, refreshes the wheel and reports, in that order.
 */
#include "screens/weapons/weapon_slot_buttons.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "economy/wheel/wheel_of_fortune_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/weapons/weapon_display.h"

REGISTER_COMPONENT(WeaponSlotUnlockButton);
REGISTER_COMPONENT(EquipWeaponButton);

using WeaponSale::Payment;

void WeaponSlotUnlockButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Operation("OnClick", this, &WeaponSlotUnlockButton::OnClick);
}

// Must run before the button is used. The price is read once, so a changed price needs another
// call.
void WeaponSlotUnlockButton::Setup(WeaponType type) {
    m_weaponType = type;
    m_cost = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type)->GetUnlockCost();
    m_costText->SetText(std::to_string(m_cost));
}

UIButton::FeedbackType WeaponSlotUnlockButton::GetFeedback() {
    return UIButton::FeedbackFor(WeaponSale::CanAfford(Payment::Gems, m_cost));
}

void WeaponSlotUnlockButton::OnClick() {
    // When gems are short, the video offer has already been made, and nothing is unlocked or
    // reported.
    if (!WeaponSale::PayOrOfferVideo(Payment::Gems, m_cost))
        return;
    Shortcuts::Get<WeaponManager>()->UnlockWeapon(m_weaponType);
    Shortcuts::Get<PlayerController>()->RequestSwitch(m_weaponType);
    // Comes after the unlock, so that the rewards are refreshed with the weapon already owned.
    Shortcuts::Get<WheelOfFortuneManager>()->RefreshRewards();
    WeaponSale::Report(Payment::Gems, m_cost, "unlockWeapon", m_weaponType);
}

void EquipWeaponButton::Describe(Fields& fields) {
    fields.Operation("EquipWeapon", this, &EquipWeaponButton::EquipWeapon);
}

// Makes no check of ownership here; whoever shows the button decides whether the weapon may be
// taken.
void EquipWeaponButton::EquipWeapon() {
    Shortcuts::Get<PlayerController>()->RequestSwitch(m_weaponType);
}
