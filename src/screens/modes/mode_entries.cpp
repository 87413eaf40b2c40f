#include "screens/modes/mode_entries.h"

#include "core/items/inventory.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "screens/shop/currency_rv_popups.h"
#include "screens/shop/iap_shop_screen.h"
#include "screens/shop/shop_payments.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/widget_tweens.h"
#include "world/modes/away_mode.h"
#include "world/modes/infinite_mode.h"
#include "world/modes/start_bonus_level_popup.h"

REGISTER_COMPONENT(BuyBonusLevelButton);
REGISTER_COMPONENT(InfiniteModeButton);
REGISTER_COMPONENT(InfiniteStartChoicePopup);
REGISTER_COMPONENT(InfiniteModeFTUEPopup);
REGISTER_COMPONENT(WeaponTokenCurrencyWidget);

namespace {

using enum UIButton::FeedbackType;

constexpr int kFreeEntry = 0;
constexpr int kVideoEntry = 1;

InfiniteMode& Mode() {
    return *Shortcuts::Get<InfiniteMode>();
}

bool IsModeShown() {
    return Shortcuts::LevelManager().CurrentLevelIndex() >= Shortcuts::GameParameters().LeftPanelButtonsShowLevel &&
           InfiniteMode::InfiniteModeData().easyModeConfiguration.IsSet();
}

bool IsModeUnlocked() {
    return Shortcuts::LevelManager().CurrentLevelIndex() >= InfiniteMode::InfiniteModeData().unlockLevel;
}

} // namespace

void BuyBonusLevelButton::Describe(Fields& fields) {
    fields.Required("m_costText", m_costText);
    fields.Required("m_notEnoughCoinsColor", m_notEnoughCoinsColor);
    fields.Required("m_startBonusLevelPopup", m_startBonusLevelPopup);
    fields.Operation("StartBonusLevel", this, &BuyBonusLevelButton::StartBonusLevel);
}

void BuyBonusLevelButton::OnCreate() {
    Shortcuts::GameParameters().StartBonusLevelHCCost.OnChangedWithCall(this, [this](int cost) {
        m_cost = cost;
        m_costText->SetText(std::to_string(cost));
    });
}

void BuyBonusLevelButton::OnStart() {
    Shortcuts::Inventory().RegisterOnMoneyChange(Shortcuts::HardCurrency(),
                                                 {this, &BuyBonusLevelButton::RefreshTextColor});
    RefreshTextColor();
}

void BuyBonusLevelButton::RefreshTextColor() {
    m_costText->SetColor(ShopPayments::CanAffordGems(m_cost) ? Color::White() : m_notEnoughCoinsColor);
}

UIButton::FeedbackType BuyBonusLevelButton::GetFeedback() {
    return UIButton::FeedbackFor(ShopPayments::CanAffordGems(m_cost));
}

void BuyBonusLevelButton::StartBonusLevel() {
    if (!AwayMode::CanEnter())
        return;
    if (!ShopPayments::CanAffordGems(m_cost)) {
        m_startBonusLevelPopup->GetUIView()->Hide();
        if (const Ref<IAPShopScreen> shop = Shortcuts::Get<IAPShopScreen>())
            shop->OpenShopAtSection(EShopSection::GEMS_PACKS);
        return;
    }
    ShopPayments::TakeGems(m_cost);
    m_startBonusLevelPopup->StartBonusLevel();
    ShopPayments::ReportGemsSpent(m_cost, "startBonusLevel", "consumable");
}

void InfiniteModeButton::Describe(Fields& fields) {
    fields.Required("m_uiVisibilityHelper", m_uiVisibilityHelper);
    fields.Required("m_notifMarker", m_notifMarker);
    fields.Required("m_disabledColor", m_disabledColor);
    fields.Required("m_icon", m_icon);
    fields.Required("m_lockText", m_lockText);
    fields.Required("m_lockPanel", m_lockPanel);
    fields.Operation("OnClick", this, &InfiniteModeButton::OnClick);
}

void InfiniteModeButton::OnStart() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &InfiniteModeButton::OnEnterLobby});
    states.RegisterOnEnterState(EGameState::INGAME, {this, &InfiniteModeButton::OnEnterIngame});
    if (Shortcuts::Get<InfiniteMode>() && IsModeShown())
        Refresh();
    else
        m_uiVisibilityHelper->Owner().SetActive(false);
}

void InfiniteModeButton::OnEnterLobby() {
    if (!Shortcuts::Get<InfiniteMode>() || !IsModeShown())
        return;
    m_uiVisibilityHelper->Show();
    Refresh();
}

void InfiniteModeButton::OnEnterIngame() {
    m_uiVisibilityHelper->Hide();
}

