#include "screens/common/coin_screen.h"

#include "engine/assets/fields.h"
#include "engine/canvas/button.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(CoinScreen);

void CoinScreen::DisableCoinInteraction(bool disable) {
    m_gemsInputButton->SetEnabled(!disable);
    m_gemsInputIcon->SetActive(!disable);
}

void CoinScreen::Describe(Fields& fields) {
    fields.Required("m_weaponTokensWidget", m_weaponTokensWidget);
    fields.Required("m_gemsInputButton", m_gemsInputButton);
    fields.Required("m_gemsInputIcon", m_gemsInputIcon);
}

void CoinScreen::OnCreate() {
    UIViewManager::DisableCoinPanelInteraction.Add(this, &CoinScreen::DisableCoinInteraction);
}
