/*
 * Offers extra coins in the lobby after a level has ended. Entering the lobby queues a request
 * with LobbyFloor, which opens the offer through Offer; OnShow then works out the amount and
 * ClaimReward adds it to the wallet. The offer ends with the claim, with its timer or with the
 * player leaving the lobby.
 */
#include "screens/end_of_level/end_level_coin_multiplier.h"

#include "core/items/inventory.h"
#include "core/parameters/game_parameter_list.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/states/lobby_floor.h"
#include "engine/assets/fields.h"
#include "ui_framework/localisation/translate_tmp.h"
#include "ui_framework/views/ui_view.h"
#include "world/game_logic.h"
#include "world/level/level_logic.h"

REGISTER_COMPONENT(EndLevelCoinMultiplier);

namespace {

/// Ahead of the level flow, while the level's earnings and mode can still be read.
constexpr int kEnterLobbyPriority = 100;

} // namespace

void EndLevelCoinMultiplier::ClaimReward() {
    Shortcuts::Get<GameLogic>()->EnableGlobalCoinMagnetThisLevel();
    Shortcuts::Inventory().AddMoney(Shortcuts::MainCurrency(), CoinReward());
    GetUIView()->Hide(true);
}

void EndLevelCoinMultiplier::Describe(Fields& fields) {
    TimedCoinOffer::Describe(fields);
    fields.Required("m_getXText", m_getXText);
    fields.Operation("ClaimReward", this, &EndLevelCoinMultiplier::ClaimReward);
}

void EndLevelCoinMultiplier::OnStart() {
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &EndLevelCoinMultiplier::OnEnterLobby}, kEnterLobbyPriority);
    states.RegisterOnExitState(EGameState::LOBBY, {this, &EndLevelCoinMultiplier::OnExitLobby});
    m_getXText->SetTextFast("ui_get_x", Shortcuts::GameParameters().EndLevelCoinMultiplier.Value());
    // The object waits switched off until Offer activates it. The state callbacks are registered
    // before that, as they are what brings it back.
    Owner().SetActive(false);
}

void EndLevelCoinMultiplier::OnShow() {
    // Worked out on each showing, since the coins earned differ from level to level.
    SetCoinReward(ExtraCoins(Shortcuts::GameParameters().EndLevelCoinMultiplier.Value()));
}

void EndLevelCoinMultiplier::VisibleUpdate() {
    ShowTimeLeft();
    // With this parameter on, the timer is never reduced, so the ring stays full and the offer
    // stays until it is claimed or the lobby is left.
    if (!Shortcuts::GameParameters().CoinsMultiplierInEOL.Value())
        CountDown();
}

void EndLevelCoinMultiplier::OnEnterLobby(EGameState /*newState*/, EGameState oldState) {
    // The queued request reads this flag when asked whether it still stands. OnExitLobby clears
    // it, so a request left waiting does not count after the player has gone.
    m_isOwed = true;
    // Only a level that was won or lost leads to an offer; other ways into the lobby do not. A
    // level without coins is left out by the last condition below, as its extra would be 0.
    const bool afterLevel = oldState == EGameState::VICTORY || oldState == EGameState::GAMEOVER;
    if (afterLevel && !Shortcuts::GameParameters().EnableCoinMultiplierGauge.Value() &&
        !Shortcuts::Get<LevelLogic>()->IsInAlternateMode() && IsPastFirstLevels() &&
        ExtraCoins(Shortcuts::GameParameters().EndLevelCoinMultiplier.Value()) > 0)
        LobbyFloor::Ask(LobbyFloor::Turn::CoinOffer, this, [this] { return m_isOwed; }, [this] { Offer(); });
}

void EndLevelCoinMultiplier::OnExitLobby() {
    m_isOwed = false;
    if (Owner().IsActive())
        GetUIView()->Hide();
}
