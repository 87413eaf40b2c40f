#include "screens/popups/dynamic_popup_manager.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "economy/offers/adaptive_iap_manager.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/assets/fields.h"
#include "screens/end_of_level/end_level_coin_multiplier_gauge.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(DynamicPopupManager);

namespace {

constexpr float kGaugeDelay = 0.5f; ///< Real seconds.

} // namespace

void DynamicPopupManager::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnExitState(EGameState::VICTORY, {this, &DynamicPopupManager::OnExitVictory});
    states.RegisterOnExitState(EGameState::LOBBY, {this, &DynamicPopupManager::OnExitLobby});
}

void DynamicPopupManager::OnExitVictory(EGameState newState, EGameState /*oldState*/) {
    m_isGaugeOwed = newState == EGameState::LOBBY;
}

void DynamicPopupManager::CheckDynamicPopupAvailable() {
    ZombieHuntManager& hunt = *Shortcuts::Get<ZombieHuntManager>();
    if (hunt.CheckForAnnounceConditions())
        hunt.ShowHuntAnnounceScreenWithDelay();

    if (hunt.CheckForConditions())
        hunt.ShowHuntStartScreenWithDelay();
    else if (const auto videos = Shortcuts::Get<AdaptiveRVManager>(); videos->CheckForAdaptiveRv())
        videos->ShowRvPopupWithDelay();
    else if (const auto offers = Shortcuts::Get<AdaptiveIAPManager>(); offers->CheckForAdaptiveIAP())
        offers->ShowIAPPopupWithDelay();
    else
        ShowEndOfLevelScreen();
}

void DynamicPopupManager::ShowEndOfLevelScreen() {
    const auto gauge =
        UIViewManager::GetView("RVCoins")->GetComponentInChildren<EndLevelCoinMultiplierGauge>(Inactive::Include);
    if (m_isGaugeOwed && gauge->IsDue())
        LobbyFloor::Ask(
            LobbyFloor::Turn::CoinGauge, this, [this] { return m_isGaugeOwed; },
            [this, gauge] {
                m_isGaugeOwed = false;
                gauge->TryShow();
            });
}

Routine DynamicPopupManager::ShowEndOfLevelScreenWithDelay() {
    {
        const ScopedInputBlock noTouches;
        co_await RealSeconds(kGaugeDelay);
    }
    ShowEndOfLevelScreen();
}
