#pragma once

#include "screens/upgrades/upgrade_button.h"

class Button;
class ParticleSystem;

/// Sells one of the player's permanent upgrades. It fills the card that it is on: the upgrade's icon and name, and a
/// bar that shows how near the level is to this world's cap.
class PlayerUpgradeButton : public UpgradeButton {
public:
    EUpgradeType UpgradeType() const { return m_upgradeType; }
    /// The reward for a video.
    void FreeUpgrade();
    void Refresh() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHidden() override;

    int GetUpgradePrice() override;
    EUpgradePurchaseResponse CanUpgrade() override;
    int GetUpgradeLevel() override;
    void OnClickAction() override;

    void OnUpgrade(EUpgradeType type);
    float Progress();

    EUpgradeType m_upgradeType = EUpgradeType::DAMAGE;
    Ref<Button> m_button;
    Ref<Image> m_icon;
    Ref<TranslateTMP> m_titleText;
    Ref<Image> m_levelBar;
    Ref<ParticleSystem> m_upgradeFX;

    Tween m_barTween;
};

/// The column of the merchant's cards. It leaves out what this world does not sell, such as traps in the first.
class PlayerUpgradeList : public UIBehaviour {
private:
    void OnShow() override;
};
