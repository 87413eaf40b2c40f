#pragma once

#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "ui_framework/views/ui_behaviour.h"

class ColumnLayout;
class EquipWeaponButton;
class GoldenRVWeaponButton;
class GoldenWeaponButton;
class Image;
class RectTransform;
class ScrollView;
class UpgradeWeaponButton;
class WeaponSlot;
class WeaponSlotUnlockButton;

/// An enlarged copy of the tapped slot, lying on it, with the buttons that suit the weapon.
class WeaponSlotPopup : public UIBehaviour {
public:
    /// Takes two frames: one to make room below the grid, and one to scroll.
    void Show(WeaponType type, const Ref<WeaponSlot>& slot);
    /// Makes way for a finger on the grid, except while the guide holds the grid still.
    void Dismiss();
    void RefreshState(bool animateStars);
    /// Scrolls until the target is `m_scrollRatio` of the way down the visible part.
    void FocusOnTransform(const Object& target);

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnHiding() override;

    void OpenOn(const WeaponSlot& slot);
    void SetRoomBelowGrid(float height);
    void OnWeaponRefreshed(WeaponType type);
    void OnSwitchWeapon(WeaponType from, WeaponType to);

    Ref<WeaponSlot> m_weaponSlot;
    Ref<WeaponSlot> m_premiumWeaponSlot;
    Ref<ColumnLayout> m_layout;
    float m_slotScale = 1.1f;
    Ref<ScrollView> m_scrollRect;
    Ref<RectTransform> m_contentPanel;
    float m_scrollRatio = 0;
    Ref<WeaponSlotUnlockButton> m_unlockButton;
    Ref<UpgradeWeaponButton> m_upgradeButton;
    Ref<GoldenWeaponButton> m_goldButton;
    Ref<GoldenRVWeaponButton> m_goldRVButton;
    Ref<EquipWeaponButton> m_equipButton;
    Ref<Image> m_backgroundImage;
    Color m_premiumBackgroundColor;

    WeaponType m_weaponType = WeaponType::RIFLE;
    Ref<WeaponSlot> m_currentWeaponSlot;
    Ref<ColumnLayout> m_contentPanelLayout;
    Color m_originalBackgroundColor;
};
