#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/views/ui_behaviour.h"

class WeaponSlot;
class WeaponSlotPopup;

/// Fills a grid with weapon slots and keeps them up to date. A premium weapon is in the premium grid while it is found
/// but not bought, and in the ordinary one afterwards.
class WeaponGridSlotProvider : public UIBehaviour {
public:
    void RefreshSlots();
    /// None for a weapon that belongs to the other grid, or that has yet to be found.
    Ref<WeaponSlot> FindSlot(WeaponType type) const;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;

    void AddWeaponSlot(WeaponType type, bool isPremium);
    void HidePopup();

    void OnSwitchWeapon(WeaponType oldWeapon, WeaponType newWeapon);
    void OnTabChange() { HidePopup(); }
    void OnDiscoverWeapon(WeaponType type);
    void OnWeaponUnlocked(WeaponType type);
    void OnWeaponRefreshed(WeaponType type);

    Ref<Object> m_slotTemplate;
    Ref<Object> m_premiumSlotTemplate;
    Ref<WeaponSlotPopup> m_slotPopup;
    bool m_isPremium = false;
    std::map<WeaponType, Ref<WeaponSlot>> m_weaponSlots;
};
