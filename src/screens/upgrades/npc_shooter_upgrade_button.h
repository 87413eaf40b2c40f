#pragma once

#include "screens/upgrades/upgrade_button.h"

class Image;
class NPCShooterHolder;

/// Sells the next level of the shooter in whose circle the player stands.
class NPCShooterUpgradeButton : public UpgradeButton {
public:
    /// Each holder makes its own draw for the free upgrade.
    void Setup(const Ref<NPCShooterHolder>& currentHolder, bool canGetFreeUpgrade);
    /// The reward for a video.
    void FreeUpgrade();
    void Refresh() override;

private:
    void Describe(Fields& fields) override;

    int GetUpgradePrice() override;
    EUpgradePurchaseResponse CanUpgrade() override;
    int GetUpgradeLevel() override;
    void OnClickAction() override;

    Ref<Image> m_portrait;
    Ref<NPCShooterHolder> m_currentHolder;
};
