/*
 * Builds a grid of weapon slots from the save data and the manager's weapon order, then keeps it
 * in step through events. The map from weapon type to slot is the shared state: a rebuild replaces
 * it whole, while lighter events look up one slot in it and refresh that. Finding or unlocking a
 * premium weapon can change which grid it belongs to, so those events can rebuild; the others
 * leave membership alone. One class serves both grids, told apart by m_isPremium.
 */
#include "screens/inventory/weapon_grid_slot_provider.h"

#include "combat/player/player_controller.h"
#include "combat/weapons/weapon_base.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "economy/weapons/weapon_manager.h"
#include "engine/assets/fields.h"
#include "screens/inventory/inventory_tab.h"
#include "screens/inventory/weapon_inventory_stat_panel.h"
#include "screens/inventory/weapon_slot.h"
#include "screens/inventory/weapon_slot_popup.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(WeaponGridSlotProvider);

namespace {

// Caps the premium grid. With five offers, the fifth in InventoryWeaponOrder gets no slot until
// one before it is unlocked and the grid is rebuilt.
constexpr std::size_t kMaxPremiumSlots = 4;

// A type without a template counts as not premium, so it falls to the ordinary grid.
bool IsPremium(WeaponType type) {
    const Ref<WeaponBase> weapon = Shortcuts::Get<WeaponManager>()->GetWeaponTemplate(type);
    return weapon && weapon->IsPremium();
}

bool IsPremiumOffer(WeaponType type) {
    const WeaponData& record = Shortcuts::SaveData().AllWeaponData.at(type);
    return IsPremium(type) && record.Discovered && !record.Unlocked;
}

} // namespace

void WeaponGridSlotProvider::Describe(Fields& fields) {
    fields.Required("m_slotTemplate", m_slotTemplate);
    fields.Required("m_premiumSlotTemplate", m_premiumSlotTemplate);
    fields.Required("m_slotPopup", m_slotPopup);
    fields.Optional("m_isPremium", m_isPremium);
}

void WeaponGridSlotProvider::OnStart() {
    RefreshSlots();
    Shortcuts::Get<PlayerController>()->OnSwitchWeapon.Add(this, &WeaponGridSlotProvider::OnSwitchWeapon);
    Shortcuts::Get<InventoryTab>()->OnTabChange.Add(this, &WeaponGridSlotProvider::OnTabChange);
    WeaponManager& weapons = *Shortcuts::Get<WeaponManager>();
    for (Event<WeaponType>* event : {&weapons.OnWeaponGoldenUp, &weapons.OnWeaponGoldenDown, &weapons.OnWeaponUpgraded})
        event->Add(this, &WeaponGridSlotProvider::OnWeaponRefreshed);
    weapons.OnDiscoverWeapon.Add(this, &WeaponGridSlotProvider::OnDiscoverWeapon);
    weapons.OnWeaponUnlocked.Add(this, &WeaponGridSlotProvider::OnWeaponUnlocked);
}

void WeaponGridSlotProvider::OnShow() {
    const WeaponType equipped = Shortcuts::SaveData().CurrentWeapon;
    // Goes before the stats, since the panel adds the next level's gains while its popup is
    // visible and not hiding.
    HidePopup();
    Shortcuts::Get<WeaponInventoryStatPanel>()->UpdateStats(equipped, false, false);
    // A direct switch, as at the end of a trial, is not announced.
    for (const auto& [type, slot] : m_weaponSlots)
        slot->SetIsEquipped(type == equipped);
}

void WeaponGridSlotProvider::RefreshSlots() {
    const auto& records = Shortcuts::SaveData().AllWeaponData;
    // Without an offer the premium grid switches its own object off; a later rebuild that finds
    // one switches it on again.
    if (m_isPremium)
        Owner().SetActive(std::ranges::any_of(records, [](const auto& entry) { return IsPremiumOffer(entry.first); }));
    // Emptying the map first lets the cap below count from zero.
    for (const auto& [type, slot] : std::exchange(m_weaponSlots, {}))
        slot->Owner().Destroy();

    for (const WeaponType type : Shortcuts::Get<WeaponManager>()->InventoryWeaponOrder) {
        // The two conditions cannot both hold for one weapon: an offer is premium and not
        // unlocked, which is what the ordinary grid turns away.
        const bool belongsHere = m_isPremium ? IsPremiumOffer(type) && m_weaponSlots.size() < kMaxPremiumSlots
                                             : !IsPremium(type) || records.at(type).Unlocked;
        if (belongsHere)
            AddWeaponSlot(type, IsPremium(type));
    }
}

void WeaponGridSlotProvider::AddWeaponSlot(WeaponType type, bool isPremium) {
    const Ref<Object> object = Instantiate(isPremium ? m_premiumSlotTemplate : m_slotTemplate, Owner());
    object->SetName(fmt::format("Slot_{}", EnumName(type)));
    m_weaponSlots[type] = object->GetComponent<WeaponSlot>();
    m_weaponSlots[type]->Setup(type, m_slotPopup);
}

// A miss gives a null Ref and, unlike operator[], adds no empty entry that the cap would count.
Ref<WeaponSlot> WeaponGridSlotProvider::FindSlot(WeaponType type) const {
    const auto found = m_weaponSlots.find(type);
    return found == m_weaponSlots.end() ? nullptr : found->second;
}

void WeaponGridSlotProvider::HidePopup() {
    m_slotPopup->GetUIView()->Hide(true);
}

void WeaponGridSlotProvider::OnSwitchWeapon(WeaponType, WeaponType newWeapon) {
    // Not just the old weapon's slot: during a switch the hand still holds the weapon before that.
    for (const auto& [type, slot] : m_weaponSlots)
        slot->SetIsEquipped(type == newWeapon);
}

void WeaponGridSlotProvider::OnDiscoverWeapon(WeaponType type) {
    // Pedestals announce their weapons after the grids are first filled.
    if (m_isPremium && IsPremiumOffer(type))
        RefreshSlots();
    else
        OnWeaponRefreshed(type);
}

void WeaponGridSlotProvider::OnWeaponUnlocked(WeaponType type) {
    if (!IsPremium(type))
        return OnWeaponRefreshed(type);
    // A bought premium weapon changes grids, so one provider drops its slot and the other adds
    // one. The popup may have been opened on a slot that is now destroyed, so it closes too.
    RefreshSlots();
    HidePopup();
}

// The events reach both grids, so a weapon without a slot in this one is ignored.
void WeaponGridSlotProvider::OnWeaponRefreshed(WeaponType type) {
    if (const Ref<WeaponSlot> slot = FindSlot(type))
        slot->RefreshState(true);
}
