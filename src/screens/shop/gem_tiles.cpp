/*
 * Pays gems in the shop, and rations the ones that are given for a video. A tap goes through
 * `OnClick` to the rewarded ad button, while `OnGetFreeRV` counts a reward and pays it through
 * `BuyGems`. The count and the start of the period live in the save, and `OnUpdate` clears the
 * count once the period is over.
 */
#include "screens/shop/gem_tiles.h"

#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/time/stored_moment.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/shop/shop_payments.h"
#include "ui_framework/localisation/countdown.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(BuyGemButton);
REGISTER_COMPONENT(GemsRVShopButton);

namespace {

int VideoGems() {
    return Shortcuts::GameParameters().GemsEarnedWithRV.Value();
}

DateTime RechargeTime() {
    return StoredMoment(Shortcuts::SaveData().LastFirstFreeGemsRVTime)
        .AddSeconds(Shortcuts::GameParameters().GemsRVRechargeDuration.Value());
}

bool HasRecharged() {
    return DateTime::Now() > RechargeTime();
}

} // namespace

void BuyGemButton::Describe(Fields& fields) {
    fields.Required("m_gemsAmount", m_gemsAmount);
    fields.Required("m_currencyFxui", m_currencyFxui);
    fields.Required("m_gemAmountText", m_gemAmountText);
    fields.Optional("m_cycleAmount", m_cycleAmount);
    fields.Operation("BuyGems", this, &BuyGemButton::BuyGems);
}

void BuyGemButton::OnStart() {
    m_gemAmountText->SetText(m_gemsAmount.ToString());
}

void BuyGemButton::BuyGems() {
    const int amount = m_gemsAmount.GetValue();
    ShopPayments::SaveAhead(0, amount);
    ShopPayments::FlyIn(*m_currencyFxui, amount, {}, m_cycleAmount);
    // `OnGetFreeRV` reports the video's gems itself, so an amount up to theirs is left out here.
    // With 20 gems for a video, a tile of 20 goes unreported and one of 80 is a "gemsPack".
    if (amount > VideoGems())
        ShopPayments::ReportGemsGained(amount, "gemsPack");
}

bool GemsRVShopButton::CanGetFreeGems() {
    return Shortcuts::SaveData().TotalFreeGemsRV < Shortcuts::GameParameters().MaxGemsRVBeforeRecharge.Value();
}

void GemsRVShopButton::Describe(Fields& fields) {
    fields.Required("m_icon", m_icon);
    fields.Required("m_timer", m_timer);
    fields.Required("m_buyGemButton", m_buyGemButton);
    fields.Required("m_notifMarker", m_notifMarker);
    fields.Required("m_buttonImage", m_buttonImage);
    fields.Required("m_readyColor", m_readyColor);
    fields.Required("m_usedUpColor", m_usedUpColor);
    fields.Operation("OnClick", this, &GemsRVShopButton::OnClick);
    fields.Operation("OnGetFreeRV", this, &GemsRVShopButton::OnGetFreeRV);
    fields.Operation("UpdateUI", this, &GemsRVShopButton::UpdateUI);
}

void GemsRVShopButton::OnCreate() {
    m_rewardedAdButton = GetComponent<RewardedAdButton>();
    m_uiButton = GetComponent<UIButton>();
}

void GemsRVShopButton::OnUpdate() {
    // This holds from the end of one period to the first reward of the next, so the count is
    // cleared on each update in between.
    if (HasRecharged()) {
        Shortcuts::SaveData().TotalFreeGemsRV = 0;
        UpdateUI();
    }
    if (!CanGetFreeGems())
        ShowCountdown(*m_timer, RechargeTime() - DateTime::Now(), "ui_shop_rv_timer");
}

void GemsRVShopButton::OnClick() {
    if (CanGetFreeGems())
        m_rewardedAdButton->OnClick();
    else
        m_uiButton->PlayFeedback(UIButton::FeedbackType::FAILURE);
}

void GemsRVShopButton::OnGetFreeRV() {
    if (!CanGetFreeGems())
        return m_uiButton->PlayFeedback(UIButton::FeedbackType::FAILURE);
    GameSaveData& save = Shortcuts::SaveData();
    // The first reward after a recharge starts the period, and later ones leave its start alone.
    // With 3600 seconds, rewards at 10:00 and 10:20 both recharge at 11:00. Without the new start,
    // the next update would clear the count again.
    if (HasRecharged())
        save.LastFirstFreeGemsRVTime = DateTime::Now();
    ++save.TotalFreeGemsRV;
    m_buyGemButton->BuyGems();
    UpdateUI();
    ShopPayments::ReportGemsGained(VideoGems(), "getGemsRVShop", "reward");
}

void GemsRVShopButton::UpdateUI() {
    // While no video is ready, the icon and the countdown are both hidden and the marker keeps its
    // last state.
    const bool ready = m_rewardedAdButton->IsReady();
    m_buttonImage->SetColor(CanGetFreeGems() ? m_readyColor : m_usedUpColor);
    m_icon->SetActive(ready && CanGetFreeGems());
    m_timer->Owner().SetActive(ready && !CanGetFreeGems());
    if (ready)
        m_notifMarker->SetActive(CanGetFreeGems());
}
