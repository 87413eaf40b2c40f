#include "screens/drone/buy_drone_module_screen.h"

#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/drone/buy_drone_module_seller_button.h"
#include "screens/drone/drone_module_merchant_trigger.h"
#include "screens/upgrades/upgrade_button.h"
#include "ui_framework/localisation/countdown.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"

REGISTER_COMPONENT(BuyDroneModuleScreen);

void BuyDroneModuleScreen::Describe(Fields& fields) {
    fields.Required("m_offers", m_offers);
    fields.Required("m_timerText", m_timerText);
    fields.Required("m_buyDroneModuleSellerButtons", m_buyDroneModuleSellerButtons);
}

void BuyDroneModuleScreen::OnCreate() {
    m_view = GetComponent<UIView>();
    m_view->OnShow.Add(this, &BuyDroneModuleScreen::OnShow);
    m_view->OnHidden.Add(this, &BuyDroneModuleScreen::OnHidden);
}

void BuyDroneModuleScreen::Setup(const Ref<::DroneModuleMerchantTrigger>& droneModuleMerchantTrigger) {
    m_droneModuleMerchantTrigger = droneModuleMerchantTrigger;
}

// A button without an offer is switched off and hears nothing of the view, so the screen does these two for all.
void BuyDroneModuleScreen::OnShow() {
    UpgradeButton::SetBottomControlsVisible(false);
    RefreshButtons();
}

void BuyDroneModuleScreen::OnHidden() {
    UpgradeButton::SetBottomControlsVisible(true);
}

void BuyDroneModuleScreen::RefreshButtons() {
    m_offers->SetActive(!Shortcuts::SaveData().LastDroneModuleSellableInfos.empty());
    for (const Ref<BuyDroneModuleSellerButton>& button : m_buyDroneModuleSellerButtons)
        button->Refresh();
}

void BuyDroneModuleScreen::FinishCounting() {
    for (const Ref<BuyDroneModuleSellerButton>& button : m_buyDroneModuleSellerButtons)
        button->FinishCounting();
}

void BuyDroneModuleScreen::OnUpdate() {
    if (!m_view->IsVisible())
        return;
    if (Shortcuts::SaveData().LastDroneModuleSellableInfos.empty())
        return m_timerText->SetKey("ui_more_drone_modules_coming_soon");
    ShowCountdown(*m_timerText, ::DroneModuleMerchantTrigger::TimeUntilRefresh(),
                  "ui_time_until_drone_module_seller_reset");
}
