/*
 * Moves the game from one state to the next in two halves, each gated by a chain of steps that can
 * hold it. `SetState` starts the old state's exit chain; its end changes views, runs the exit
 * callbacks and starts the new state's enter chain, whose end changes views again, runs the enter
 * callbacks and replaces the state. Chains, callbacks and timers sit in one array indexed by
 * state. `OnCreate` has to wire the chains before `OnStart` asks for the first transition.
 */
#include "core/states/game_state_manager.h"

#include "core/holder.h"
#include "core/shortcuts.h"
#include "core/states/game_state_settings.h"
#include "core/states/game_state_steps.h"
#include "core/time/behaviour_ext.h"
#include "debug/gui/better_gui.h"
#include "debug/gui/on_gui_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "ui_framework/views/ui_view_manager.h"

REGISTER_COMPONENT(GameStateManager, -9997);

namespace {

// Below any step of the game's, so that the screen is covered last.
constexpr int kInterstitialPriority = -9999;
// One lower than the interstitial, so that the save and the ad come before the screen is covered,
// although this step is registered first.
constexpr int kScreenTransitionPriority = -10000;

const GameStateSettings& Settings() {
    return *QuillLibCoreShortcuts::Get<GameStateSettings>();
}

} // namespace

void GameStateManager::RunOnStart() {
    CreateHolder<GameStateManager>("GameStateManager");
}

void GameStateManager::OnCreate() {
    QuillLibCoreShortcuts::InitSingleton(this);
    for (PerState& state : m_states) {
        // The end of an enter chain commits the new state, while the end of an exit chain only
        // opens the enter chain.
        state.aboutToEnter.OnAllStepsFinished = std::bind_front(&GameStateManager::InternalOnStateChanged, this);
        state.aboutToExit.OnAllStepsFinished = std::bind_front(&GameStateManager::OnAllExitStepPassed, this);
    }
    // The steps are registered by target state alone and test the source state when they run. A
    // definition with two target states adds four steps.
    for (const GameStateTransitionDefinition& transition : Settings().StateTransition) {
        for (const EGameState state : transition.ToStates) {
            AddBuiltInStep(state, std::make_unique<GameStateScreenTransitionBlockerStep>(transition),
                           kScreenTransitionPriority);
            AddBuiltInStep(state, std::make_unique<GameStateInterstitialBlockerStep>(transition),
                           kInterstitialPriority);
        }
    }
}

void GameStateManager::AddBuiltInStep(EGameState state, std::unique_ptr<IGameStateStep> step, int priority) {
    // The pointer has to be read before the move below, which leaves `step` empty.
    // `m_builtInSteps` is the owner.
    RegisterOnAboutToEnterStateStep(state, step.get(), priority);
    m_builtInSteps.push_back(std::move(step));
}

void GameStateManager::OnStart() {
    if (const Ref<OnGUIManager> overlays = QuillLibCoreShortcuts::Get<OnGUIManager>())
        overlays->RegisterHandler(this);
    // `m_state` starts as LOADING, so this is a full transition and not a refused repeat.
    SetState(EGameState::LOBBY);
}

void GameStateManager::OnUpdate() {
    // While a step holds a transition, the time still counts towards the old state, because
    // `m_state` is replaced last.
    Of(m_state).timeSinceEnter += Time::UnscaledDelta();
}

bool GameStateManager::ShouldShow() {
    return StateDefinition().DisplayStateTimer;
}

void GameStateManager::OnGUINoAlloc() {
    BetterGUI::BeginBetter(0, 0);
    BetterGUI::ShadowLabel({50, 0}, fmt::format("Timer: {:.2f}s", GetTimeSinceStateEnter(m_state)));
    BetterGUI::EndBetter();
}

const GameStateDefinition& GameStateManager::StateDefinition() const {
    return Settings().StateDefinitions[static_cast<std::size_t>(m_state)];
}

bool GameStateManager::IsPending(EGameState state) {
    // `entering` covers only the second half of a transition. During the first half the target is
    // known only from the `leavingFor` of the state being left.
    return Of(state).entering ||
           std::ranges::any_of(m_states, [state](const PerState& other) { return other.leavingFor == state; });
}

