#pragma once

#include "core/save/game_enums.h"
#include "engine/math/color.h"
#include "ui_framework/widgets/ui_button.h"

class Image;
class Text;

/// The lobby's offer to repair every barricade at once. It hides its own view while it has nothing to offer.
class RepairBarricadeLobbyButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    void OnClick();
    /// While the view is only just showing, it hides without its animation.
    void Refresh(bool isOnShow);
    UIButton::FeedbackType GetFeedback() override;

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnShow() override { Refresh(true); }
    void OnUpgrade(EUpgradeType type);

    Ref<Image> m_currencyIcon;
    Ref<Text> m_priceText;
    Color m_upgradePossibleColor;
    Color m_upgradeImpossibleColor;
};
