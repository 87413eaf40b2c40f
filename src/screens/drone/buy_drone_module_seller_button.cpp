/*
 * Draws one of the merchant's saved offers and carries out its purchase. A refresh looks the offer
 * up in the save by this button's index, then fills in the module's picture, title and quantity,
 * and after that the price or the sold-out state. The offer is a shared object, so the Sold flag
 * set here is the one the save, the merchant and his counter read. A purchase settles parts still
 * being counted, marks the offer sold, takes the money, may put off the next restock, tells the
 * counter, and then holds the player while the new parts are counted in.
 */
#include "screens/drone/buy_drone_module_seller_button.h"

#include "combat/player/player_controller.h"
#include "core/items/inventory.h"
#include "core/save/game_save_data.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/strings.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/drone/buy_drone_module_screen.h"
#include "screens/drone/drone_module_merchant_reward_layout.h"
#include "screens/drone/drone_module_merchant_trigger.h"
#include "screens/drone/drone_progress_bar_widget.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/drones/drone_manager.h"
#include "world/drones/drone_module_base.h"

REGISTER_COMPONENT(BuyDroneModuleSellerButton);

namespace {

constexpr float kFadeSeconds = 0.2f;
constexpr float kSecondsPerPart = 0.1f;
constexpr double kGraceSeconds = 10;

/// So that the offers do not change while the parts are being counted.
void PostponeImminentRefresh() {
    // With 4 seconds left, the saved time moves 10 seconds later and 14 remain. With 10 or more
    // left nothing changes, so a purchase lengthens the wait only near its end.
    if (DroneModuleMerchantTrigger::TimeUntilRefresh().TotalSeconds() < kGraceSeconds) {
        // This is a reference into the save, so the later time also applies to the merchant's own
        // check and to any countdown that uses TimeUntilRefresh.
        DateTime& lastRefresh = Shortcuts::SaveData().LastDroneModuleSellableRefresh;
        lastRefresh = lastRefresh.AddSeconds(kGraceSeconds);
    }
}

void ReportPurchase(const DroneModuleSellableInfo& offer, int price) {
    AnalyticManager& analytics = *Shortcuts::Get<AnalyticManager>();
    analytics.TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink,
                                 offer.Currency == Shortcuts::MainCurrency() ? "soft_currency" : "hard_currency",
                                 static_cast<float>(price), "droneModulePurchase",
                                 Strings::ToLower(EnumName(offer.ModuleType)));
    analytics.TrackDesignEvent(fmt::format("DroneModule:Purchase:{0}", EnumName(offer.ModuleType)),
                               static_cast<float>(offer.Quantity));
}

} // namespace

void BuyDroneModuleSellerButton::Describe(Fields& fields) {
    fields.Required("m_moduleIndex", m_moduleIndex);
    fields.Required("m_priceText", m_priceText);
    fields.Required("m_titleText", m_titleText);
    fields.Required("m_quantityText", m_quantityText);
    fields.Required("m_pricePanel", m_pricePanel);
    fields.Required("m_outOfStockPanel", m_outOfStockPanel);
    fields.Required("m_tooDearVeil", m_tooDearVeil);
    fields.Required("m_buttonBackground", m_buttonBackground);
    fields.Required("m_iconImage", m_iconImage);
    fields.Required("m_iconBackground", m_iconBackground);
    fields.Required("m_currencyImage", m_currencyImage);
    fields.Required("m_buyPossibleColor", m_buyPossibleColor);
    fields.Required("m_buyImpossibleColor", m_buyImpossibleColor);
    fields.Required("m_outOfStockButtonColor", m_outOfStockButtonColor);
    fields.Required("m_baseButtonColor", m_baseButtonColor);
    fields.Required("m_rarityColors", m_rarityColors);
    fields.Required("m_droneProgressBarWidget", m_droneProgressBarWidget);
    fields.Operation("OnClick", this, &BuyDroneModuleSellerButton::OnClick);
}

void BuyDroneModuleSellerButton::OnStart() {
    // Both currencies are watched because the offer may be priced in either, and a change of
    // balance can alter the price colour and the veil.
    for (const Ref<GCurrency>& currency : {Shortcuts::MainCurrency(), Shortcuts::HardCurrency()})
        Shortcuts::Inventory().RegisterOnMoneyChange(currency, {this, &BuyDroneModuleSellerButton::Refresh});
    Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::GAMEOVER,
                                                       {this, &BuyDroneModuleSellerButton::HideOwnView});
    Refresh();
    // For a sold offer the refresh above only starts a fade to this colour. Setting it here gives
    // an offer that was sold earlier its colour at once.
    if (IsModuleSoldOut())
        m_buttonBackground->SetColor(m_outOfStockButtonColor);
}

void BuyDroneModuleSellerButton::HideOwnView() const {
    GetUIView()->Hide();
}