bool GameStateManager::IsChanging() const {
    return std::ranges::any_of(m_states, [](const PerState& state) { return state.entering || state.leavingFor; });
}

void GameStateManager::SetState(EGameState newState) {
    // Without the pending check, a repeated request during a held step would start the exit chain
    // again.
    if (newState == m_state || IsPending(newState))
        return Log::Error("Trying to enter state {} but we're already in that state!", EnumName(newState));
    // Has to be set before `Invoke`: if no step blocks, the chain finishes inside that call, and
    // `OnAllExitStepPassed` clears the mark there.
    Of(m_state).leavingFor = newState;
    Of(m_state).aboutToExit.Invoke(newState, m_state);
}

void GameStateManager::OnAllExitStepPassed(EGameState newState, EGameState oldState) {
    // The mark passes from the old state to the new one before views or callbacks run, so that
    // they find the transition still pending.
    Of(oldState).leavingFor.reset();
    Of(newState).entering = true;
    HandleUIViews(newState, oldState, true);
    Of(m_state).onExit.Invoke(newState, m_state);
    Of(newState).aboutToEnter.Invoke(newState, m_state);
}

void GameStateManager::InternalOnStateChanged(EGameState newState, EGameState oldState) {
    // Reset ahead of the callbacks, which would otherwise read the length of the previous visit.
    Of(newState).timeSinceEnter = 0;
    HandleUIViews(newState, oldState, false);
    OnStateChanged.Invoke(newState, m_state);
    Of(newState).onEnter.Invoke(newState, m_state);
    // Cleared after the callbacks, so a callback that asks for this same state again is refused.
    Of(newState).entering = false;
    // Comes last because the calls above pass `m_state` as the old state.
    m_state = newState;
}

void GameStateManager::HandleUIViews(EGameState newState, EGameState oldState, bool isExit) {
    for (const GameStateTransitionDefinition& transition : Settings().StateTransition) {
        if (transition.IsCompatibleWithStates(newState, oldState)) {
            ChangeViews(isExit ? transition.OnExitFromStatesViewToShow : transition.OnEnterToStatesViewToShow, true);
            ChangeViews(isExit ? transition.OnExitFromStatesViewToHide : transition.OnEnterToStatesViewToHide, false);
            return;
        }
    }
}

void GameStateManager::ChangeViews(const std::vector<UIViewNameDelay>& views, bool show) {
    // Named views come with the game scene.
    if (!Singleton<UIViewManager>::Exists())
        return;
    for (const UIViewNameDelay& view : views) {
        // Captures the view by value, so that a delayed call does not depend on the loop's
        // reference.
        const auto change = [view, show] {
            UIViewManager::ChangeViewVisibility(view.ViewName, show, view.InstantAction);
        };
        // A delay of 1.5 leaves the change to a timer that the transition does not wait for. With
        // 0 or less, the view is changed before this function goes on.
        if (view.Delay > 0)
            BehaviourExt::InvokeAfterRealtime(this, view.Delay, change);
        else
            Log::Guard(view.ViewName, change);
    }
}

void GameStateManager::RegisterOnEnterState(EGameState state, Del callback, int priority) {
    Of(state).onEnter.Add(std::move(callback), priority);
}

void GameStateManager::UnregisterOnEnterState(EGameState state, const Del& callback) {
    Of(state).onEnter.Remove(callback);
}

void GameStateManager::RegisterOnExitState(EGameState state, Del callback, int priority) {
    Of(state).onExit.Add(std::move(callback), priority);
}

void GameStateManager::UnregisterOnExitState(EGameState state, const Del& callback) {
    Of(state).onExit.Remove(callback);
}

void GameStateManager::RegisterOnAboutToEnterStateStep(EGameState state, const Ref<IGameStateStep>& step,
                                                       int priority) {
    Of(state).aboutToEnter.RegisterStep(step, priority);
}

void GameStateManager::RegisterOnAboutToExitStateStep(EGameState state, const Ref<IGameStateStep>& step, int priority) {
    Of(state).aboutToExit.RegisterStep(step, priority);
}

float GameStateManager::GetTimeSinceStateEnter(EGameState state) const {
    // Looks the entry up directly because `Of` is not const; `at` still checks the range.
    return m_states.at(static_cast<std::size_t>(state)).timeSinceEnter;
}
