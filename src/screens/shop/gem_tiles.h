#pragma once

#include "core/parameters/game_parameter_reference.h"
#include "services/ads/rewarded_ad_button.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"

class Image;

/// Pays a tile's gems through a fly-in. It takes no payment.
class BuyGemButton : public Component {
public:
    void BuyGems();

private:
    void Describe(Fields& fields) override;
    void OnStart() override;

    GameParameterReference<int> m_gemsAmount;
    Ref<CurrencyFXUI> m_currencyFxui;
    Ref<Text> m_gemAmountText;
    int m_cycleAmount = 10;
};

/// The shop's gems for a video: a few in each period, which starts with the first of them, and then a countdown.
class GemsRVShopButton : public Component {
public:
    static bool CanGetFreeGems();

    /// Asks for the video only when it would pay.
    void OnClick();
    void OnGetFreeRV();
    void UpdateUI();

private:
    void Describe(Fields& fields) override;
    void OnCreate() override;
    void OnUpdate() override;

    Ref<Object> m_icon;
    Ref<TranslateTMP> m_timer;
    Ref<BuyGemButton> m_buyGemButton;
    Ref<Object> m_notifMarker;
    Ref<Image> m_buttonImage;
    Color m_readyColor;
    Color m_usedUpColor;
    Ref<RewardedAdButton> m_rewardedAdButton;
    Ref<UIButton> m_uiButton;
};
