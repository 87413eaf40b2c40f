#include "screens/popups/reward_slots.h"

#include "economy/rewards/unlock_rewards.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/popups/adaptive_iap_popup.h"
#include "screens/popups/live_ops_rv_popup.h"
#include "ui_framework/currency/currency_fx_ui.h"
#include "ui_framework/localisation/translate_tmp.h"

REGISTER_COMPONENT(AdaptiveRVRewardSlot);
REGISTER_COMPONENT(AdaptiveIAPRewardSlot);

using enum RewardBase::RewardType;

void LiveOpsRewardSlot::Describe(Fields& fields) {
    fields.Required("m_rewardImage", m_rewardImage);
    fields.Required("m_rewardName", m_rewardName);
    fields.Required("m_rewardQuantity", m_rewardQuantity);
}

void LiveOpsRewardSlot::Setup(std::shared_ptr<RewardBase> reward) {
    // The player may have come by it since the offer arrived. Being spared the ads is a product, and always counts.
    if (reward->rewardType != NOADS)
        reward = RewardBase::OrStandIn(std::move(reward), {});
    reward->ShowIcon(*m_rewardImage, {});
    m_rewardName->SetTextFast(reward->GetName({}, true));
    m_rewardQuantity->SetText(QuantityText(*reward));
    m_rewardQuantity->Owner().SetActive(reward->DisplayAmount({}));
    m_rewardDefinition = std::move(reward);
}

void LiveOpsRewardSlot::Pay(const Ref<CurrencyFXUI>& coinFx, const Ref<CurrencyFXUI>& gemFx, std::string origin,
                            std::function<void()> onEnd) {
    RewardBase::OverrideData overrideData;
    overrideData.MainCurrencyFX = coinFx;
    overrideData.HcCurrencyFX = gemFx;
    overrideData.Origin = std::move(origin);
    if (RewardType() == COIN || RewardType() == GEM)
        (RewardType() == COIN ? coinFx : gemFx)->Owner().SetPosition(m_rewardImage->Position());
    m_rewardDefinition->Claim(overrideData, std::move(onEnd));
}

std::string AdaptiveRVRewardSlot::QuantityText(const RewardBase& reward) const {
    const int amount = reward.GetAmount({});
    if (dynamic_cast<const RewardTryWeapon*>(&reward))
        return I18n::GetString(amount > 1 ? "live_ops_levels" : "live_ops_level", amount);
    return fmt::format("x{0}", amount);
}

void AdaptiveRVRewardSlot::ClaimReward() {
    const Ref<LiveOpsRvPopup> popup = GetComponentInParent<LiveOpsRvPopup>();
    Pay(popup->CoinFx(), popup->GemFx(), "RvPopup", [popup, type = RewardType()] {
        if (popup)
            popup->OnRewardArrived(type);
    });
}

std::string AdaptiveIAPRewardSlot::QuantityText(const RewardBase& reward) const {
    return std::to_string(reward.GetAmount({}));
}

void AdaptiveIAPRewardSlot::ClaimReward() {
    const Ref<AdaptiveIAPPopup> popup = GetComponentInParent<AdaptiveIAPPopup>();
    if (RewardType() == NOADS)
        return popup->ClaimNoAdsReward();
    Pay(popup->CoinFx(), popup->GemFx(), "IAPPopup", [popup, type = RewardType()] {
        if (popup)
            popup->OnRewardArrived(type);
    });
}
