/*
 * Fills a panel with a weapon's name and its stats at the saved level, and shows or hides it.
 * Showing doesn't refresh the texts, so UpdateStats has to be called first and again after an
 * upgrade. The panel shown last is remembered in a static reference, which IsAnyOpen consults.
 */
#include "screens/weapons/weapon_stat_panel.h"

#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/weapons/weapon_display.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(WeaponStatPanel);

bool WeaponStatPanel::IsAnyOpen() {
    // Before any panel has been shown the reference is empty, and the answer is false.
    return s_latest && s_latest->GetUIView()->IsVisible();
}

void WeaponStatPanel::Describe(Fields& fields) {
    fields.Required("m_weaponName", m_weaponName);
    fields.Required("m_damageLabel", m_damageLabel);
    fields.Required("m_damageText", m_damageText);
    fields.Required("m_fireRateText", m_fireRateText);
}

void WeaponStatPanel::UpdateStats(WeaponType type) {
    const int level = Shortcuts::SaveData().AllWeaponData[type].Level;
    m_weaponName->SetTextFast(Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type)->UINameKey);
    // The label and the number must be given the same level, since the label may say how many
    // projectiles do that damage each.
    WeaponDisplay::NameDamage(*m_damageLabel, type, level);
    m_damageText->SetText(std::to_string(WeaponDisplay::Damage(type, level)));
    m_fireRateText->SetText(std::to_string(WeaponDisplay::FireRate(type, level)));
}

void WeaponStatPanel::Show() {
    s_latest = this;
    GetUIView()->Show();
}

void WeaponStatPanel::Hide() {
    // The static reference is left in place; visibility alone tells IsAnyOpen that the panel has
    // closed.
    GetUIView()->Hide();
}
