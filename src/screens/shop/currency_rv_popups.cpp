/*
 * Pays out gems or coins from a popup, in amounts taken from the game parameters. Each popup
 * registers itself as a singleton in OnCreate and writes its amount into its texts there. Showing
 * the gem popup may lead to the shop instead, while AddGems and AddCoins pay through the shared
 * Reward helper and then hide the view.
 */
#include "screens/shop/currency_rv_popups.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "engine/canvas/text.h"
#include "screens/shop/gem_tiles.h"
#include "screens/shop/iap_shop_screen.h"
#include "services/analytics/analytic_manager.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(GemsRVPopup);
REGISTER_COMPONENT(CoinsRVPopup);
REGISTER_COMPONENT(GemsWidgetButton);

namespace {

constexpr int kGemSprite = 1;
constexpr int kCoinSprite = 4;

// Reports the gain as a source event before adding the money; `itemId` tells the two popups apart
// in the reports.
void Reward(const Ref<GCurrency>& currency, int amount, const std::string& reportedCurrency,
            const std::string& itemId) {
    Shortcuts::Get<AnalyticManager>()->TrackResourceEvent(
        AnalyticManager::ResourceEventFlowType::Source, reportedCurrency, static_cast<float>(amount), "reward", itemId);
    Shortcuts::Inventory().AddMoney(currency, static_cast<float>(amount));
}

} // namespace

void CurrencyRVPopup::Describe(Fields& fields) {
    fields.Required("m_descriptionText", m_descriptionText);
    fields.Required("m_buttonText", m_buttonText);
}

void CurrencyRVPopup::ShowAmount(int amount, int sprite) {
    // The label's present text goes back in as the first argument, so this is called once, from
    // OnCreate, while the label still holds what the scene gave it.
    m_descriptionText->SetTextFast(std::string(m_descriptionText->GetText()), amount);
    // An amount of 20 with sprite 1 gives "+20" followed by text sprite 1.
    m_buttonText->SetText(fmt::format("+{0} <sprite={1}>", amount, sprite));
}

void GemsRVPopup::Describe(Fields& fields) {
    // Without the base call the two texts that ShowAmount writes to would not be bound.
    CurrencyRVPopup::Describe(fields);
    fields.Operation("AddGems", this, &GemsRVPopup::AddGems);
}

void GemsRVPopup::OnCreate() {
    // GemsWidgetButton finds the popup through this registration, so it has to exist before the
    // button is pressed.
    Shortcuts::InitSingleton(this);
    ShowAmount(Shortcuts::GameParameters().GemsEarnedWithRV.Value(), kGemSprite);
}

void GemsRVPopup::Show() {
    if (GemsRVShopButton::CanGetFreeGems())
        GetUIView()->Show();
    else
        Shortcuts::Get<IAPShopScreen>()->OpenShopAtSection(EShopSection::GEMS_PACKS);
}

void GemsRVPopup::AddGems() {
    Reward(Shortcuts::HardCurrency(), Shortcuts::GameParameters().GemsEarnedWithRV.Value(), "hard_currency",
           "getGemsRVPopup");
    GetUIView()->Hide();
}

void CoinsRVPopup::Describe(Fields& fields) {
    CurrencyRVPopup::Describe(fields);
    fields.Operation("AddCoins", this, &CoinsRVPopup::AddCoins);
}

void CoinsRVPopup::OnCreate() {
    Shortcuts::InitSingleton(this);
    ShowAmount(Shortcuts::GameParameters().CoinsEarnedWithRV.Value(), kCoinSprite);
}

void CoinsRVPopup::Show() {
    GetUIView()->Show();
}

void CoinsRVPopup::AddCoins() {
    Reward(Shortcuts::MainCurrency(), Shortcuts::GameParameters().CoinsEarnedWithRV.Value(), "main_currency",
           "getCoinsRVPopup");
    GetUIView()->Hide();
}

void GemsWidgetButton::Describe(Fields& fields) {
    fields.Operation("OpenGemsRVPopup", this, &GemsWidgetButton::OpenGemsRVPopup);
}

void GemsWidgetButton::OpenGemsRVPopup() {
    Shortcuts::Get<GemsRVPopup>()->Show();
}
