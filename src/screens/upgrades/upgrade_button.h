#pragma once

#include "economy/upgrades/upgrade_system.h"
#include "engine/animation/tween.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Text;

inline namespace QuillLib {
class RewardedAdButton;
class TranslateTMP;
class UIShineEffect;
} // namespace QuillLib

/// A button that raises something by one level for coins. It shows the price, that the top is reached, that upgrades
/// are blocked or, now and then to a player who is short, a video in place of the price. Its look is the template
/// `upgrades/button`.
class UpgradeButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    /// The lobby's bottom controls make way for every upgrade panel.
    static void SetBottomControlsVisible(bool visible);

    void OnClick();
    /// Draws anew whether a player who is short is offered a video.
    void UpdateFreeUpgradeProbability();
    /// Does nothing while the view is hidden.
    virtual void Refresh();
    UIButton::FeedbackType GetFeedback() override;

protected:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override;
    void OnHidden() override;

    virtual int GetUpgradePrice() = 0;
    virtual EUpgradePurchaseResponse CanUpgrade() = 0;
    /// From 0.
    virtual int GetUpgradeLevel() = 0;
    /// Pays and upgrades.
    virtual void OnClickAction() = 0;

    void FadeBackground(Color color);

    Ref<Object> m_blockedPanel;
    Color m_blockedUpgradeButtonColor;
    bool m_canGetFreeUpgrade = false;
    bool m_isUpgradeLockable = false; ///< It obeys `UpgradeSystem::isUpgradeLocked`.

private:
    void HideOwnView() const;
    void ShowPanel(const Ref<Object>& panel);
    void ShowPrice(bool affordable);

    Ref<Text> m_priceText;
    Ref<TranslateTMP> m_levelText;
    Ref<Object> m_pricePanel;
    Ref<Object> m_maxLevelPanel;
    Ref<Object> m_rvPanel;
    Ref<Object> m_tooDearVeil; ///< In the price panel; it greys the button over.
    Color m_upgradePossibleColor;
    Color m_upgradeImpossibleColor;
    Ref<Image> m_buttonBackground;
    Color m_baseButtonColor;
    Color m_maxLevelButtonColor;
    Color m_freeUpgradeButtonColor;
    bool m_enableFreeUpgrade = false;

    Ref<UIShineEffect> m_shineEffect;
    Ref<RewardedAdButton> m_rewardedAdButton;
    Tween m_backgroundTween;
};
