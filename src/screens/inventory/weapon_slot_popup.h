#pragma once

#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "screens/inventory/inventory_slot_popup.h"

class EquipWeaponButton;
class GoldenRVWeaponButton;
class GoldenWeaponButton;
class Image;
class UpgradeWeaponButton;
class WeaponSlot;
class WeaponSlotUnlockButton;

/// An enlarged copy of the tapped slot, lying on it, with the buttons that suit the weapon.
class WeaponSlotPopup : public InventorySlotPopup {
public:
    void Show(WeaponType type, const Ref<WeaponSlot>& slot);
    void RefreshState(bool animateStars);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void Fill() override;

    void OnWeaponRefreshed(WeaponType type);
    void OnSwitchWeapon(WeaponType from, WeaponType to);
    /// Also has the buttons rest if that has moved any.
    void RefreshOpenState(bool animateStars);

    Ref<WeaponSlot> m_weaponSlot;
    Ref<WeaponSlot> m_premiumWeaponSlot;
    Ref<WeaponSlotUnlockButton> m_unlockButton;
    Ref<UpgradeWeaponButton> m_upgradeButton;
    Ref<GoldenWeaponButton> m_goldButton;
    Ref<GoldenRVWeaponButton> m_goldRVButton;
    Ref<EquipWeaponButton> m_equipButton;
    Ref<Image> m_backgroundImage;
    Color m_premiumBackgroundColor;

    WeaponType m_weaponType = WeaponType::RIFLE;
    Ref<WeaponSlot> m_currentWeaponSlot;
    Color m_originalBackgroundColor;
};
