#pragma once

#include "screens/upgrades/upgrade_button.h"

class Button;
class ParticleSystem;

/// Sells one of the player's permanent upgrades, and shows on a bar how near it is to this world's cap.
class PlayerUpgradeButton : public UpgradeButton {
public:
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
    Ref<Image> m_levelBar;
    Ref<ParticleSystem> m_upgradeFX;

    Tween m_barTween;
};

/// The merchant's panel of those buttons. It leaves out what this world does not sell, such as traps in the first.
class PlayerUpgradeList : public UIBehaviour {
private:
    void Describe(Fields& fields) override;
    void OnShow() override;

    std::map<EUpgradeType, Ref<Object>> m_cards;
};