void InfiniteModeButton::Refresh() {
    const bool unlocked = IsModeUnlocked();
    m_icon->SetColor(unlocked ? Color::White() : m_disabledColor);
    m_notifMarker->SetActive(unlocked && Shortcuts::SaveData().InfiniteModePlayCount == 0);
    m_lockPanel->SetActive(!unlocked);
    if (!unlocked)
        m_lockText->SetTextFast("ui_level", std::int64_t{InfiniteMode::InfiniteModeData().unlockLevel} + 1);
}

UIButton::FeedbackType InfiniteModeButton::GetFeedback() {
    return UIButton::FeedbackFor(IsModeUnlocked());
}

void InfiniteModeButton::OnClick() {
    if (!IsModeUnlocked())
        return;
    UIViewManager::ShowView(InfiniteMode::InfiniteModeData().modeChoice != 0 ? AwayMode::kRunChoiceView
                                                                             : AwayMode::kRunEntryView);
    m_notifMarker->SetActive(false);
}

void InfiniteModeEntryPopup::Describe(Fields& fields) {
    fields.Operation("StartInfiniteMode", this, &InfiniteModeEntryPopup::StartInfiniteMode);
}

void InfiniteModeEntryPopup::OnShow() {
    UIViewManager::DisableCoinPanelInteraction(true);
}

void InfiniteModeEntryPopup::OnHidden() {
    // One of these popups may be handing over to the other.
    if (!AwayMode::IsRunOnOffer())
        UIViewManager::DisableCoinPanelInteraction(false);
}

void InfiniteModeEntryPopup::StartInfiniteMode(bool isDifficultMode) {
    if (Mode().EnterInfiniteMode(isDifficultMode))
        Shortcuts::SaveData().FirstBonusLevelPlayed = true;
}

void InfiniteStartChoicePopup::Describe(Fields& fields) {
    InfiniteModeEntryPopup::Describe(fields);
    fields.Required("m_difficultChoice", m_difficultChoice);
}

void InfiniteStartChoicePopup::OnShow() {
    InfiniteModeEntryPopup::OnShow();
    m_difficultChoice->SetActive(InfiniteMode::InfiniteModeData().difficultModeConfiguration.IsSet());
}

void InfiniteModeFTUEPopup::Describe(Fields& fields) {
    InfiniteModeEntryPopup::Describe(fields);
    fields.Required("m_freeButton", m_freeButton);
    fields.Required("m_gemButon", m_gemButon);
    fields.Required("m_rvButton", m_rvButton);
    fields.Required("m_gemCostText", m_gemCostText);
    fields.Required("m_startNormalModeButton", m_startNormalModeButton);
    fields.Operation("OnGemButtonClicked", this, &InfiniteModeFTUEPopup::OnGemButtonClicked);
}

void InfiniteModeFTUEPopup::OnShow() {
    InfiniteModeEntryPopup::OnShow();
    const InfiniteModeData& data = InfiniteMode::InfiniteModeData();
    const int cost =
        data.firstEntryCostFree && !Shortcuts::SaveData().FirstBonusLevelPlayed ? kFreeEntry : data.modeEntryCost;
    if (cost == kFreeEntry) {
        OfferWay(m_freeButton);
    } else if (cost == kVideoEntry) {
        OfferWay(m_rvButton);
    } else if (cost > kVideoEntry) {
        m_gemCost = cost;
        m_gemCostText->SetText(std::to_string(cost));
        OfferWay(m_gemButon);
    }
}

void InfiniteModeFTUEPopup::OfferWay(const Ref<Button>& way) {
    for (const Ref<Button>& button : {m_freeButton, m_rvButton, m_gemButon})
        button->Owner().SetActive(button == way);
    m_startNormalModeButton->OnClick.RemoveAll(this);
    m_startNormalModeButton->OnClick.Add(this, [way] { way->Press(); });
}

UIButton::FeedbackType InfiniteModeFTUEPopup::GetFeedback() {
    if (ShopPayments::CanAffordGems(m_gemCost))
        return SUCCESS;
    Shortcuts::Get<GemsRVPopup>()->Show();
    return FAILURE;
}

void InfiniteModeFTUEPopup::OnGemButtonClicked() {
    if (!ShopPayments::CanAffordGems(m_gemCost) || !Mode().CanEnter(false))
        return;
    ShopPayments::TakeGems(m_gemCost);
    StartInfiniteMode(false);
    GetUIView()->Hide(true);
}

void WeaponTokenCurrencyWidget::Describe(Fields& fields) {
    fields.Required("m_input", m_input);
    fields.Operation("OnClick", this, &WeaponTokenCurrencyWidget::OnClick);
}

void WeaponTokenCurrencyWidget::OnStart() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, [this] { m_input->SetActive(true); }});
    states.RegisterOnExitState(EGameState::LOBBY, {this, [this] { m_input->SetActive(false); }});
}

void WeaponTokenCurrencyWidget::OnClick() {
    if (m_input->IsActiveSelf() && Mode().CanEnter(false))
        UIViewManager::ShowView(AwayMode::kRunEntryView);
}
