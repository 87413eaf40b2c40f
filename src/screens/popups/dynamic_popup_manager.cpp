#include "screens/popups/dynamic_popup_manager.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/offers/adaptive_iap_manager.h"
#include "economy/offers/adaptive_rv_manager.h"
#include "economy/zombie_hunt/zombie_hunt_manager.h"
#include "engine/assets/fields.h"
#include "screens/end_of_level/end_level_coin_multiplier_gauge.h"
#include "screens/popups/popup_manager.h"
#include "ui_framework/views/ui_view.h"
#include "ui_framework/views/ui_view_manager.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(DynamicPopupManager);

namespace {

constexpr float kGaugeDelay = 0.5f; ///< Scaled seconds.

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
    // The announcement opens beside whatever follows.
    if (hunt.CheckForAnnounceConditions())
        Open(hunt.ShowHuntAnnounceScreenWithDelay());

    if (hunt.CheckForConditions())
        Open(hunt.ShowHuntStartScreenWithDelay());
    else if (const auto videos = Shortcuts::Get<AdaptiveRVManager>(); videos->CheckForAdaptiveRv())
        Open(videos->ShowRvPopupWithDelay());
    else if (const auto offers = Shortcuts::Get<AdaptiveIAPManager>(); offers->CheckForAdaptiveIAP())
        Open(offers->ShowIAPPopupWithDelay());
    else
        ShowEndOfLevelScreen();
}

void DynamicPopupManager::Open(Routine screenAfterDelay) {
    Shortcuts::Get<PopupManager>()->TakeLobby();
    std::erase_if(m_waits, std::not_fn(&RoutineHandle::IsRunning));
    m_waits.push_back(StartRoutine(std::move(screenAfterDelay)));
}

bool DynamicPopupManager::IsWaiting() const {
    return std::ranges::any_of(m_waits, &RoutineHandle::IsRunning);
}

void DynamicPopupManager::ShowEndOfLevelScreen() {
    if (!std::exchange(m_isGaugeOwed, false))
        return;
    UIViewManager::GetView("RVCoins")
        ->GetComponentInChildren<EndLevelCoinMultiplierGauge>(Inactive::Include)
        ->TryShow();
}

Routine DynamicPopupManager::ShowEndOfLevelScreenWithDelay() {
    {
        const ScopedInputBlock noTouches;
        co_await Seconds(kGaugeDelay);
    }
    ShowEndOfLevelScreen();
}
