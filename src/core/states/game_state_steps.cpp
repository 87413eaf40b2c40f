/*
 * Decides for one transition definition whether entering a state has to wait. Each step tests the
 * pair of states first, since it is called for other ways into the same target too. PASS lets the
 * chain go on at once, while BLOCK holds it until a callback calls `NextStep`.
 */
#include "core/states/game_state_steps.h"

#include "core/save/save_manager.h"
#include "core/shortcuts.h"
#include "core/states/game_state_settings.h"
#include "services/ads/ad_manager.h"
#include "ui_framework/transitions/screen_transition_handler.h"

using enum EBlockerActionStepResult;

EBlockerActionStepResult GameStateInterstitialBlockerStep::OnBlockerState(GameStateChain& chain, EGameState newState,
                                                                          EGameState oldState) {
    if (!m_stateTransitionDefinition.IsCompatibleWithStates(newState, oldState))
        return PASS;
    // Comes before the ad check, so that the save also happens when no ad is wanted or no ad
    // manager exists.
    if (m_stateTransitionDefinition.SaveGameData)
        SaveManager::Instance().SaveGame();
    const Ref<AdManager> ads = QuillLibCoreShortcuts::Get<AdManager>();
    if (!m_stateTransitionDefinition.DisplayInterstitial || !ads)
        return PASS;
    // The result is ignored: however the ad ended, the callback moves the chain on.
    ads->ShowInterstitial([blocker = Ref(&chain)](AdManager::EInterstitialAdResult) { blocker->NextStep(); });
    return BLOCK;
}

EBlockerActionStepResult
GameStateScreenTransitionBlockerStep::OnBlockerState(GameStateChain& chain, EGameState newState, EGameState oldState) {
    const GameStateTransitionDefinition& transition = m_stateTransitionDefinition;
    const Ref<ScreenTransitionHandler> handler = QuillLibCoreShortcuts::Get<ScreenTransitionHandler>();
    if (!transition.IsCompatibleWithStates(newState, oldState) || !transition.UseScreenTransition || !handler)
        return PASS;
    // A copy, because the callback set below belongs to this one transition and must not end up in
    // the shared settings.
    auto look =
        transition.ScreenTransitionDefinition ? *transition.ScreenTransitionDefinition : ScreenTransitionDefinition();
    look.DisappearAction = [blocker = Ref(&chain)] { blocker->NextStep(); };
    // A refused transition never calls back, so the state has to change in plain sight.
    return handler->Show(look) ? BLOCK : PASS;
}
