/*
 * Hands out turns in the lobby, so that one self-opening screen at a time is on its way. Requests
 * sit in a map by turn, and claims in a token stack for each kind. When the lobby is free and no
 * routine is running, `OnUpdate` takes the first request that may open and starts `Give`, which
 * waits out the pause, checks again and opens. Leaving the lobby stops the routine and clears the
 * way for the next visit.
 */
#include "core/states/lobby_floor.h"

#include "core/shortcuts.h"
#include "core/states/game_state_manager.h"
#include "core/time/pause_manager.h"
#include "engine/assets/fields.h"
#include "engine/base/time.h"
#include "ui_framework/widgets/input_blocker.h"

REGISTER_COMPONENT(LobbyFloor);

using enum LobbyFloor::Turn;

namespace {

/// The finger was on its way to something else.
constexpr float kGuardSeconds = 0.4f;

/// What opens by itself, and when it may.
struct TurnRule {
    LobbyFloor::Turn turn;
    float pause = 0;      ///< Real seconds without touches before it, which no pause of the game holds up.
    float afterLevel = 0; ///< Real seconds that a lobby has to be old, unless the game has only just started.
    bool waits = false;   ///< For a lobby that brings nothing else. The others come one after another, or not at all.
    bool isGuide = false; ///< Points at a button that was there all along.
};

constexpr TurnRule kRules[] = {
    {.turn = Popup},
    {.turn = HuntAnnouncement, .pause = 2},
    {.turn = Offer, .pause = 2},
    {.turn = HuntEnd, .pause = 2},
    {.turn = PiggyBank, .waits = true},
    {.turn = InventoryGuide, .pause = 0.5f, .waits = true, .isGuide = true},
    {.turn = MissionGuide, .pause = 0.5f, .afterLevel = 4, .waits = true, .isGuide = true},
    {.turn = CoinGauge},
    {.turn = CoinOffer},
};

// `RuleOf` uses the turn's number as an index, so a row out of place would give a turn another's
// rules. Were the row for Offer second, i = 1 would meet turn 2 and the build would stop.
consteval bool HasARowForEachTurn() {
    for (std::size_t i = 0; i < std::size(kRules); ++i) {
        if (static_cast<std::size_t>(kRules[i].turn) != i)
            return false;
    }
    return std::size(kRules) == EnumCount<LobbyFloor::Turn>();
}
static_assert(HasARowForEachTurn(), "Each turn needs a row, in the order of LobbyFloor::Turn");

const TurnRule& RuleOf(LobbyFloor::Turn turn) {
    return kRules[static_cast<std::size_t>(turn)];
}

} // namespace

void LobbyFloor::OnCreate() {
    Shortcuts::InitSingleton(this);
    GameStateManager& states = Shortcuts::GameStateManager();
    states.RegisterOnEnterState(EGameState::LOBBY, {this, &LobbyFloor::OnEnterLobby});
    states.RegisterOnExitState(EGameState::LOBBY, {this, &LobbyFloor::OnExitLobby});
}

void LobbyFloor::Ask(Turn turn, const Ref<Referable>& owner, std::function<bool()> isDue, std::function<void()> open) {
    if (const auto floor = Shortcuts::Get<LobbyFloor>())
        floor->m_requests.insert_or_assign(turn, Request{owner, std::move(isDue), std::move(open)});
}

void LobbyFloor::Take(const Ref<Referable>& holder, Claim claim) {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    if (!floor)
        return;
    // Keeps one token per holder and claim, so that the single removal in `Release` undoes any
    // number of calls.
    if (TokenStack& claims = floor->m_claims[static_cast<std::size_t>(claim)]; !claims.IsHeldBy(holder))
        claims.AddToken(holder);
}

void LobbyFloor::Release(const Ref<Referable>& holder) {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    if (!floor)
        return;
    // The caller does not say which claim it gives up, so a holder of both a panel and a cover
    // loses both.
    for (TokenStack& claims : floor->m_claims) {
        if (claims.IsHeldBy(holder))
            claims.RemoveToken(holder);
    }
}

bool LobbyFloor::IsOpen() {
    const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>();
    return states && states->State() == EGameState::LOBBY && !states->IsChanging();
}

bool LobbyFloor::IsCovered() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    return floor && IsOpen() && floor->HasCover();
}

bool LobbyFloor::IsPlayerAway() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    return floor && floor->Has(Claim::Absence);
}

bool LobbyFloor::HasPanel() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    return floor && floor->Has(Claim::Panel);
}

