#pragma once

#include "core/events/token_stack.h"
#include "core/states/game_state.h"
#include "engine/canvas/canvas_element.h"

#include <map>

/// Decides who may speak in the lobby. A view that covers it has the floor for as long as it shows. Whatever would open
/// by itself asks for a turn, and gets it once nobody has the floor:
///
///     LobbyFloor::Ask(LobbyFloor::Turn::PiggyBank, this, [this] { return IsFull(); }, [this] { Show(); });
///
/// A lobby brings one screen, and then the coin gauge. Who is left over keeps his place for a later one.
class LobbyFloor : public Component {
public:
    /// In the order in which they come. `lobby_floor.cpp` has a row of rules for each.
    enum class Turn {
        Popup,
        HuntAnnouncement,
        HuntStart,
        VideoEvent,
        Offer,
        HuntEnd,
        PiggyBank,
        InventoryGuide,
        MissionGuide,
        CoinGauge,
        CoinOffer, ///< In place of the gauge, where that is off.
    };

    /// A new request takes the place of an earlier one for the same turn. It stands for as long as it is due.
    static void Ask(Turn turn, const Ref<Referable>& owner, std::function<bool()> isDue, std::function<void()> open);

    /// A panel keeps screens from opening over it; what covers the lobby also stops everything below. A player who is
    /// on his way to another place covers it, too.
    enum class Claim { Panel, Cover };
    static void Take(const Ref<Referable>& holder, Claim claim);
    static void Release(const Ref<Referable>& holder);

    /// Whether the game is in the lobby, and not about to leave it.
    static bool IsOpen();
    static bool IsCovered();
    /// Whether a panel is open beside which the player walks on.
    static bool HasPanel();
    /// Whether the lobby is covered, or is about to be. What stands in it or drifts through it keeps quiet meanwhile.
    static bool IsTaken();
    /// Whether what the player walks up to may speak to him: in a fight, and in a lobby that is not taken. Between the
    /// end of a fight and the lobby, it may not.
    static bool IsPlayerFree();

private:
    struct Request {
        Ref<Referable> owner;
        std::function<bool()> isDue;
        std::function<void()> open;
    };

    void OnCreate() override;
    void OnUpdate() override;
    void OnEnterLobby(EGameState newState, EGameState oldState);
    void OnExitLobby();

    bool MayOpen(Turn turn) const;
    std::optional<Turn> Next() const;
    bool IsFree() const;
    Routine Give(Turn turn);

    std::map<Turn, Request> m_requests;
    TokenStack m_panels;
    TokenStack m_covers;
    RoutineHandle m_opening;
    bool m_isAfterVictory = false;
    bool m_hasSpoken = false; ///< This lobby has brought its screen.
};

/// On what holds buttons of the lobby. They are dead in every other state, and from the moment that the lobby is left.
class LobbyControls : public CanvasElement {
private:
    void Affect(CanvasState& state) const override;
};
