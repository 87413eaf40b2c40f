#pragma once

#include "economy/upgrades/upgrade_system.h"
#include "engine/math/color.h"
#include "ui_framework/widgets/ui_button.h"

class Text;
class TurretHolder;
struct TurretStats;
inline namespace QuillLib {
class TranslateTMP;
}

/// The panel of a turret's circle: its stars, its three stats with what the next level adds, and the price.
class TurretUpgradeButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void Setup(const Ref<TurretHolder>& currentHolder, bool canGetFreeUpgrade);
    void Refresh();
    void OnClickAction();
    /// The extension's last upgrade asks for a video as well as the coins.
    void OnRewardedComplete() { OnClickAction(); }
    void FreeUpgrade();
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override;
    void OnHidden() override;

    TurretStats Stats() const;
    int GetUpgradeLevel() const;
    int GetUpgradePrice() const;
    EUpgradePurchaseResponse CanUpgrade() const;
    void ShowStars();
    void ShowStats();

    Ref<TranslateTMP> nameText;
    Ref<Text> m_damageText;
    Ref<Text> m_fireRateText;
    Ref<Text> m_fireRangeText;
    std::vector<Ref<Object>> upgradeStatsContainers;
    Ref<Text> m_damageUpgradeText;
    Ref<Text> m_fireRateUpgradeText;
    Ref<Text> m_fireRangeUpgradeText;
    std::vector<Ref<Object>> hollowStars;
    std::vector<Ref<Object>> filledStars;
    // What the panel shows for a factor of 1.
    int m_baseDamage = 0;
    int m_baseFireRate = 0;
    int m_baseFireRange = 0;
    Ref<Text> costText;
    Ref<Object> upgradeButton;
    Ref<Object> m_rvButton;
    Ref<Text> m_rvCostText; ///< The video does not waive the price, so its button shows it too.
    Color m_upgradePossibleColor;
    Color m_upgradeImpossibleColor;

    Ref<TurretHolder> m_currentHolder;
    bool m_canGetFreeUpgrade = false;
};
