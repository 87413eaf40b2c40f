#pragma once

// The buttons of the slot popup that only the inventory has. Those it shares with the pedestals are in
// screens/weapons/weapon_slot_buttons.h.

#include "core/fwd.h"
#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Text;

/// Sells a weapon's next level for coins.
class UpgradeWeaponButton : public Component, public IButtonFeedbackProvider {
public:
    void Setup(WeaponType type);
    void UpgradeWeapon();
    UIButton::FeedbackType GetFeedback() override;
    void RefreshTextColor();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;

    void OnMoneyChanged() { RefreshTextColor(); }
    bool CanAfford() const;

    Ref<Text> m_costText;
    Color m_notEnoughCoinsColor;
    Ref<Image> m_backgroundImage;
    Ref<Image> m_icon;
    Ref<Object> m_lockedContainer;
    Ref<Object> m_unlockedContainer;

    Color m_originalColor;
    WeaponType m_weaponType = WeaponType::RIFLE;
    int m_cost = 0;
    Ref<GCurrency> m_currency;
};

/// Gilds a weapon for gems.
class GoldenWeaponButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void Setup(WeaponType type);
    void GoldenUpWeapon();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;

    Ref<Text> m_costText;
    WeaponType m_weaponType = WeaponType::RIFLE;
    int m_cost = 0;
};

/// Gilds a weapon for a few videos, which need not be watched in one sitting.
class GoldenRVWeaponButton : public UIBehaviour {
public:
    void Setup(WeaponType type);
    void OnReward();
    void GoldenUpWeapon();

private:
    void Describe(Fields& fields) override;

    Ref<Text> m_costText;
    WeaponType m_weaponType = WeaponType::RIFLE;
    int m_cost = 3; ///< Videos.
};
