#include "screens/inventory/weapon_inventory_stat_panel.h"

#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/inventory/weapon_slot_popup.h"
#include "screens/weapons/weapon_display.h"
#include "ui_framework/localisation/i18n.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(WeaponInventoryStatPanel);

namespace {

constexpr int kLastComparedLevel = 2;

/// Ends a description with a plus sign for each level. The label comes with the signs, as the merchant shows neither.
std::string PowerLine(int level) {
    if (level <= 0)
        return {};
    const std::string signs(static_cast<std::size_t>(std::min(level, WeaponManager::kMaxLevel)), '+');
    return "<br>" + I18n::GetString("ui_weapon_power", signs);
}

void ShowGain(Text& comparator, int gain) {
    comparator.Owner().SetActive(gain > 0);
    comparator.SetText(fmt::format("+{0}", gain));
}

} // namespace

void WeaponInventoryStatPanel::Describe(Fields& fields) {
    fields.Required("m_weaponName", m_weaponName);
    fields.Required("m_specialEffectText", m_specialEffectText);
    fields.Required("m_specialEffectTextComparator", m_specialEffectTextComparator);
    fields.Required("m_damageText", m_damageText);
    fields.Required("m_fireRateText", m_fireRateText);
    fields.Required("m_damageComparator", m_damageComparator);
    fields.Required("m_fireRateComparator", m_fireRateComparator);
    fields.Required("m_killCount", m_killCount);
    fields.Required("m_killCounterWrapper", m_killCounterWrapper);
    fields.Required("m_stars", m_stars);
    fields.Required("m_slotPopup", m_slotPopup);
}

void WeaponInventoryStatPanel::OnCreate() {
    Shortcuts::InitSingleton(this);
    UIView& popup = *m_slotPopup->GetUIView();
    popup.OnShow.Add(this, &WeaponInventoryStatPanel::OnPopupToggled);
    popup.OnHide.Add(this, &WeaponInventoryStatPanel::OnPopupToggled);
    m_refreshAnimation = GetComponent<UIAnimationPlayer>();
}

void WeaponInventoryStatPanel::OnStart() {
    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    weapons.OnWeaponUpgraded.Add(this, &WeaponInventoryStatPanel::OnWeaponRefreshed);
    weapons.OnWeaponUnlocked.Add(this, &WeaponInventoryStatPanel::OnWeaponRefreshed);
}

void WeaponInventoryStatPanel::OnWeaponRefreshed(WeaponType type) {
    if (type == m_currentWeaponType)
        UpdateStats(type, true, true);
}

void WeaponInventoryStatPanel::UpdateStats(WeaponType weaponType, bool animateStars, bool forceRefreshAnim) {
    if (std::exchange(m_currentWeaponType, weaponType) != weaponType || forceRefreshAnim)
        m_refreshAnimation->Play();

    const WeaponBase& weapon = *Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(weaponType);
    const WeaponData& record = Shortcuts::SaveData().AllWeaponData.at(weaponType);
    const int damage = WeaponDisplay::Damage(weaponType, record.Level);
    const int fireRate = WeaponDisplay::FireRate(weaponType, record.Level);
    m_weaponName->SetTextFast(weapon.UINameKey);
    m_killCount->SetText(std::to_string(record.KillCount));
    m_killCounterWrapper->SetActive(record.KillCount > 0);
    m_damageText->SetText(std::to_string(damage));
    m_fireRateText->SetText(std::to_string(fireRate));
    m_specialEffectText->SetTextFast(weapon.UIDescriptionKey, PowerLine(record.Level));
    WeaponSlot::ShowStars(m_stars, record.Level, animateStars);

    const UIView& popup = *m_slotPopup->GetUIView();
    const bool compares =
        record.Unlocked && record.Level <= kLastComparedLevel && popup.IsVisible() && !popup.IsHiding();
    m_specialEffectTextComparator->Owner().Parent()->SetActive(compares);
    if (compares)
        m_specialEffectTextComparator->SetTextFast(weapon.UIDescriptionKey, PowerLine(record.Level + 1));
    ShowGain(*m_damageComparator, compares ? WeaponDisplay::Damage(weaponType, record.Level + 1) - damage : 0);
    ShowGain(*m_fireRateComparator, compares ? WeaponDisplay::FireRate(weaponType, record.Level + 1) - fireRate : 0);
}
