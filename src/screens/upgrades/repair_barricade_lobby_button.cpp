#include "screens/upgrades/repair_barricade_lobby_button.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "economy/products/product_holdings.h"
#include "economy/upgrades/upgrade_system.h"
#include "engine/assets/fields.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"
#include "world/base/barricade_manager.h"
#include "world/worlds/world_manager.h"

REGISTER_COMPONENT(RepairBarricadeLobbyButton);

namespace {

/// A smaller base is quicker to walk round.
constexpr std::size_t kMinSectionRecords = 4;

bool PaysGems() {
    return Shortcuts::GameParameters().RepairUseGems.Value();
}

Ref<GCurrency> Currency() {
    return PaysGems() ? Shortcuts::HardCurrency() : Shortcuts::MainCurrency();
}

} // namespace

void RepairBarricadeLobbyButton::Describe(Fields& fields) {
    fields.Required("m_currencyIcon", m_currencyIcon);
    fields.Required("m_priceText", m_priceText);
    fields.Optional("m_upgradePossibleColor", m_upgradePossibleColor);
    fields.Optional("m_upgradeImpossibleColor", m_upgradeImpossibleColor);
    fields.Operation("OnClick", this, &RepairBarricadeLobbyButton::OnClick);
}

void RepairBarricadeLobbyButton::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void RepairBarricadeLobbyButton::OnStart() {
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::MainCurrency(), {this, [this] { Refresh(false); }});
    Shortcuts::Get<UpgradeSystem>()->OnUpgrade.Add(this, &RepairBarricadeLobbyButton::OnUpgrade);
    Shortcuts::Get<WorldManager>()->OnLoadNewWorld.Add({this, [this] { GetUIView()->Hide(true); }});
}

void RepairBarricadeLobbyButton::OnUpgrade(EUpgradeType type) {
    if (type == EUpgradeType::BARRICADE_HEALTH)
        Refresh(false);
}

void RepairBarricadeLobbyButton::Refresh(bool isOnShow) {
    const Ref<UIView> view = GetUIView();
    const Ref<BarricadeManager> barricades = Shortcuts::Get<BarricadeManager>();
    if (!view || !view->IsVisible() || !barricades)
        return;
    if (Shortcuts::SaveData().SectionData.size() < kMinSectionRecords || !barricades->BarricadeNeedFix() ||
        Shortcuts::Get<ProductHoldings>()->Holds(Products::kVipSubscription))
        return view->Hide(isOnShow);

    m_currencyIcon->SetSprite(Currency()->DefaultIcon());
    m_priceText->SetText(std::to_string(barricades->RepairAllPrice()));
    m_priceText->SetColor(barricades->CanRepair() ? m_upgradePossibleColor : m_upgradeImpossibleColor);
}

UIButton::FeedbackType RepairBarricadeLobbyButton::GetFeedback() {
    return UIButton::FeedbackFor(Shortcuts::Get<BarricadeManager>()->CanRepair());
}

void RepairBarricadeLobbyButton::OnClick() {
    if (GetFeedback() == UIButton::FeedbackType::FAILURE)
        return;
    BarricadeManager& barricades = *Shortcuts::Get<BarricadeManager>();
    const auto price = static_cast<float>(barricades.RepairAllPrice());
    Shortcuts::Inventory().RemoveMoney(Currency(), price);
    barricades.RepairAll();
    Haptics::Play(HapticPreset::Selection);

    AnalyticManager& analytics = *Shortcuts::Get<AnalyticManager>();
    analytics.TrackDesignEvent("Repair:RepairFromLobbyButton");
    analytics.TrackResourceEvent(AnalyticManager::ResourceEventFlowType::Sink,
                                 PaysGems() ? "hard_currency" : "soft_currency", price, "consumable",
                                 "repairBarricades");
}