void BuyDroneModuleSellerButton::Refresh() {
    // Changes missed while hidden are not lost, since OnShow refreshes again from the save.
    if (!GetUIView()->IsVisible())
        return;
    const auto& offers = Shortcuts::SaveData().LastDroneModuleSellableInfos;
    // The list can be shorter than the row of buttons: with two offers saved, index 2 gives null
    // and the button switches itself off. The shared pointer keeps the offer alive here even after
    // the merchant clears the list for new ones.
    m_currentDroneModuleSellableInfo = m_moduleIndex < std::ssize(offers) ? offers.at(m_moduleIndex) : nullptr;
    Owner().SetActive(m_currentDroneModuleSellableInfo != nullptr);
    if (!m_currentDroneModuleSellableInfo)
        return;
    ShowModule(*m_currentDroneModuleSellableInfo);
    ShowPrice();
}

void BuyDroneModuleSellerButton::ShowModule(const DroneModuleSellableInfo& offer) {
    const DroneManager& drones = *Shortcuts::Get<DroneManager>();
    const DroneModuleBase& module = *drones.GetDroneModuleTemplate(offer.ModuleType);
    m_iconImage->SetTexture(module.Picture());
    // The rarity's enum value is the index into the colours, so the list needs an entry for each
    // rarity in enum order; at() throws if one is missing.
    m_iconBackground->SetColor(
        m_rarityColors.at(static_cast<std::size_t>(drones.GetDroneModuleRarity(offer.ModuleType))));
    m_titleText->SetKey(module.UINameKey());
    m_quantityText->SetText(fmt::format("x{0}", offer.Quantity));
    m_currencyImage->SetSprite(offer.Currency->DefaultIcon());
    m_droneProgressBarWidget->Setup(drones.GetDroneModuleReward(offer.ModuleType), offer.Quantity);
}

void BuyDroneModuleSellerButton::ShowPrice() {
    // A fade to the sold-out colour may still be running from before. Left alive, it would go on
    // changing the background after the base colour is set below.
    m_backgroundTween.Kill();
    m_pricePanel->SetActive(!IsModuleSoldOut());
    m_outOfStockPanel->SetActive(IsModuleSoldOut());
    if (IsModuleSoldOut()) {
        m_backgroundTween = Tween::Property(m_buttonBackground, &Image::GetColor, &Image::SetColor,
                                            m_outOfStockButtonColor, kFadeSeconds);
        // The veil needs no change for a sold offer, because it lies in the price panel that has
        // just been hidden.
        return;
    }
    m_priceText->SetText(std::to_string(GetModulePrice()));
    m_priceText->SetColor(CanBuy() ? m_buyPossibleColor : m_buyImpossibleColor);
    m_tooDearVeil->SetActive(!CanBuy());
    m_buttonBackground->SetColor(m_baseButtonColor);
}

// Worked out on each call and not stored, so a price in coins follows the multiplier of the
// current world.
int BuyDroneModuleSellerButton::GetModulePrice() const {
    return m_currentDroneModuleSellableInfo ? DroneModuleMerchantTrigger::PriceOf(*m_currentDroneModuleSellableInfo)
                                            : 0;
}

// Having exactly the price is enough. Sold is not considered here, so callers that need to know
// whether a purchase can go ahead must test that as well, as GetFeedback does.
bool BuyDroneModuleSellerButton::CanBuy() const {
    return m_currentDroneModuleSellableInfo &&
           Shortcuts::Inventory().GetMoney(m_currentDroneModuleSellableInfo->Currency) >=
               static_cast<float>(GetModulePrice());
}

bool BuyDroneModuleSellerButton::IsModuleSoldOut() const {
    return m_currentDroneModuleSellableInfo && m_currentDroneModuleSellableInfo->Sold;
}

void BuyDroneModuleSellerButton::FinishCounting() {
    m_droneProgressBarWidget->FinishNow();
}

UIButton::FeedbackType BuyDroneModuleSellerButton::GetFeedback() {
    return UIButton::FeedbackFor(CanBuy() && !IsModuleSoldOut());
}

void BuyDroneModuleSellerButton::OnClick() {
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return;
    // The parts that are still on their way may fill this very module, which closes the offer.
    const auto screen = GetComponentInParent<BuyDroneModuleScreen>();
    screen->FinishCounting();
    // Asked a second time because the merchant sets Sold on this same object when a module reaches
    // its top level, which settling the parts may just have caused.
    if (IsModuleSoldOut())
        return;
    // Paying refreshes the button, so the offer is held here, and is sold first.
    const std::shared_ptr<DroneModuleSellableInfo> offer = m_currentDroneModuleSellableInfo;
    // Kept so that the amount reported at the end is the amount that was taken.
    const int price = GetModulePrice();
    offer->Sold = true;
    Shortcuts::Inventory().RemoveMoney(offer->Currency, static_cast<float>(price));
    PostponeImminentRefresh();
    // Without a merchant the purchase still goes through; there is just no model on a counter to
    // shrink.
    if (const auto merchant = screen->DroneModuleMerchantTrigger())
        merchant->RewardLayout()->OnModuleBought(m_moduleIndex);

    const Ref<PlayerController> player = Shortcuts::Get<PlayerController>();
    // The button itself is the token, and the callback must remove the same one. It runs later, so
    // it holds references of its own and tests the player before using him.
    player->PreventMove.AddToken(this);
    m_droneProgressBarWidget->Play(offer->Quantity, kSecondsPerPart, [player, token = Ref(this)] {
        if (player)
            player->PreventMove.RemoveToken(token);
    });
    Refresh();
    ReportPurchase(*offer, price);
}
