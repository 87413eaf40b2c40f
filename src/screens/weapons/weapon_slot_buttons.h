#pragma once

#include "core/save/game_enums.h"
#include "ui_framework/widgets/ui_button.h"

class Text;

/// Unlocks a weapon for gems and puts it in the player's hand, at a pedestal or in the inventory.
class WeaponSlotUnlockButton : public Component, public IButtonFeedbackProvider {
public:
    void Setup(WeaponType type);
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;

    Ref<Text> m_costText;
    WeaponType m_weaponType = WeaponType::RIFLE;
    int m_cost = 0;
};

/// Puts a weapon in the player's hand.
class EquipWeaponButton : public Component {
public:
    void Setup(WeaponType type) { m_weaponType = type; }
    void EquipWeapon();

private:
    void Describe(Fields& fields) override;

    WeaponType m_weaponType = WeaponType::RIFLE;
};
