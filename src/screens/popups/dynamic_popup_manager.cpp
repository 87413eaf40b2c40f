#include "screens/popups/dynamic_popup_manager.h"

#include "core/shortcuts.h"
#include "engine/assets/fields.h"
#include "screens/end_of_level/end_level_coin_multiplier_gauge.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(DynamicPopupManager);

void DynamicPopupManager::OnCreate() {
    Shortcuts::InitSingleton(this);
}

void DynamicPopupManager::CheckDynamicPopupAvailable() {
    // TODO: the zombie hunt's screens and the live-ops offers come first, once they exist.
    ShowEndOfLevelScreen();
}

void DynamicPopupManager::ShowEndOfLevelScreen() {
    UIViewManager::GetView("RVCoins")
        ->GetComponentInChildren<EndLevelCoinMultiplierGauge>(Inactive::Include)
        ->TryShow();
}
