#pragma once

#include "combat/player/visit.h"
#include "core/save/game_enums.h"
#include "engine/animation/tween.h"
#include "engine/scene/component.h"

class EquipWeaponButton;
class TryWeaponHolderButton;
class WeaponSlotUnlockButton;
class WeaponStatPanel;

/// A pedestal in the base. It discovers its weapon and shows it turning, unless that is in the player's hand; stepping
/// up to it opens a panel with which to unlock, try or equip the weapon.
class WeaponHolder : public Component {
public:
    WeaponType GetWeaponType() const { return m_weaponType; }

    void SwitchWeapon(WeaponType from, WeaponType to);
    void WeaponUnlocked(WeaponType type);
    void ShowWeapon();
    void HideWeapon();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnUpdate() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

    void SetUpButtons();
    void ShowTryButton(bool shown);
    void ShowPanel();
    void HidePanel();

    WeaponType m_weaponType = WeaponType::RIFLE;
    Vec3 m_spawnPos{0};
    Ref<WeaponStatPanel> m_weaponStatPanel;
    Ref<WeaponSlotUnlockButton> m_weaponSlotUnlockButton;
    Ref<EquipWeaponButton> m_equipWeaponButton;
    Ref<TryWeaponHolderButton> m_tryWeaponHolderButton;
    Ref<Object> m_tryWeaponMargin;
    bool m_canTryWeapon = true;
    float m_rotationSpeed = 180; ///< Degrees a second.

    Ref<Object> m_weaponTransform;
    Vec3 m_baseScale{1};
    bool m_canSwitch = true;
    Visit m_visit{*this, Visit::To::Screen};
    Tween m_pop;
};
