#pragma once

#include "core/events/token_stack.h"
#include "engine/scene/component.h"

#include <array>
#include <map>

/// Decides who may speak in the lobby. A view that covers it has the floor for as long as it shows. Whatever would open
/// by itself asks for a turn, and gets it once nobody has the floor:
///
///     LobbyFloor::Ask(LobbyFloor::Turn::PiggyBank, this, [this] { return IsFull(); }, [this] { Show(); });
///
/// What a victory brings comes in the lobby that follows it, one screen after another, and the coin gauge is the last.
/// The piggy bank and the guides wait for a lobby that brings nothing else.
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

    /// A panel keeps screens from opening over it; what covers the lobby also stops everything below. An absence, which
    /// the player's journey claims, covers it and hides all that belongs to it.
    enum class Claim { Panel, Cover, Absence };
    static void Take(const Ref<Referable>& holder, Claim claim);
    static void Release(const Ref<Referable>& holder);

    /// Whether the game is in the lobby, and not about to leave it.
    static bool IsOpen();
    static bool IsCovered();
    /// Whether the player is on his way from one world to the next.
    static bool IsPlayerAway();
    /// Whether a panel is open beside which the player walks on.
    static bool HasPanel();
    /// Whether the lobby is covered, or is about to be. What stands in it or drifts through it keeps quiet meanwhile.
    static bool IsTaken();
    /// Whether touches are blocked just now because a screen is about to open.
    static bool IsPausing();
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

    bool Has(Claim claim) const { return m_claims[static_cast<std::size_t>(claim)].HasToken(); }
    bool HasCover() const { return Has(Claim::Cover) || Has(Claim::Absence); }
    bool MayOpen(Turn turn) const;
    std::optional<Turn> Next() const;
    bool IsFree() const;
    float PauseBefore(Turn turn) const;
    Routine Give(Turn turn);

    std::map<Turn, Request> m_requests;
    std::array<TokenStack, 3> m_claims; ///< By `Claim`.
    RoutineHandle m_opening;
    float m_pauseEnd = 0;     ///< Unscaled seconds.
    bool m_hasPlayed = false; ///< Since the start of the game.
    bool m_hasSpoken = false; ///< This lobby has brought a screen.
};
