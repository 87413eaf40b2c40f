/*
 * Handles a defeat: the player either revives into the running level or returns to the lobby.
 * GoToLobby may take a life and show an interstitial first, in which case the ad's callback
 * completes the return. Both ways meet in ReturnToLobby, which ends the win streak and changes the
 * state. Reviving skips all of that, so the streak survives it.
 */
#include "screens/end_of_level/game_over_screen.h"

#include "combat/player/player_controller.h"
#include "core/input/virtual_joystick.h"
#include "core/levels/q_level_manager.h"
#include "core/parameters/game_parameter_list.h"
#include "core/save/game_save_data.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "economy/energy/life_manager.h"
#include "economy/products/product_holdings.h"
#include "engine/assets/fields.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "screens/win_streak/win_streak_ui.h"
#include "services/ads/ad_manager.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(GameOverScreen);

void GameOverScreen::Revive() {
    // What is left of the jingle would play over the fight.
    Audio::StopAll("Defeat");
    Shortcuts::Get<PlayerController>()->Revive();
    Shortcuts::GameStateManager().SetState(EGameState::INGAME);
}

void GameOverScreen::GoToLobby() {
    using Result = AdManager::EInterstitialAdResult;
    // A second tap while the ad is pending would take another life and request another ad.
    if (m_awaitsInterstitial)
        return;
    // A life is taken only when both switches are on and the player holds no product that removes
    // ads. It comes before the choice of ad, so the cost is the same with or without one.
    if (m_payToPlay && m_enableLifeSystem && !Shortcuts::Get<ProductHoldings>()->HoldsNoAds())
        LifeManager::ConsumeLife(1);

    const GameParameterList& parameters = Shortcuts::GameParameters();
    const auto ads = Shortcuts::Get<AdManager>();
    // The index counts from zero, so index 4 is level 5, and the minimums below are compared with
    // that number.
    const int levelNumber = Shortcuts::LevelManager().CurrentLevelIndex() + 1;
    // With these ads turned off the result counts as failed, which matches neither branch below
    // and leads straight to the lobby.
    const Result available =
        parameters.EnableInterstitialOnLevelGameOver.Value() ? ads->GetInterstitialState(false, true) : Result::FAILED;

    if (available == Result::DASKO_SUCCESS && levelNumber >= parameters.FirstISMinimumLevel.Value()) {
        Shortcuts::Get<VirtualJoystick>()->ReleaseJoystick();
        // Set before the ad is requested, so that it is already in place if the callback comes at
        // once.
        m_awaitsInterstitial = true;
        ads->ShowInterstitial(Delegate<Result>(this, &GameOverScreen::InterstitialResultCallback), false, false);
        // The callback takes over from here; going on would enter the lobby under the ad.
        return;
    }
    ReturnToLobby();
    // An audio interstitial plays over the lobby.
    if (available == Result::ODEEO_SUCCESS && parameters.AudioISEnabled.Value() &&
        levelNumber > parameters.AudioISMinimumLevel.Value())
        ads->ShowInterstitial(nullptr, false, true);
}

// The result is not looked at, so the player reaches the lobby even when the ad fails.
void GameOverScreen::InterstitialResultCallback() {
    // Cleared so that the button works again after the next defeat.
    m_awaitsInterstitial = false;
    ReturnToLobby();
}

void GameOverScreen::ReturnToLobby() {
    if (Shortcuts::GameParameters().WinStreakEnabled.Value()) {
        GameSaveData& save = Shortcuts::SaveData();
        save.StreakCount = 0;
        // The refresh time is stamped together with the count, even if the streak was already 0.
        save.LastStreakRefreshTime = DateTime::Now();
        Log::Info("STREAK RESET. STREAK COUNT: {}", save.StreakCount);
    }
    Shortcuts::GameStateManager().SetState(EGameState::LOBBY);
}

void GameOverScreen::Describe(Fields& fields) {
    fields.Required("m_revivePanel", m_revivePanel);
    fields.Required("m_cantRevivePanel", m_cantRevivePanel);
    fields.Optional("m_streakContainer", m_streakContainer);
    fields.Required("m_streakText", m_streakText);
    fields.Optional("m_payToPlay", m_payToPlay);
    fields.Optional("m_enableLifeSystem", m_enableLifeSystem);
    fields.Operation("Revive", this, &GameOverScreen::Revive);
    fields.Operation("GoToLobby", this, &GameOverScreen::GoToLobby);
}

void GameOverScreen::OnShow() {
    const bool canRevive = Shortcuts::Get<LevelLogic>()->CanRevive();
    // Exactly one of the two panels is on, depending on whether the level still allows a revival.
    m_revivePanel->SetActive(canRevive);
    m_cantRevivePanel->SetActive(!canRevive);
    ShowStreak(canRevive);
}

void GameOverScreen::ShowStreak(bool canRevive) const {
    const GameParameterList& parameters = Shortcuts::GameParameters();
    // A streak is at stake only if it holds at least one win and the level index has reached the
    // first streak level, that level included.
    const bool atStake = parameters.WinStreakEnabled.Value() && Shortcuts::SaveData().StreakCount > 0 &&
                         Shortcuts::LevelManager().CurrentLevelIndex() >= parameters.WinStreakFirstLevel.Value();
    // The text needs a revival that could still save the streak, while the container below is
    // shown for a streak at stake either way.
    m_streakText->SetActive(atStake && canRevive);
    // The container is optional, so a screen without one stops here.
    if (!m_streakContainer)
        return;
    // It is filled before it is activated, and not at all when it stays hidden.
    if (atStake)
        m_streakContainer->Setup();
    m_streakContainer->Owner().SetActive(atStake);
}
