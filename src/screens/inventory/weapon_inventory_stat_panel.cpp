/*
 * Fills the panel for one weapon from its template and save record. UpdateStats does the work and
 * the other paths lead to it: popup events repeat it, and upgrade or unlock events repeat it for
 * the weapon on display. The remembered weapon type is the shared state, deciding what a popup
 * event redraws and whether the refresh animation plays. The next level's gains depend on the
 * popup being open, so a change of the popup needs a fresh update.
 */
#include "screens/inventory/weapon_inventory_stat_panel.h"

#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/common/player_appearance_replicator.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/inventory/weapon_slot_popup.h"
#include "screens/weapons/weapon_display.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(WeaponInventoryStatPanel);

namespace {

// A weapon at level 2 is still compared with level 3; from level 3 on no gain is shown.
constexpr int kLastComparedLevel = 2;

// A gain of zero or less hides the label, which is also how callers switch it off. Going from 10
// to 12 shows "+2".
void ShowGain(Text& comparator, int gain) {
    comparator.Owner().SetActive(gain > 0);
    comparator.SetText(fmt::format("+{0}", gain));
}

} // namespace

void WeaponInventoryStatPanel::Describe(Fields& fields) {
    fields.Required("m_weaponName", m_weaponName);
    fields.Required("m_specialEffectText", m_specialEffectText);
    fields.Required("m_specialEffectTextComparator", m_specialEffectTextComparator);
    fields.Required("m_damageLabel", m_damageLabel);
    fields.Required("m_damageText", m_damageText);
    fields.Required("m_fireRateText", m_fireRateText);
    fields.Required("m_damageComparator", m_damageComparator);
    fields.Required("m_fireRateComparator", m_fireRateComparator);
    fields.Required("m_killCount", m_killCount);
    fields.Required("m_killCounterWrapper", m_killCounterWrapper);
    fields.Required("m_stars", m_stars);
    fields.Required("m_slotPopup", m_slotPopup);
    fields.Required("m_playerCopy", m_playerCopy);
    fields.Required("m_powerPips", m_powerPips);
    fields.Required("m_litPipColor", m_litPipColor);
    fields.Required("m_nextPipColor", m_nextPipColor);
    fields.Required("m_darkPipColor", m_darkPipColor);
}

void WeaponInventoryStatPanel::OnCreate() {
    Shortcuts::InitSingleton(this);
    UIView& popup = *m_slotPopup->GetUIView();
    // Showing and hiding share one handler, because UpdateStats asks the popup itself whether it
    // is open.
    popup.OnShow.Add(this, &WeaponInventoryStatPanel::OnPopupToggled);
    popup.OnHide.Add(this, &WeaponInventoryStatPanel::OnPopupToggled);
    m_refreshAnimation = GetComponent<UIAnimationPlayer>();
}

void WeaponInventoryStatPanel::OnStart() {
    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    weapons.OnWeaponUpgraded.Add(this, &WeaponInventoryStatPanel::OnWeaponRefreshed);
    weapons.OnWeaponUnlocked.Add(this, &WeaponInventoryStatPanel::OnWeaponRefreshed);
}

// Events for weapons not on display are dropped. The animation is forced, since the type has not
// changed and would not start it.
void WeaponInventoryStatPanel::OnWeaponRefreshed(WeaponType type) {
    if (type == m_currentWeaponType)
        UpdateStats(type, true, true);
}

void WeaponInventoryStatPanel::UpdateStats(WeaponType weaponType, bool animateStars, bool forceRefreshAnim) {
    // The exchange stands first so that it runs even when the animation is forced; the other way
    // round, short-circuiting would leave the old type stored. A type already set through
    // SetCurrentWeapon counts as unchanged and does not start the animation by itself.
    if (std::exchange(m_currentWeaponType, weaponType) != weaponType || forceRefreshAnim)
        m_refreshAnimation->Play();

    // The type must have both a template and a save record.
    const WeaponBase& weapon = *Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(weaponType);
    const WeaponData& record = Shortcuts::SaveData().AllWeaponData.at(weaponType);
    const int damage = WeaponDisplay::Damage(weaponType, record.Level);
    const int fireRate = WeaponDisplay::FireRate(weaponType, record.Level);
    m_weaponName->SetTextFast(weapon.UINameKey);
    m_killCount->SetText(std::to_string(record.KillCount));
    m_killCounterWrapper->SetActive(record.KillCount > 0);
    WeaponDisplay::NameDamage(*m_damageLabel, weaponType, record.Level);
    m_damageText->SetText(std::to_string(damage));
    m_fireRateText->SetText(std::to_string(fireRate));
    m_specialEffectText->SetTextFast(weapon.UIDescriptionKey);
    WeaponSlot::ShowStars(m_stars, record.Level, animateStars);

    const UIView& popup = *m_slotPopup->GetUIView();
    // A popup that is hiding counts as closed, so the gains go at once even if it is still
    // visible.
    const bool compares =
        record.Unlocked && record.Level <= kLastComparedLevel && popup.IsVisible() && !popup.IsHiding();
    // Switching the parent takes whatever surrounds the text along with it.
    m_specialEffectTextComparator->Owner().Parent()->SetActive(compares);
    if (compares)
        m_specialEffectTextComparator->SetTextFast(weapon.UIDescriptionKey);
    ShowPower(record.Level, compares);
    // The next level is looked up just when comparing, which keeps it at 3 or below. Otherwise the
    // 0 hides the label.
    ShowGain(*m_damageComparator, compares ? WeaponDisplay::Damage(weaponType, record.Level + 1) - damage : 0);
    ShowGain(*m_fireRateComparator, compares ? WeaponDisplay::FireRate(weaponType, record.Level + 1) - fireRate : 0);
    // On another tab it is switched off, and takes the weapon in hand when it comes back.
    if (m_playerCopy->Owner().IsActive() && !m_playerCopy->IsShowing(weaponType))
        m_playerCopy->SpawnWeapon(weaponType);
}

// Pips are indexed from 0, so the one at index `level` is the first not yet reached. At level 2
// with the next one shown, pips 0 and 1 are lit, pip 2 has the next colour and those after it are
// dark. Once the level equals the number of pips, they are all lit and none is marked as next.
void WeaponInventoryStatPanel::ShowPower(int level, bool withNext) {
    for (int pip = 0; pip < m_powerPips->ChildCount(); ++pip) {
        const bool isNext = withNext && pip == level;
        m_powerPips->Child(pip)->GetComponent<Image>()->SetColor(pip < level ? m_litPipColor
                                                                 : isNext    ? m_nextPipColor
                                                                             : m_darkPipColor);
    }
}