bool LobbyFloor::IsTaken() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    // `m_opening` covers the pause before a screen, and `Next` a request whose routine has yet to
    // start. Without them the lobby would seem quiet just before something opens.
    return floor && IsOpen() && (floor->HasCover() || floor->m_opening || floor->Next());
}

bool LobbyFloor::IsPausing() {
    const auto floor = Shortcuts::Get<LobbyFloor>();
    // Both tests are needed. A pause given up early leaves `m_pauseEnd` in the future, and the
    // routine outlives its pause while it guards an opened screen.
    return floor && floor->m_opening && Time::UnscaledNow() < floor->m_pauseEnd;
}

bool LobbyFloor::IsPlayerFree() {
    const Ref<GameStateManager> states = Shortcuts::Get<GameStateManager>();
    const bool isFighting = states && states->State() == EGameState::INGAME && !states->IsChanging();
    return isFighting || (IsOpen() && !IsTaken());
}

void LobbyFloor::OnEnterLobby() {
    m_hasPlayed = true;
}

void LobbyFloor::OnExitLobby() {
    m_opening.Stop();
    m_hasSpoken = false;
    // The piggy bank and the two guides stay in the map for a later lobby; requests for the other
    // turns lapse here.
    std::erase_if(m_requests, [](const auto& entry) { return !RuleOf(entry.first).waits; });
}

void LobbyFloor::OnUpdate() {
    if (m_opening || !IsFree())
        return;
    if (const std::optional<Turn> turn = Next())
        m_opening = StartRoutine(Give(*turn));
}

bool LobbyFloor::IsFree() const {
    // Stricter than `IsCovered`: an open panel or a paused game also holds turns back.
    return IsOpen() && !HasCover() && !Has(Claim::Panel) && !Shortcuts::Get<PauseManager>()->IsPaused();
}

bool LobbyFloor::MayOpen(Turn turn) const {
    // Once a screen has come, the turns that wait are shut out until `OnExitLobby` clears
    // `m_hasSpoken`.
    return !m_hasSpoken || !RuleOf(turn).waits;
}

std::optional<LobbyFloor::Turn> LobbyFloor::Next() const {
    // The map is sorted by `Turn`, so the first hit is the earliest in the enum. If a screen has
    // already come and both PiggyBank and CoinGauge are due, the gauge is next, because the piggy
    // bank waits. The owner is tested before `isDue`, which may reach into it.
    const auto next = std::ranges::find_if(m_requests, [this](const auto& entry) {
        const auto& [turn, request] = entry;
        return MayOpen(turn) && request.owner && request.isDue();
    });
    return next != m_requests.end() ? std::optional(next->first) : std::nullopt;
}

float LobbyFloor::PauseBefore(Turn turn) const {
    const TurnRule& rule = RuleOf(turn);
    const float lobbyAge = Shortcuts::GameStateManager().GetTimeSinceStateEnter(EGameState::LOBBY);
    // For MissionGuide in a lobby 1 second old this gives max(0.5, 4 - 1) = 3 seconds; at 5
    // seconds it gives max(0.5, -1) = 0.5.
    return m_hasPlayed ? std::max(rule.pause, rule.afterLevel - lobbyAge) : rule.pause;
}

Routine LobbyFloor::Give(Turn turn) {
    {
        // The inner braces end this block before the screen opens.
        const ScopedInputBlock noTouches;
        for (m_pauseEnd = Time::UnscaledNow() + PauseBefore(turn); Time::UnscaledNow() < m_pauseEnd;) {
            co_await NextFrame();
            // Something that the player had tapped just before has come up. The turn waits for that to go.
            if (!IsFree())
                co_return;
        }
    }
    // Looked up again because the request may have been replaced, lost its owner or stopped being
    // due during the pause. One that is not due stays in the map and can be picked later.
    const auto found = m_requests.find(turn);
    if (found == m_requests.end() || !found->second.owner || !found->second.isDue())
        co_return;
    // Taken out of the map before `open` runs, since `open` may ask for the same turn again and a
    // later erase would drop that new request.
    const Request request = std::move(found->second);
    m_requests.erase(found);
    request.open();
    // Only a screen that has claimed the lobby by the time `open` returns counts as having spoken.
    // Otherwise the waiting turns keep their chance.
    if (!HasCover())
        co_return;
    m_hasSpoken = true;
    // The button under a guide was there before, so touches go through without the guard time.
    if (RuleOf(turn).isGuide)
        co_return;
    const ScopedInputBlock noHastyTouches;
    co_await RealSeconds(kGuardSeconds);
}
