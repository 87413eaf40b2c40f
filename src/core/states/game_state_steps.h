#pragma once

#include "core/states/game_state_manager.h"

inline namespace QuillLib {

struct GameStateTransitionDefinition;

/// Saves the game and holds the transition for an interstitial ad, as far as its definition asks for them.
class GameStateInterstitialBlockerStep : public Referable, public IGameStateStep {
public:
    explicit GameStateInterstitialBlockerStep(const GameStateTransitionDefinition& definition)
        : m_stateTransitionDefinition(definition) {}

    EBlockerActionStepResult OnBlockerState(GameStateChain& chain, EGameState newState, EGameState oldState) override;

private:
    const GameStateTransitionDefinition& m_stateTransitionDefinition;
};

/// Holds the transition until the screen is covered and about to be uncovered, so that the views change unseen.
class GameStateScreenTransitionBlockerStep : public Referable, public IGameStateStep {
public:
    explicit GameStateScreenTransitionBlockerStep(const GameStateTransitionDefinition& definition)
        : m_stateTransitionDefinition(definition) {}

    EBlockerActionStepResult OnBlockerState(GameStateChain& chain, EGameState newState, EGameState oldState) override;

private:
    const GameStateTransitionDefinition& m_stateTransitionDefinition;
};

} // namespace QuillLib
