#pragma once

#include "engine/animation/tween.h"
#include "engine/math/color.h"
#include "ui_framework/widgets/ui_button.h"

class DroneProgressBarWidget;
class Image;
class Text;
struct DroneModuleSellableInfo;

inline namespace QuillLib {
class TranslateTMP;
}

/// One offer of the drone merchant: parts of a module, for coins or gems. The player stands still while they are
/// counted in.
class BuyDroneModuleSellerButton : public UIBehaviour, public IButtonFeedbackProvider {
public:
    /// Does nothing while the view is hidden. The button is active exactly while its slot has an offer.
    virtual void Refresh();
    void OnClick();
    UIButton::FeedbackType GetFeedback() override;

    // Before its first refresh it has no offer, and so no price and nothing to sell.
    int GetModulePrice() const;
    bool CanBuy() const;
    bool IsModuleSoldOut() const;
    /// Credits at once what is still being counted in.
    void FinishCounting();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;
    void OnShow() override { Refresh(); }

    void HideOwnView() const;
    void ShowModule(const DroneModuleSellableInfo& offer);
    void ShowPrice();

    int m_moduleIndex = 0; ///< Its place among the saved offers.
    Ref<Text> m_priceText;
    Ref<TranslateTMP> m_titleText;
    Ref<Text> m_quantityText;
    Ref<Object> m_pricePanel;
    Ref<Object> m_outOfStockPanel;
    Ref<Object> m_tooDearVeil; ///< In the price panel; it greys that over.
    Ref<Image> m_buttonBackground;
    Ref<Image> m_iconImage;
    Ref<Image> m_iconBackground;
    Ref<Image> m_currencyImage;
    Color m_buyPossibleColor;
    Color m_buyImpossibleColor;
    Color m_outOfStockButtonColor;
    Color m_baseButtonColor;
    std::vector<Color> m_rarityColors;
    Ref<DroneProgressBarWidget> m_droneProgressBarWidget;

    std::shared_ptr<DroneModuleSellableInfo> m_currentDroneModuleSellableInfo;
    Tween m_backgroundTween;
};
