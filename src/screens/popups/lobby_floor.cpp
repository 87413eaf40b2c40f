/*
 * Lets the lobby's screens come up one after another. Callers leave a request for a turn, and on
 * an update that finds the floor free, `Next` picks the first one that may open and is due. `Give`
 * then runs it as a routine: a pause, a second check, the opening and a short guard. Screens hold
 * tokens as covers or panels, and no turn starts while one is held. What may open also depends on
 * how the lobby was entered and whether a screen has already come up during this visit.
 */
#include "screens/popups/lobby_floor.h"

#include "combat/player/player_controller.h"
#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "ui_framework/widgets/input_blocker.h"
#include "world/modes/away_mode.h"

REGISTER_COMPONENT(LobbyFloor);
REGISTER_COMPONENT(LobbyControls);

using enum LobbyFloor::Turn;

namespace {

// Real seconds, so that a pause of the game cannot hold a blocked screen.
constexpr float kPauseBeforeScreen = 2;
constexpr float kPauseBeforeGuide = 0.5f;
/// The finger was on its way to something else.
constexpr float kGuardSeconds = 0.4f;

float PauseBefore(LobbyFloor::Turn turn) {
    switch (turn) {
    case HuntAnnouncement:
    case HuntStart:
    case VideoEvent:
    case Offer:
    case HuntEnd:
        return kPauseBeforeScreen;
    case InventoryGuide:
    case MissionGuide:
        return kPauseBeforeGuide;
    case Popup:
    case PiggyBank:
    case CoinGauge:
    case CoinOffer:
        return 0;
    }
    return 0;
}

/// These come only after a victory; the others suit any lobby.
bool FollowsVictory(LobbyFloor::Turn turn) {
    // This rests on the order of `Turn`: a value added before `HuntEnd` will wait for a victory
    // too.
    return turn < HuntEnd || turn == CoinGauge;
}

/// Their screens bring the gauge back when they are refused.
bool StandsForGauge(LobbyFloor::Turn turn) {
    return turn == HuntStart || turn == VideoEvent || turn == Offer;
}

} // namespace

void LobbyFloor::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &LobbyFloor::OnEnterLobby});
    states.RegisterOnExitState(EGameState::LOBBY, {this, &LobbyFloor::OnExitLobby});
}

void LobbyFloor::Ask(Turn turn, const Ref<Referable>& owner, std::function<bool()> isDue, std::function<void()> open) {
    // There is one request per turn, so asking again replaces the earlier one. Without a floor the
    // request is dropped.
    if (const auto floor = Shortcuts::Get<LobbyFloor>())
        floor->m_requests.insert_or_assign(turn, Request{owner, std::move(isDue), std::move(open)});
}

void LobbyFloor::Take(const Ref<Referable>& holder, Claim claim) {
    // A holder gets at most one token per stack, so a repeated claim still needs only one
    // `Release`.
    if (const auto floor = Shortcuts::Get<LobbyFloor>())
        if (TokenStack& stack = claim == Claim::Cover ? floor->m_covers : floor->m_panels; !stack.IsHeldBy(holder))
            stack.AddToken(holder);
}

void LobbyFloor::Release(const Ref<Referable>& holder) {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    // The holder need not say which claim it made, as both stacks are searched. Without a floor
    // both entries are null and nothing happens.
    for (TokenStack* stack : {floor ? &floor->m_covers : nullptr, floor ? &floor->m_panels : nullptr})
        if (stack && stack->IsHeldBy(holder))
            stack->RemoveToken(holder);
}

bool LobbyFloor::IsOpen() {
    const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>();
    return states && states->State() == EGameState::LOBBY && !states->IsChanging();
}

bool LobbyFloor::IsCovered() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    return floor && IsOpen() && floor->m_covers.HasToken();
}

bool LobbyFloor::HasPanel() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    return floor && floor->m_panels.HasToken();
}

bool LobbyFloor::IsTaken() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    // A turn that is due or being prepared counts too, so the gap between two screens does not
    // look free.
    return floor && IsOpen() && (floor->m_covers.HasToken() || floor->m_opening || floor->Next());
}

void LobbyFloor::OnEnterLobby(EGameState /*newState*/, EGameState oldState) {
    m_isAfterVictory = oldState == EGameState::VICTORY;
}

void LobbyFloor::OnExitLobby() {
    // A turn stopped during its pause has not yet taken its request, which stays for a later
    // visit.
    m_opening.Stop();
    m_hasSpoken = false;
}

void LobbyFloor::OnUpdate() {
    if (m_opening || !IsFree())
        return;
    if (const std::optional<Turn> turn = Next())
        m_opening = StartRoutine(Give(*turn));
}

bool LobbyFloor::IsFree() const {
    return IsOpen() && !m_covers.HasToken() && !m_panels.HasToken() && !Shortcuts::Get<PauseManager>()->IsPaused() &&
           !Shortcuts::Get<PlayerController>()->IsTravelling() && !AwayMode::IsUnderWay();
}

bool LobbyFloor::MayOpen(Turn turn) const {
    // After a screen has come up, only `CoinGauge` and the turns behind it pass the first test.
    // `CoinGauge` itself still needs the victory.
    return (!m_hasSpoken || turn >= CoinGauge) && (m_isAfterVictory || !FollowsVictory(turn));
}

std::optional<LobbyFloor::Turn> LobbyFloor::Next() const {
    const auto next = std::ranges::find_if(m_requests, [this](const auto& entry) {
        const auto& [turn, request] = entry;
        // The owner is tested first, so a callback that captures it does not run once it is gone.
        // `isDue` may run many times before its turn opens, so it should only look.
        return MayOpen(turn) && request.owner && request.isDue();
    });
    return next != m_requests.end() ? std::optional(next->first) : std::nullopt;
}

Routine LobbyFloor::Give(Turn turn) {
    if (const float pause = PauseBefore(turn); pause > 0) {
        // The block covers the pause alone and ends before the screen opens.
        const ScopedInputBlock noTouches;
        for (const float end = Time::UnscaledNow() + pause; Time::UnscaledNow() < end;) {
            co_await NextFrame();
            // Something that the player had tapped just before has come up. The turn waits for that to go.
            if (!IsFree())
                co_return;
        }
    }
    // During the pause the request may have been replaced, or its owner or reason may have gone,
    // so it is looked up and tested again.
    const auto found = m_requests.find(turn);
    if (found == m_requests.end() || !found->second.owner || !found->second.isDue())
        co_return;
    // Taken out before `open` runs, so that `open` can ask for the same turn again without losing
    // the new request.
    const Request request = std::move(found->second);
    m_requests.erase(found);
    // A waiting gauge request would otherwise bring the gauge up a second time.
    if (StandsForGauge(turn))
        m_requests.erase(CoinGauge);
    request.open();
    // A screen must take its cover within `open`. Without one, nothing counts as shown and the
    // next turn may follow.
    if (!m_covers.HasToken())
        co_return;
    m_hasSpoken = true;
    // A guide points at a button that was there all along.
    if (turn == InventoryGuide || turn == MissionGuide)
        co_return;
    const ScopedInputBlock noHastyTouches;
    co_await RealSeconds(kGuardSeconds);
}

void LobbyControls::Affect(CanvasState& state) const {
    // This can only take interaction away; what something else has disabled stays disabled.
    state.interactable &= LobbyFloor::IsOpen();
}
