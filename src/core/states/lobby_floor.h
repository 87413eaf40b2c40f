#pragma once

#include "core/events/token_stack.h"
#include "engine/canvas/canvas_element.h"

#include <map>

/// Decides who may speak in the lobby. A view that covers it has the floor for as long as it shows. Whatever would open
/// by itself asks for a turn, and gets it once nobody has the floor:
///
///     LobbyFloor::Ask(LobbyFloor::Turn::PiggyBank, this, [this] { return IsFull(); }, [this] { Show(); });
///
/// What a victory brings comes in the lobby that follows it, one screen after another, and the coin gauge is the last.
/// The guides, the hunt's end and the piggy bank wait for a lobby that brings nothing else.
class LobbyFloor : public Component {
public:
    /// In the order in which they come. `lobby_floor.cpp` has a row of rules for each.
    enum class Turn {
        Popup,
        HuntAnnouncement,
        Offer, ///< The hunt's start, a video event or a timed offer, whichever was due first.
        HuntEnd,
        PiggyBank,
        InventoryGuide,
        MissionGuide,
        CoinGauge,
        CoinOffer, ///< In place of the gauge, where that is off.
    };

    /// A new request takes the place of an earlier one for the same turn. It counts for as long as it is due.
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
    void OnEnterLobby();
    void OnExitLobby();

    bool MayOpen(Turn turn) const;
    std::optional<Turn> Next() const;
    bool IsFree() const;
    float PauseBefore(Turn turn) const;
    Routine Give(Turn turn);

    std::map<Turn, Request> m_requests;
    TokenStack m_panels;
    TokenStack m_covers;
    RoutineHandle m_opening;
    bool m_hasPlayed = false; ///< Since the start of the game.
    bool m_hasSpoken = false; ///< This lobby has brought a screen.
};

/// On what holds buttons of the lobby. They are dead in every other state, and from the moment that the lobby is left.
class LobbyControls : public CanvasElement {
private:
    void Affect(CanvasState& state) const override;
};
