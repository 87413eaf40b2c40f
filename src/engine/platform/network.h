#pragma once

#include <optional>

enum class Reachability { NotReachable = 0, CarrierData = 1, LocalNetwork = 2 };

/// Whether the services that the game talks to can be reached. Safe to use from any thread.
class Network {
public:
    /// While no server is set every service is local, and so always reachable; after that, the real network's state.
    static Reachability CurrentReachability();
    static bool IsReachable() { return CurrentReachability() != Reachability::NotReachable; }

    /// Called by whoever has been given the address of a server that needs a network.
    static void SetServerInUse(bool inUse);
    /// Fixes the answer, for tests; nothing gives the real one back.
    static void Simulate(std::optional<Reachability> reachability);
};
