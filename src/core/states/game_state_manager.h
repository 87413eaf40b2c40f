#pragma once

#include "core/events/blocker_action.h"
#include "core/events/ordered_action.h"
#include "core/on_gui_handler.h"
#include "core/states/game_state.h"
#include "engine/scene/component.h"

#include <array>
#include <optional>

inline namespace QuillLib {

struct GameStateDefinition;
struct UIViewNameDelay;

/// These all take the new state, then the old one.
using GameStateAction = OrderedAction<EGameState, EGameState>;
using GameStateChain = BlockerAction<EGameState, EGameState>;
using IGameStateStep = IBlockerActionStep<EGameState, EGameState>;

/// Owns the state that the whole game is in. A transition runs the old state's exit steps, views and callbacks, then
/// the new state's enter steps (save, interstitial, screen transition), views and callbacks.
///
///     Shortcuts::GameStateManager().RegisterOnEnterState(EGameState::LOBBY, {this, &Hud::OnEnterLobby});
class GameStateManager : public Component, public IOnGUIHandler {
public:
    using Del = GameStateAction::Del;

    static void RunOnStart();

    /// Raised on every entry, before the state's own enter callbacks.
    GameStateAction OnStateChanged;

    /// Still the old state until every enter callback has returned.
    EGameState State() const { return m_state; }
    /// From the call of `SetState` until the last enter callback has returned, however long a step holds it.
    bool IsChanging() const;
    /// Whether that state is on its way.
    bool IsPending(EGameState state);
    const GameStateDefinition& StateDefinition() const;
    /// Refuses the current state and one that is on its way in. Completes inside the call unless a step blocks.
    void SetState(EGameState newState);

    void RegisterOnEnterState(EGameState state, Del callback, int priority = 0);
    void UnregisterOnEnterState(EGameState state, const Del& callback);
    void RegisterOnExitState(EGameState state, Del callback, int priority = 0);
    void UnregisterOnExitState(EGameState state, const Del& callback);
    void RegisterOnAboutToEnterStateStep(EGameState state, const Ref<IGameStateStep>& step, int priority = 0);
    void RegisterOnAboutToExitStateStep(EGameState state, const Ref<IGameStateStep>& step, int priority = 0);

    /// Real seconds; for a state that has been left, how long its last visit took.
    float GetTimeSinceStateEnter(EGameState state) const;

    /// The state's timer, as a debug overlay.
    bool ShouldShow() override;
    void OnGUINoAlloc() override;

private:
    struct PerState {
        GameStateChain aboutToEnter;
        GameStateAction onEnter;
        GameStateChain aboutToExit;
        GameStateAction onExit;
        std::optional<EGameState> leavingFor; ///< While `aboutToExit` runs or is held.
        bool entering = false;
        float timeSinceEnter = 0;
    };

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

    PerState& Of(EGameState state) { return m_states.at(static_cast<std::size_t>(state)); }
    void AddBuiltInStep(EGameState state, std::unique_ptr<IGameStateStep> step, int priority);
    void OnAllExitStepPassed(EGameState newState, EGameState oldState);
    void InternalOnStateChanged(EGameState newState, EGameState oldState);
    void HandleUIViews(EGameState newState, EGameState oldState, bool isExit);
    void ChangeViews(const std::vector<UIViewNameDelay>& views, bool show);

    EGameState m_state = EGameState::LOADING;
    std::array<PerState, kGameStateCount> m_states;
    std::vector<std::unique_ptr<IGameStateStep>> m_builtInSteps;
};

} // namespace QuillLib
